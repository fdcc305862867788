/** The states that a face has been through, oldest first; the last one counts. Every step makes a new list. */
import type { CardLayout, FaceFlags, LineSet } from './geometry';

export interface FaceState {
  readonly lines: LineSet;
  readonly flags: FaceFlags;
  readonly layout: CardLayout;
}
export type FaceHistory = readonly FaceState[];

/** The face hasn't been measured. */
export const EMPTY_HISTORY: FaceHistory = [];

export const seedHistory = (state: FaceState): FaceHistory => [state];
export const pushSnapshot = (history: FaceHistory, state: FaceState): FaceHistory => [...history, state];
export const canUndo = (history: FaceHistory): boolean => history.length > 1;

export function undoStep(history: FaceHistory): { history: FaceHistory; restored: FaceState } | null {
  if (!canUndo(history)) return null;
  const shorter = history.slice(0, -1);
  return { history: shorter, restored: shorter.at(-1)! };
}

/** Changes the layout of all states that had the old one, when the card turned out to have another. */
export const withLayout = (history: FaceHistory, from: CardLayout, to: CardLayout): FaceHistory =>
  history.map((state) => (state.layout === from ? { ...state, layout: to } : state));
