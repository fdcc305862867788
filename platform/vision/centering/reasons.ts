/** Why a measurement is doubtful. A set of reasons is a number with one bit for each code. */
export const REASONS = [
  /** The card isn't wholly in the picture. */
  'out_of_frame',
  /** It covers too few pixels. */
  'low_resolution',
  'blurred',
  'motion_blurred',
  /** Glare has washed out a part of the border. */
  'clipped',
  /** A second straight edge runs close outside, as a sleeve's does. */
  'rival_cut_edge',
  /** The border's inner edge hardly shows. */
  'faint_edge',
] as const;
export type Reason = (typeof REASONS)[number];

export const R = Object.fromEntries(REASONS.map((reason, code) => [reason, code])) as Record<Reason, number>;

export const maskOf = (reasons: readonly Reason[]): number =>
  reasons.reduce((mask, reason) => mask | (1 << R[reason]), 0);
