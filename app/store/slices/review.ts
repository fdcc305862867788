/*
 * Records how the user answered the review prompt and how often it was counted. Nothing here sets
 * a flag back to false or reacts to signing out, so the history carries over to the next account.
 */
import type { updateLastDismissedAt } from '@app/actions/reviewActions';
import { createReducer } from '../createReducer';

/** The history of the review prompt, so that nobody is asked too often. */
interface ReviewState {
  readonly hasRated: boolean;
  readonly hasOptedOut: boolean;
  /** Milliseconds since 1970. */
  readonly lastDismissedAt: number;
  readonly promptCount: number;
}

export const initialState: ReviewState = {
  hasRated: false,
  hasOptedOut: false,
  lastDismissedAt: 0,
  promptCount: 0,
};

export const reviewReducer = createReducer(initialState, {
  SET_HAS_RATED: (state) => ({ ...state, hasRated: true }),
  SET_REVIEW_OPT_OUT: (state) => ({ ...state, hasOptedOut: true }),
  UPDATE_LAST_DISMISSED_AT: (state, { payload }: ReturnType<typeof updateLastDismissedAt>) => ({
    ...state,
    lastDismissedAt: payload,
  }),
  // A missing count is taken as 0 and becomes 1; adding to undefined would give NaN.
  INCREMENT_PROMPT_COUNT: (state) => ({ ...state, promptCount: (state.promptCount ?? 0) + 1 }),
});
