/** The candidates that the camera finds for a card. */

/** One detected card's candidates, best first; a single one is sure. */
export type MatchGroup = readonly Readonly<{ id: string; name?: string }>[];

export type ScanSource = 'live' | 'photo';

/** A detected card of which several look alike, until the user says which it is. */
export interface MatchSelection {
  readonly matches: MatchGroup;
  /** Whether the camera can look at it again. */
  readonly rescannable: boolean;
  /** The binder page that it belongs to, and its place there. */
  readonly batch?: number;
  readonly order?: number;
  readonly source?: 'photo';
}
