/**
 * Which page of the first run is on screen and where the flow goes. Every function returns the very same state where
 * nothing may happen.
 */
import type { OnboardingStep } from '@app/lib/onboarding/state';
import type { FlowRequest } from '@app/onboarding/steps';

export interface FlowEntry {
  id: number;
  page: OnboardingStep;
  /** The page's place in the row of pages that slides by. */
  slot: number;
}

export interface OnboardingFlowState {
  /** The way here; the last is the current page. */
  history: readonly FlowEntry[];
  /** A slide is under way. Only its own token ends it. */
  motion?: { leaving: FlowEntry; token: number };
  /** Where to go once the slide has ended. */
  queued?: FlowRequest;
  /** The next id for an entry of the history or for a token. */
  nextId: number;
}

export const initialFlow = (page: OnboardingStep): OnboardingFlowState => ({
  history: [{ id: 0, page, slot: 0 }],
  nextId: 1,
});

export const currentEntry = ({ history }: OnboardingFlowState): FlowEntry => history.at(-1)!;

export function forward(state: OnboardingFlowState, request: FlowRequest): OnboardingFlowState {
  const { history, motion, queued, nextId } = state;
  const current = currentEntry(state);
  if (request.from !== current.page || request.page === current.page) return state;
  if (motion) return request.page === queued?.page ? state : { ...state, queued: request };
  const entry = { id: nextId, page: request.page, slot: current.slot + 1 };
  return {
    history: [...history, entry],
    motion: { leaving: current, token: nextId + 1 },
    nextId: nextId + 2,
  };
}

export function back(state: OnboardingFlowState): OnboardingFlowState {
  const { history, motion, nextId } = state;
  if (motion || history.length === 1) return state;
  return {
    history: history.slice(0, -1),
    motion: { leaving: currentEntry(state), token: nextId },
    nextId: nextId + 1,
  };
}

/** Ends a slide. A request that came meanwhile is checked again, since another page may be in front by now. */
export function settle(state: OnboardingFlowState, token: number): OnboardingFlowState {
  const { history, motion, queued, nextId } = state;
  if (motion?.token !== token) return state;
  const settled = { history, nextId };
  return queued ? forward(settled, queued) : settled;
}

/** The page before the current one stays, so that it is as it was when the user goes back. */
export function mountedEntries({ history, motion }: OnboardingFlowState): FlowEntry[] {
  const near = history.slice(-2);
  return motion && !near.includes(motion.leaving) ? [...near, motion.leaving] : near;
}
