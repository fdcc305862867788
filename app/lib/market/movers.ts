/** Which prices count as movers and in which order, and how the market as a whole has moved. Changes are in percent. */
import { rankMovers, type MoverItem, type PriceChangeRow } from '@formats/movers';
import type { DisplayCurrency } from '@app/lib/currency';
import { SUDDEN_MIN_PCT, SUDDEN_RATIO, SUSTAINED_MIN_PCT } from '@app/lib/catalog/market/moves';
import type { MoverDirection, MoveType } from '@app/lib/catalog/market/moves';
import type { MarketRow, MoverRow } from '@app/lib/catalog/market/movers';
import { bucketLabel, bucketOrder, rarityBucketIdOf } from '@app/lib/catalog/rarity';
import type { CategoryId, Region } from '@app/lib/catalog/regions';
import { formatConvertedPrice } from '@app/lib/i18n';
import { formatPct, type MarketProduct } from './indexes';

export { rankMovers, toMoverItem, type MoverItem, type PriceChangeRow } from '@formats/movers';

export const MOVERS_QUERY_LIMIT = 200;
export const MOVERS_FULL_LIMIT = 100;
export const MOVERS_TEASER_LIMIT = 20;

const BREADTH_FLAT_PCT = 1;
const BREADTH_MIN_ITEMS = 50;
const RARITY_MIN_CARDS = 30;
const RARITY_MAX_CHIPS = 8;

type Ids = ReadonlySet<number>;

/** The largest changes in money first. */
export const rankMoversByValue = (
  rows: readonly PriceChangeRow[],
  limit: number,
  excluded?: Ids,
): MoverItem[] =>
  rankMovers(rows, Infinity, excluded)
    .sort((a, b) => Math.abs(b.absChange) - Math.abs(a.absChange))
    .slice(0, limit);

export const moverProductTypeParam = (product: MarketProduct): 1 | 2 | 'all' =>
  product === 'cards' ? 1 : product === 'sealed' ? 2 : 'all';

/** Names the type of a move by the same rule as the query, so that a mover is called what it was found for. */
export function classifyMove(
  { c7, c30, c3m }: Pick<MoverRow, 'c7' | 'c30' | 'c3m'>,
  direction: MoverDirection,
): MoveType | null {
  if (c7 === null || c3m === null) return null;
  const sign = direction === 'gainers' ? 1 : -1;
  if (sign * c7 >= SUDDEN_MIN_PCT && SUDDEN_RATIO * sign * c3m < sign * c7) return 'sudden';
  const isSteady = c30 !== null && [c7, c30, c3m].every((change) => sign * change >= SUSTAINED_MIN_PCT);
  return isSteady ? 'sustained' : null;
}

export interface MarketBreadth {
  total: number;
  /** Whole percents; what is left has hardly moved. */
  upPct: number;
  downPct: number;
}

const hasRisen = (change: number) => change >= BREADTH_FLAT_PCT;
const hasFallen = (change: number) => change <= -BREADTH_FLAT_PCT;

/** Null where too few items are priced. */
export function computeBreadth(rows: readonly MarketRow[], excluded?: Ids): MarketBreadth | null {
  let [total, up, down] = [0, 0, 0];
  for (const { itemId, change } of rows) {
    if (excluded?.has(itemId)) continue;
    total++;
    if (hasRisen(change)) up++;
    else if (hasFallen(change)) down++;
  }
  if (total < BREADTH_MIN_ITEMS) return null;
  const upPct = Math.round((up / total) * 100);
  return { total, upPct, downPct: Math.min(Math.round((down / total) * 100), 100 - upPct) };
}

export interface RarityBreadth {
  bucketId: string;
  label: string;
  total: number;
  /** How many of its cards went that way, in whole percents. */
  sharePct: number;
}

export function rankRarityBreadth(
  rows: readonly MarketRow[],
  excluded: Ids | undefined,
  direction: MoverDirection,
  category: CategoryId,
): RarityBreadth[] {
  const moved = direction === 'gainers' ? hasRisen : hasFallen;
  const buckets = new Map<string, { total: number; hits: number }>();
  for (const { itemId, productType, rarity, change } of rows) {
    const id = productType === 1 && !excluded?.has(itemId) ? rarityBucketIdOf(rarity) : null;
    if (id === null) continue;
    const bucket = buckets.get(id) ?? { total: 0, hits: 0 };
    buckets.set(id, bucket);
    bucket.total++;
    if (moved(change)) bucket.hits++;
  }
  return [...buckets]
    .filter(([, { total }]) => total >= RARITY_MIN_CARDS)
    .map(([bucketId, { total, hits }]) => ({
      bucketId,
      label: bucketLabel(category, bucketId),
      total,
      sharePct: Math.round((hits / total) * 100),
    }))
    .sort((a, b) => b.sharePct - a.sharePct || bucketOrder(a.bucketId) - bucketOrder(b.bucketId))
    .slice(0, RARITY_MAX_CHIPS);
}

export const hasMoveHistory = (rows: readonly MarketRow[]): boolean => rows.some(({ has3m }) => has3m);

/** The region as it stands inside a phrase, "the Japanese market". Alone it is named by `regionLabelKey`. */
export const regionNameKey = (region: Region) => `components.market.regionName.${region}` as const;

export const moverPriceText = ({ price }: MoverItem, currency: DisplayCurrency): string | null =>
  formatConvertedPrice(price, currency);

/** Such as "+$1.20 · +5.3%". */
export function moverChangeText({ absChange, changePct }: MoverItem, currency: DisplayCurrency): string {
  const percent = formatPct(changePct, 1);
  const money = formatConvertedPrice(Math.abs(absChange), currency);
  return money === null ? percent : `${absChange < 0 ? '-' : '+'}${money} · ${percent}`;
}
