/** What a set is worth, whoever owns it. All money is in US dollars. */
import type { ItemId } from '@app/lib/catalog/regions';
import type { SetCardRow, WindowPcts } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';
import { sumOf } from '@app/utils/sums';
import { rankBothWays } from './rankBothWays';
import { BULK_MAX_USD } from './selling';

type Cards = readonly SetCardRow[];

export const priceOf = ({ headlineUsd }: SetCardRow): number | null =>
  headlineUsd !== null && Number.isFinite(headlineUsd) ? headlineUsd : null;

export const pricesOf = (cards: Cards): number[] => cards.flatMap((card) => priceOf(card) ?? []);

/** The card's rarity, or "NA" without one. */
export const rarityOf = ({ rarityBucket }: SetCardRow): string => rarityBucket || 'NA';

export const byPriceDescending = (cards: Cards): SetCardRow[] =>
  [...cards].sort((a, b) => (priceOf(b) ?? 0) - (priceOf(a) ?? 0) || a.itemId - b.itemId);

export function setValueOf(cards: Cards) {
  const prices = pricesOf(cards);
  return {
    valueUsd: sumOf(prices),
    priced: prices.length,
    total: cards.length,
    /** Cards that are worth next to nothing. */
    bulk: prices.filter((price) => price < BULK_MAX_USD).length,
  };
}

interface RarityValue {
  key: string;
  valueUsd: number;
  /** The rarity's part of the set's value, from 0 to 1. */
  share: number;
  cards: number;
  priced: number;
  medianUsd: number | null;
  topUsd: number | null;
}

function medianOf(ascending: readonly number[]): number | null {
  const half = ascending.length / 2;
  const middle = ascending.slice(Math.ceil(half) - 1, Math.floor(half) + 1);
  return middle.length ? sumOf(middle) / middle.length : null;
}

/** In the given order of rarities; those that it lacks come last. */
export function valueByRarity(cards: Cards, order: readonly string[]) {
  const { valueUsd: whole, priced, total } = setValueOf(cards);
  const placeOf = ({ key }: RarityValue) => (order.includes(key) ? order.indexOf(key) : order.length);
  const rows = [...groupBy(cards, rarityOf)].map(([key, group]): RarityValue => {
    const prices = pricesOf(group).sort((a, b) => a - b);
    const valueUsd = sumOf(prices);
    return {
      ...{ key, valueUsd },
      share: whole > 0 ? valueUsd / whole : 0,
      cards: group.length,
      priced: prices.length,
      medianUsd: medianOf(prices),
      topUsd: prices.at(-1) ?? null,
    };
  });
  rows.sort((a, b) => placeOf(a) - placeOf(b) || compareText(a.key, b.key));
  return { rows, unpriced: total - priced };
}

export const CHASE_TOPS = [1, 3, 10] as const;

/** How much of the set's value its dearest cards hold. */
export function chaseShares(cards: Cards): { count: number; share: number }[] {
  const prices = pricesOf(cards).sort((a, b) => b - a);
  const whole = sumOf(prices);
  if (whole <= 0) return [];
  return CHASE_TOPS.filter((count) => prices.length > count).map((count) => ({
    count,
    share: sumOf(prices.slice(0, count)) / whole,
  }));
}

export const topCards = (cards: Cards, limit: number): SetCardRow[] =>
  byPriceDescending(cards.filter((card) => priceOf(card) !== null)).slice(0, limit);

/** Null for a set without value. */
export function ownedSetValueShare(cards: Cards, ownedIds: ReadonlySet<ItemId>): number | null {
  const whole = sumOf(pricesOf(cards));
  return whole > 0 ? sumOf(pricesOf(cards.filter(({ itemId }) => ownedIds.has(itemId)))) / whole : null;
}

export const setHasMoveData = (cards: Cards, window: keyof WindowPcts): boolean =>
  cards.some(({ pct }) => pct[window] !== null);

/** Within one set, cheaper cards count than in the whole market. */
export const SET_MOVER_MIN_PREV_USD = 1;

export const setMovers = (
  cards: Cards,
  window: keyof WindowPcts,
  limit: number,
  excluded: ReadonlySet<ItemId> | null,
) =>
  rankBothWays(
    cards.map((card) => ({ itemId: card.itemId, current: priceOf(card), change: card.pct[window] })),
    limit,
    excluded,
    { now: BULK_MAX_USD, before: SET_MOVER_MIN_PREV_USD },
  );
