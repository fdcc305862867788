import type { TimingHistogram } from './facts';

/** Milliseconds. A value at an edge counts above it. */
export const TIMING_EDGES = [10, 20, 40, 80] as const;
export const MATCH_EDGES = [500, 1000, 2000, 5000] as const;
export const LOCK_EDGES = [1000, 2000, 3000, 5000] as const;

export function bucketIndex(value: number, edges: readonly number[]): number {
  const index = edges.findIndex((edge) => value < edge);
  return index < 0 ? edges.length : index;
}

export const emptyTiming = (): TimingHistogram => ({ n: 0, sum: 0, max: 0, b: [0, 0, 0, 0, 0] });

export function addTiming(histogram: TimingHistogram, milliseconds: number): void {
  histogram.n++;
  histogram.sum += milliseconds;
  histogram.max = Math.max(histogram.max, milliseconds);
  histogram.b[bucketIndex(milliseconds, TIMING_EDGES)]!++;
}

/** Counts things by their names in the report. */
export class Tally {
  readonly #counts: Record<string, number> = {};

  add(name: string, by = 1): void {
    this.#counts[name] = this.of(name) + by;
  }

  of(name: string): number {
    return this.#counts[name] ?? 0;
  }

  /** Those of the names, which stand in one text; 0 where nothing was counted. */
  pick(names: string): Record<string, number> {
    return Object.fromEntries(names.split(' ').map((name) => [name, this.of(name)]));
  }

  /** Whatever was counted. */
  all(): Record<string, number> {
    return { ...this.#counts };
  }
}
