/** Seeds that have found a fault before. */
export const SEEDS = [
  { seed: 1, steps: 60 },
  { seed: 12, steps: 150 },
] as const;
