/** Which raw cards would be worth more graded. All money is in US dollars. */
import { parseGradedTiers } from '@app/lib/catalog/grading';
import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';
import { isGradable, type GradeTarget } from './grading';

export interface GradingCandidate {
  key: string;
  itemId: ItemId;
  variant: string;
  qty: number;
  /** Of the dearest of the copies. */
  rawUsd: number;
  targetUsd: number;
  /** What is left once the grading is paid. */
  upsideUsd: number;
}

export interface GradingCandidateResult {
  candidates: GradingCandidate[];
  /** Printings that have a price in the grade at all, and those whose price in it is the higher one. */
  withTier: number;
  aboveRaw: number;
}

const isNearMint = ({ condition }: AnalyticsRow) => condition === null || condition === 'NM';

export function gradingCandidates(
  rows: readonly AnalyticsRow[],
  target: GradeTarget,
  gradingCostUsd: number | null,
): GradingCandidateResult {
  const priced = rows.filter((row) => isGradable(row) && isNearMint(row) && (row.unitUsd ?? 0) > 0);
  const cost = Number.isFinite(gradingCostUsd) ? Math.max(0, gradingCostUsd!) : 0;
  const compared = [...groupBy(priced, ({ itemId, variant }) => `${itemId}|${variant}`)].flatMap(
    ([key, copies]): GradingCandidate[] => {
      const tiers = copies.find(({ gradedTiersJson }) => gradedTiersJson !== null)?.gradedTiersJson;
      const targetUsd = parseGradedTiers(tiers)?.[target];
      if (targetUsd === undefined) return [];
      const { itemId, variant } = copies[0]!;
      const rawUsd = Math.max(...copies.map(({ unitUsd }) => unitUsd!));
      const qty = copies.reduce((sum, copy) => sum + copy.qty, 0);
      return [{ key, itemId, variant, qty, rawUsd, targetUsd, upsideUsd: targetUsd - rawUsd - cost }];
    },
  );
  return {
    candidates: compared
      .filter(({ upsideUsd }) => upsideUsd > 0)
      .sort((a, b) => b.upsideUsd - a.upsideUsd || a.itemId - b.itemId || compareText(a.variant, b.variant)),
    withTier: compared.length,
    aboveRaw: compared.filter(({ targetUsd, rawUsd }) => targetUsd > rawUsd).length,
  };
}
