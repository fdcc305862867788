/** Which of the user's cards few others have, and which many others want. */
import type { CategoryId, ItemId } from '@app/lib/catalog/regions';
import { isSealed } from '@app/lib/catalog/regions';
import { communityScore, type CommunityIndex, type CommunityMetric } from '@app/lib/community/ranking';
import { pctBucket, type CommunityLabel } from '@app/lib/community/labels';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { firstOf } from '@app/utils/firstOf';
import { sumBy } from '@app/utils/sums';
import { copiesByItem } from './rowGroups';

export interface CommunityPick {
  itemId: ItemId;
  /** US dollars for all copies; null when none is priced. */
  valueUsd: number | null;
  /**
   * Null leaves the card in the list, just without a label.
   */
  label: CommunityLabel | null;
}

const PICKS = 10;
/**
 * Below this the label is left out, though the card keeps its place.
 */
const MIN_RARER_PCT = 50;

interface Card {
  itemId: ItemId;
  index: CommunityIndex;
  valueUsd: number | null;
}

interface Scored {
  card: Card;
  /**
   * Null when the community has no score for the card by the metric in question.
   */
  score: number | null;
}

/**
 * Breaks ties between scores: the more valuable first, unpriced cards as if worth 0, then by item
 * id, so that the order is fixed.
 */
const byValue = ({ card: a }: Scored, { card: b }: Scored) =>
  (b.valueUsd ?? 0) - (a.valueUsd ?? 0) || a.itemId - b.itemId;

/**
 * The share of ranked cards that stand before this one, rounded down so as not to overstate. Rank
 * 76 of 100 gives 75; rank 51 gives 50, the least that is named; rank 50 gives no label.
 */
function rarityLabel({ card: { index, itemId }, score }: Scored): CommunityLabel | null {
  const place = score === null ? null : index.rankOf(itemId, 'owners', 'region');
  if (!place) return { key: 'fewCollectors' };
  const pct = Math.floor(((place.rank - 1) / place.of) * 100);
  return pct >= MIN_RARER_PCT ? { key: 'rarerThan', params: { pct } } : null;
}

function demandLabel({ card: { index, itemId } }: Scored): CommunityLabel | null {
  const place = index.rankOf(itemId, 'watchers', 'region');
  const pct = place && pctBucket(place);
  return pct === null ? null : { key: 'topWatched', params: { pct } };
}

export function yourCommunityCards(
  rows: readonly AnalyticsRow[],
  indexes: ReadonlyMap<CategoryId, CommunityIndex>,
): { rarest: CommunityPick[]; demand: CommunityPick[] } {
  // One entry for each item, however many rows its copies fill. The first row speaks for all of
  // them in what belongs to the item, such as its region.
  const cards = [...copiesByItem(rows)].flatMap(([itemId, copies]): Card[] => {
    const [item] = copies;
    const index = item!.categoryId === null ? undefined : indexes.get(item!.categoryId);
    // Without a ranked index for the region there is nothing to compare with.
    if (!item!.inCatalog || isSealed(item!) || !index?.ranked) return [];
    const isPriced = copies.some(({ unitUsd }) => unitUsd !== null);
    // One priced row is enough for a sum. Null keeps "no price" apart from a value of 0.
    const valueUsd = isPriced ? sumBy(copies, ({ valueUsd }) => valueUsd) : null;
    return [{ itemId, index, valueUsd }];
  });
  const scored = (metric: CommunityMetric): Scored[] =>
    cards.map((card) => ({ card, score: communityScore(card.index, card.itemId, metric) }));
  // Labels are worked out after the cut, for the chosen cards only.
  const pick = (
    chosen: readonly Scored[],
    order: (a: Scored, b: Scored) => number,
    labelOf: (card: Scored) => CommunityLabel | null,
  ) =>
    firstOf(chosen, PICKS, order).map((scored) => ({
      itemId: scored.card.itemId,
      valueUsd: scored.card.valueUsd,
      label: labelOf(scored),
    }));

  // In `rarest`, −1 puts cards without a score before those with a score of 0. In `demand` they
  // are filtered out instead, which is what allows the `!` in its order. A card can be in both
  // lists.
  return {
    // A card without a count of owners is rare: hardly anybody has it.
    rarest: pick(scored('owners'), (a, b) => (a.score ?? -1) - (b.score ?? -1) || byValue(a, b), rarityLabel),
    demand: pick(
      scored('watchers').filter(({ score }) => score !== null),
      (a, b) => b.score! - a.score! || byValue(a, b),
      demandLabel,
    ),
  };
}
