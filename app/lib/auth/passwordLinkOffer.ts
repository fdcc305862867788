/** For whom the password of an account of the older generation could still bring that account back. */
import type { FunctionResult } from '@app/lib/functions';
import type { LegacyLinkAnswer } from '@app/services/auth/accountFunctions';

let offeredTo: string | null = null;
const listeners = new Set<() => void>();

export const passwordLinkOffer = {
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
  get: (): string | null => offeredTo,
};

function offerTo(userId: string | null): void {
  if (offeredTo === userId) return;
  offeredTo = userId;
  for (const listener of [...listeners]) listener();
}

export const notePasswordLinkOffer = (answer: FunctionResult<LegacyLinkAnswer>, userId: string): void =>
  offerTo(
    answer.ok && answer.data.status === 'no_legacy_account' && answer.data.canLinkWithPassword === true
      ? userId
      : null,
  );

export const withdrawPasswordLinkOfferUnless = (userId: string | null): void => {
  if (offeredTo !== userId) offerTo(null);
};

export const dismissPasswordLinkOffer = (): void => offerTo(null);
