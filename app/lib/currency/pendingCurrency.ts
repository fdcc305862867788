/** The account's currency while nobody knows what it is worth. */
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
