/** The user who is offered to bring an account of the older generation back by its password. */
import type { FunctionResult } from '@app/lib/functions';
import type { LegacyLinkAnswer } from '@app/services/auth/accountFunctions';
import { createSignal } from '@platform/signal';

let offeredTo: string | null = null;
const changed = createSignal();

export const passwordLinkOffer = {
  subscribe: changed.subscribe,
  get: (): string | null => offeredTo,
};

function offerTo(userId: string | null): void {
  // An unchanged value emits nothing, so an answer that repeats the last one doesn't wake the
  // subscribers.
  if (offeredTo === userId) return;
  offeredTo = userId;
  changed.emit();
}

/**
 * A failed answer withdraws a standing offer too, just as one without canLinkWithPassword does.
 */
export const notePasswordLinkOffer = (answer: FunctionResult<LegacyLinkAnswer>, userId: string): void =>
  offerTo(
    answer.ok && answer.data.status === 'no_legacy_account' && answer.data.canLinkWithPassword === true
      ? userId
      : null,
  );

export const withdrawPasswordLinkOfferUnless = (userId: string | null): void => {
  // Passing null withdraws whatever offer stands; if none does, null equals null and nothing is
  // emitted.
  if (offeredTo !== userId) offerTo(null);
};

export const dismissPasswordLinkOffer = (): void => offerTo(null);
