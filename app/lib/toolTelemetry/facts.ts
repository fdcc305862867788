/** The facts that the camera tools report while a session is live. Only counts of them leave the device. */

/** Where a scanned card came from. */
type Source = 'live' | 'photo';

export type TelemetryFact =
  /** A picture of the scanner's showed a card. */
  | { k: 'detect'; detected: boolean; matched: boolean }
  | { k: 'frames'; delta: FrameDelta }
  | { k: 'context'; portrait: boolean; torch: boolean; zoomed: boolean }
  | { k: 'added'; count: number; source: Source }
  | { k: 'dupes'; count: number }
  | { k: 'correction'; kind: 'quick_deleted' | 'replaced' | 'rescanned'; source: Source }
  | { k: 'manual_add'; modalOpenedAt: number }
  | { k: 'confusion'; from: string; to: string; via: 'replace' | 'chooser' }
  | { k: 'chooser'; outcome: 'opened' | 'top' | 'other' | 'dismissed' }
  | { k: 'tap'; status: 'matched' | 'nomatch' | 'none' }
  | { k: 'binder'; matched: number; unmatched: number; multi: number; seen: number }
  | { k: 'photo'; outcome: 'started' | 'matched' }
  /** The centering tool's; its codes are those of its own measurement. */
  | { k: 'cc_status'; state: number; problem: number; restarted: number; heldS: number; card: boolean }
  | { k: 'cc_lock'; kind: 'clean' | 'bestGuess'; source: Source }
  | { k: 'cc_rescan' }
  | { k: 'cc_discard' }
  | { k: 'cc_save'; entry: CenteringSaveEntry }
  | { k: 'cc_photo'; measureMs: number };

export type Fact<Kind extends TelemetryFact['k']> = Extract<TelemetryFact, { k: Kind }>;

/** The time that frames took since the last fact of this kind. */
export interface FrameDelta {
  readonly frames: number;
  /** Finding cards, or measuring one. */
  readonly infer: TimingHistogram;
  readonly match: TimingHistogram;
}

/** Milliseconds; `b` counts them between the edges of `TIMING_EDGES`. */
export interface TimingHistogram {
  n: number;
  sum: number;
  max: number;
  b: number[];
}

export interface CenteringSaveEntry {
  readonly face: 'front' | 'back';
  readonly design: string | null;
  readonly layout: string;
  readonly layout_changed: boolean;
  readonly lock_kind: 'clean' | 'bestGuess';
  readonly source: Source;
  readonly matched: boolean;
  /** Top, right, bottom and left. */
  readonly sides: readonly CenteringSide[];
}

export interface CenteringSide {
  /** How far its lines were moved from where they had been found. */
  readonly edit_mm: number;
  readonly doubt: boolean;
  readonly unstable: boolean;
  readonly missing: boolean;
  readonly edited: boolean;
}
