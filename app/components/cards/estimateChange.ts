/** How much the value of many copies has changed, as far as the market tells. All money is in US dollars. */
import type { AnalyticsRow, WindowPcts } from '@app/lib/userData/joins';

export interface ChangeEstimate {
  valueUsd: number;
  /** At the window's start. */
  pastUsd: number;
  /** The part of the value that follows the market. */
  movableUsd: number;
  /** The share of that whose past is known; null where nothing moves. */
  coverage: number | null;
  changeUsd: number;
  changePct: number | null;
  /** The change of those copies alone whose past prices are known. */
  coveredChangePct: number | null;
  /** Enough is known to show it. */
  shown: boolean;
}

export const MIN_ESTIMATE_COVERAGE = 0.5;

/** The value before it changed by so many percent. */
export const pastValue = (value: number, pct: number | null | undefined): number | null =>
  pct == null || !Number.isFinite(pct) || pct <= -100 ? null : value / (1 + pct / 100);

type Copies = Pick<AnalyticsRow, 'unitUsd' | 'valueUsd' | 'basis' | 'grader' | 'pct'>;

const change = (past: number, now: number) => (past > 0 ? (now / past - 1) * 100 : null);

export function estimateChange(rows: readonly Copies[], window: keyof WindowPcts): ChangeEstimate {
  let valueUsd = 0;
  let pastUsd = 0;
  let movableUsd = 0;
  let covered = 0;
  let coveredPast = 0;
  for (const row of rows) {
    if (row.unitUsd === null) continue;
    const moves = row.basis !== 'fixed' && row.grader === null;
    const past = moves ? pastValue(row.valueUsd, row.pct[window]) : null;
    valueUsd += row.valueUsd;
    pastUsd += past ?? row.valueUsd;
    if (moves) movableUsd += row.valueUsd;
    if (past === null) continue;
    covered += row.valueUsd;
    coveredPast += past;
  }
  const coverage = movableUsd > 0 ? covered / movableUsd : null;
  return {
    valueUsd,
    pastUsd,
    movableUsd,
    coverage,
    changeUsd: valueUsd - pastUsd,
    changePct: change(pastUsd, valueUsd),
    coveredChangePct: covered > 0 ? change(coveredPast, covered) : null,
    shown: coverage !== null && coverage >= MIN_ESTIMATE_COVERAGE,
  };
}
