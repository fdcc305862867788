/** Which raw cards would be worth more graded. All money is in US dollars. */
import { parseGradedTiers, type GradedTiers } from '@app/lib/catalog/grading';
import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';
import { sumBy } from '@app/utils/sums';
import { isGradable, type GradeTarget } from './grading';
import { oncePerRows } from './rowGroups';

export interface GradingCandidate {
  key: string;
  itemId: ItemId;
  variant: string;
  qty: number;
  /** The value of the dearest raw copy. */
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

interface Printing extends Pick<GradingCandidate, 'key' | 'itemId' | 'variant' | 'qty' | 'rawUsd'> {
  tiers: GradedTiers | null;
}

/**
 * The printings that could be sent in, with their price in each grade. Computed once for the same rows, since another
 * grade or fee changes nothing in it.
 */
const gradablePrintings = oncePerRows((rows): readonly Printing[] => {
  const priced = rows.filter((row) => isGradable(row) && isNearMint(row) && (row.unitUsd ?? 0) > 0);
  return [...groupBy(priced, ({ itemId, variant }) => `${itemId}|${variant}`)].map(([key, copies]) => ({
    key,
    itemId: copies[0]!.itemId,
    variant: copies[0]!.variant,
    qty: sumBy(copies, ({ qty }) => qty),
    rawUsd: Math.max(...copies.map(({ unitUsd }) => unitUsd!)),
    tiers: parseGradedTiers(copies.find(({ gradedTiersJson }) => gradedTiersJson !== null)?.gradedTiersJson),
  }));
});

export function gradingCandidates(
  rows: readonly AnalyticsRow[],
  target: GradeTarget,
  gradingCostUsd: number | null,
): GradingCandidateResult {
  const cost = Number.isFinite(gradingCostUsd) ? Math.max(0, gradingCostUsd!) : 0;
  const compared = gradablePrintings(rows).flatMap((printing) => {
    const targetUsd = printing.tiers?.[target];
    return targetUsd === undefined
      ? []
      : [{ printing, targetUsd, upsideUsd: targetUsd - printing.rawUsd - cost }];
  });
  return {
    candidates: compared
      .filter(({ upsideUsd }) => upsideUsd > 0)
      .sort(
        (a, b) =>
          b.upsideUsd - a.upsideUsd ||
          a.printing.itemId - b.printing.itemId ||
          compareText(a.printing.variant, b.printing.variant),
      )
      .map(({ printing: { key, itemId, variant, qty, rawUsd }, targetUsd, upsideUsd }) => ({
        ...{ key, itemId, variant, qty, rawUsd },
        ...{ targetUsd, upsideUsd },
      })),
    withTier: compared.length,
    aboveRaw: compared.filter(({ targetUsd, printing }) => targetUsd > printing.rawUsd).length,
  };
}
