/** Which prices have moved, for the market screens. Cheap items are left out: their percents mean nothing. */
import { INDEX_WINDOWS, type IndexWindow } from '@formats/marketFiles';
import { MOVER_MIN_PCT, MOVER_MIN_PRICE } from '@formats/movers';
import { priceColumn } from '../categories';
import { bandBounds, moveTypeSql, type MoverDirection, type MoveType } from './moves';
import { readAll, readMany } from '../queries/reading';
import type { CategoryId, ItemId } from '../regions';

export const MOVER_TIMEFRAMES = INDEX_WINDOWS;
export type MoverTimeframe = IndexWindow;

type Product = 'all' | 1 | 2;

export interface MoverOptions {
  band?: string;
  moveType?: 'all' | MoveType;
  /** Only these rarities; all when left out or empty. */
  rarityAliases?: readonly string[];
  /** "value" ranks by the dollars that the price moved, anything else by percent. */
  sort?: string;
}

/** Prices in US dollars, changes in percent. */
export interface MoverRow {
  itemId: ItemId;
  current: number;
  change: number;
  c7: number | null;
  c30: number | null;
  c3m: number | null;
}

export interface MarketRow {
  itemId: ItemId;
  productType: number | null;
  rarity: string | null;
  change: number;
  /** Whether its change over three months is known. */
  has3m: boolean;
}

/** The largest rises or falls of a category, the largest first. */
export async function listMoversByCategory(
  category: CategoryId,
  timeframe: MoverTimeframe,
  direction: MoverDirection,
  product: Product = 'all',
  limit = 200,
  { band, moveType = 'all', rarityAliases = [], sort }: MoverOptions = {},
): Promise<MoverRow[]> {
  const { price, change, history } = columnsOf(category, timeframe);
  const isRising = direction === 'gainers';
  const bounds = band === undefined ? null : bandBounds(band);
  const conditions: [sql: string, ...parameters: (string | number)[]][] = [
    isRising ? [`${change} >= ?`, MOVER_MIN_PCT] : [`${change} <= ? AND ${change} > -100`, -MOVER_MIN_PCT],
  ];
  if (bounds) conditions.push([`${price} >= ?`, bounds.min]);
  if (bounds?.max != null) conditions.push([`${price} < ?`, bounds.max]);
  if (moveType !== 'all') conditions.push([moveTypeSql(direction, moveType, history)]);
  if (rarityAliases.length)
    conditions.push(['i.rarity IN (SELECT value FROM json_each(?))', JSON.stringify(rarityAliases)]);

  const moved = sort === 'value' ? `${price} * ${change} / (100 + ${change})` : change;
  return readAll<MoverRow>(
    `SELECT i.id AS itemId, ${price} AS current, ${change} AS change,
        ${history.c7} AS c7, ${history.c30} AS c30, ${history.c3m} AS c3m
      ${fromPriced(price, change)} AND ${conditions.map(([sql]) => `(${sql})`).join(' AND ')}
      ORDER BY ${moved} ${isRising ? 'DESC' : 'ASC'} LIMIT ?`,
    [category, product, product, ...conditions.flatMap(([, ...parameters]) => parameters), limit],
  );
}

/** Every item whose change is known, for telling how the market as a whole has moved. */
export async function listMarketSnapshot(
  category: CategoryId,
  timeframe: MoverTimeframe,
  product: Product,
): Promise<MarketRow[]> {
  const { price, change, history } = columnsOf(category, timeframe);
  const rows = await readMany<Omit<MarketRow, 'has3m'> & { has3m: number }>(
    {
      itemId: 'i.id',
      productType: 'i.product_type',
      rarity: 'i.rarity',
      change,
      has3m: `${history.c3m} IS NOT NULL`,
    },
    fromPriced(price, change),
    [category, product, product],
  );
  return rows.map((row) => ({ ...row, has3m: row.has3m === 1 }));
}

const fromPriced = (price: string, change: string) => `
  FROM items i JOIN values_summary v ON v.item_id = i.id
  WHERE i.category_id = ? AND i.active = 1 AND (? = 'all' OR i.product_type = ?)
    AND ${price} >= ${MOVER_MIN_PRICE} AND ${change} IS NOT NULL`;

/** The SQL expressions of the category's own price source. */
function columnsOf(category: CategoryId, timeframe: MoverTimeframe) {
  // Checked, since the name becomes part of an SQL statement.
  if (!MOVER_TIMEFRAMES.includes(timeframe)) throw new Error(`unknown mover timeframe ${timeframe}`);
  const market = priceColumn(category);
  // PriceCharting writes a change it doesn't know as 0.
  const over = (window: MoverTimeframe) =>
    market === 'pc_market' ? `nullif(v.pc_${window}, 0)` : `v.tcgp_${window}`;
  return {
    price: `v.${market}`,
    change: over(timeframe),
    history: { c7: over('7d'), c30: over('30d'), c3m: over('3m') },
  };
}
