/** Which raw cards would be worth more graded. All money is in US dollars. */
import { parseGradedTiers, type GradedTiers } from '@app/lib/catalog/grading';
import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { isGradable, type GradeTarget } from './grading';
import { copiesByItem, oncePerRows, splitCopies } from './rowGroups';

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
const isPricedRaw = (row: AnalyticsRow) => isGradable(row) && isNearMint(row) && (row.unitUsd ?? 0) > 0;

interface Printing extends Pick<GradingCandidate, 'itemId' | 'variant' | 'qty' | 'rawUsd'> {
  tiers: GradedTiers | null;
}

/**
 * The printings that could be sent in, with their price in each grade. Computed once for the same rows, since another
 * grade or fee changes nothing in it.
 */
const gradablePrintings = oncePerRows((rows): readonly Printing[] => {
  const printings: Printing[] = [];
  for (const copies of copiesByItem(rows).values())
    for (const alike of splitCopies(copies.filter(isPricedRaw), ({ variant }) => variant))
      printings.push(printingOf(alike));
  return printings;
});

function printingOf(copies: readonly AnalyticsRow[]): Printing {
  const { itemId, variant } = copies[0]!;
  let [qty, rawUsd] = [0, 0];
  let tiers: string | null = null;
  for (const copy of copies) {
    qty += copy.qty;
    rawUsd = Math.max(rawUsd, copy.unitUsd!);
    tiers ??= copy.gradedTiersJson;
  }
  return { itemId, variant, qty, rawUsd, tiers: parseGradedTiers(tiers) };
}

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
      .map(({ printing: { itemId, variant, qty, rawUsd }, targetUsd, upsideUsd }) => ({
        key: `${itemId}|${variant}`,
        ...{ itemId, variant, qty, rawUsd },
        ...{ targetUsd, upsideUsd },
      })),
    withTier: compared.length,
    aboveRaw: compared.filter(({ targetUsd, printing }) => targetUsd > printing.rawUsd).length,
  };
}
