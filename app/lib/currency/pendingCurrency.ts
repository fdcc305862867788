/** The currency of the user's account while its exchange rate isn't known yet. */
interface PendingCurrency {
  userId: string;
  code: string;
}

let pending: PendingCurrency | undefined;

export function setPendingCurrency(userId: string, code: string): void {
  pending = { userId, code };
}

export const peekPendingCurrency = (): PendingCurrency | undefined => pending;

export function clearPendingCurrency(): void {
  pending = undefined;
}
