/** How much of a set the user has, and what the rest of it costs. All money is in US dollars. */
import { splitPrintedNumber } from '@app/lib/catalog/categories';
import type { SetCardRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';
import { sumOf } from '@app/utils/sums';
import { byPriceDescending, priceOf, pricesOf, rarityOf } from './setValue';

type Cards = readonly SetCardRow[];

export interface Progress {
  owned: number;
  total: number;
}

/** Whether a card's number lies beyond the number of cards that is printed on it. */
export function isSecretRare(printedNumber: string | null): boolean {
  const parts = splitPrintedNumber(printedNumber);
  return parts !== null && Number(parts.num) > Number(parts.total);
}

const progressOf = (cards: Cards): Progress => ({
  owned: cards.filter(({ owned }) => owned).length,
  total: cards.length,
});

interface SetProgress {
  base: Progress;
  /** Every printing of every card. */
  master: Progress;
  /** Null for a set without any. */
  secret: Progress | null;
}

export function setProgress(cards: Cards): SetProgress {
  const master = { owned: 0, total: 0 };
  for (const { printings, ownedPrintings } of cards) {
    const codes = new Set(printings.map(({ code }) => code));
    master.total += codes.size;
    master.owned += new Set(ownedPrintings.filter((code) => codes.has(code))).size;
  }
  const secret = cards.filter(({ number }) => isSecretRare(number));
  return { base: progressOf(cards), master, secret: secret.length ? progressOf(secret) : null };
}

/** In percent of the set's cards. */
export const CURVE_TARGETS = [75, 90, 100] as const;

export interface CurvePoint {
  /** The part of the set's cards that the user then has, from 0 to 1. */
  share: number;
  spentUsd: number;
}

export interface CurveMark extends CurvePoint {
  pct: number;
}

export interface CostCurve {
  /** From what the user has to all that can be bought, card by card. */
  points: CurvePoint[];
  costUsd: number;
  missing: number;
  unpriced: number;
  /** The points of the curve at which the targets are reached, as far as they can be. */
  marks: CurveMark[];
  /** The dearest tenth of what is missing, and its part of the cost; null where there is nothing to tell apart. */
  tail: { count: number; share: number } | null;
}

/** The cost of completing the set, buying the cheapest cards first. */
export function costCurve(cards: Cards): CostCurve {
  const total = cards.length;
  const missing = cards.filter(({ owned }) => !owned);
  const owned = total - missing.length;
  const prices = pricesOf(missing).sort((a, b) => a - b);
  const points = [{ share: total && owned / total, spentUsd: 0 }];
  for (const price of prices)
    points.push({
      share: (owned + points.length) / total,
      spentUsd: points.at(-1)!.spentUsd + price,
    });
  const costUsd = points.at(-1)!.spentUsd;

  const marks = CURVE_TARGETS.flatMap((pct): CurveMark[] => {
    const toBuy = Math.ceil((pct * total) / 100) - owned;
    const point = toBuy >= 1 ? points[toBuy] : undefined;
    return point ? [{ pct, ...point }] : [];
  });
  const count = Math.ceil(prices.length / 10);
  const tail =
    prices.length >= 2 && costUsd > 0 ? { count, share: sumOf(prices.slice(-count)) / costUsd } : null;
  return {
    ...{ points, costUsd, marks, tail },
    missing: missing.length,
    unpriced: missing.length - prices.length,
  };
}

/** The cost of every printing that the user lacks. */
export function masterSetCost(cards: Cards) {
  const missing = cards.flatMap(({ printings, ownedPrintings }) =>
    printings.filter(({ code }) => !ownedPrintings.includes(code)).map(({ usd }) => usd),
  );
  const prices = missing.filter((usd) => usd !== null && Number.isFinite(usd)) as number[];
  return { costUsd: sumOf(prices), missing: missing.length, unpriced: missing.length - prices.length };
}

interface RarityCompletion extends Progress {
  key: string;
  costUsd: number;
  unpriced: number;
  complete: boolean;
}

/** Sorts complete rarities last, and before them those in which a missing card has no price. */
export const completionByRarity = (cards: Cards): RarityCompletion[] =>
  [...groupBy(cards, rarityOf)]
    .map(([key, group]): RarityCompletion => {
      const { missing, costUsd, unpriced } = costCurve(group);
      const total = group.length;
      return { key, owned: total - missing, total, costUsd, unpriced, complete: missing === 0 };
    })
    .sort(
      (a, b) =>
        Number(a.complete) - Number(b.complete) ||
        Number(a.unpriced > 0) - Number(b.unpriced > 0) ||
        a.costUsd - b.costUsd ||
        compareText(a.key, b.key),
    );

/** The dearest of what is missing. */
export const missingChase = (cards: Cards, limit: number): SetCardRow[] =>
  byPriceDescending(cards.filter((card) => !card.owned && priceOf(card) !== null)).slice(0, limit);

export const watchedMissing = (cards: Cards): number =>
  cards.filter(({ owned, watched }) => watched && !owned).length;
