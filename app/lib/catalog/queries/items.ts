/** Item records, and the light keys by which whole lists are sorted and filtered. */
import { deriveSupertype, pickPrice, priceColumn, printedTotalOf, sealedTypeOf } from '../categories';
import { parseGradedTiers, type GradedTiers } from '../grading';
import { CHANGE_WINDOWS, type ChangeWindow, type ItemId, type CategoryId } from '../regions';
import type { VariantCode } from '../variantTypes';
import { asCategory, finite, idsParam, languagesOf, sharedStrings } from './columns';
import { readMany, type Columns } from './reading';
import type { CatalogItem, CatalogListKey, ConditionPrices } from './records';
import { ensureVariantTypes, variantsOf } from './variants';

interface KeyRow {
  id: ItemId;
  category: number;
  productType: number | null;
  name: string;
  number: string | null;
  rarity: string | null;
  variants: string | null;
  types: string | null;
  subtypes: string | null;
  supertype: string | null;
  dexNumber: string | null;
  setId: number | null;
  releaseDate: string | null;
  tcgpMarket: number | null;
  pcMarket: number | null;
}

/**
 * The prefixes i, s and v are the aliases that FROM_ITEMS sets, so these expressions work only
 * together with that clause. readMany pairs names and values by their place in this object.
 */
const KEY_COLUMNS: Columns<KeyRow> = {
  id: 'i.id',
  category: 'i.category_id',
  productType: 'i.product_type',
  name: 'i.name',
  number: 'i.number',
  rarity: 'i.rarity',
  variants: 'i.variants',
  types: 'i.types',
  subtypes: 'i.subtypes',
  supertype: 'i.supertype',
  dexNumber: 'i.dex_number',
  setId: 'i.set_id',
  releaseDate: 's.release_date',
  tcgpMarket: 'v.tcgp_market',
  pcMarket: 'v.pc_market',
};

type Price = number | null;

interface ItemRow extends KeyRow, ChangeColumns {
  nameLocal: string | null;
  artist: string | null;
  image: string | null;
  active: number | null;
  languages: string | null;
  setName: string | null;
  setType: string | null;
  printings: Printing[];
}

type ChangeColumns = Record<`${'tcgp' | 'pc'}_${ChangeWindow}`, Price>;

/**
 * Read by position: the order must be that of the json_array in ITEM_COLUMNS, which the compiler
 * can't compare. Swapped places would put prices under the wrong condition without any error.
 */
type Printing = [
  code: VariantCode,
  tcgp: Price,
  pc: Price,
  lp: Price,
  mp: Price,
  hp: Price,
  dmg: Price,
  graded: string | null,
];

/**
 * Contains the key's columns, so that mapKey can take an ItemRow as it is. The outer json() puts
 * the printings into the row as a nested array instead of a quoted text; an item without any gets
 * an empty array.
 */
const ITEM_COLUMNS: Columns<ItemRow> = {
  ...KEY_COLUMNS,
  nameLocal: 'i.name_local',
  artist: 'i.artist',
  image: 'i.image',
  active: 'i.active',
  languages: 'coalesce(i.languages, s.languages)',
  setName: 's.name',
  setType: 's.set_type',
  tcgp_7d: 'v.tcgp_7d',
  tcgp_30d: 'v.tcgp_30d',
  tcgp_3m: 'v.tcgp_3m',
  tcgp_6m: 'v.tcgp_6m',
  pc_7d: 'v.pc_7d',
  pc_30d: 'v.pc_30d',
  pc_3m: 'v.pc_3m',
  pc_6m: 'v.pc_6m',
  // Read with the item itself: a second statement could see a later state of the database.
  printings: `json((SELECT json_group_array(json_array(
      variant_code, tcgp_market, pc_market, tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg, pc_graded))
    FROM values_variants WHERE item_id = i.id))`,
};

/**
 * Left joins keep an item that has no set or no summary, with null in those columns. Each item
 * comes once as long as values_summary has no second row for it.
 */
const FROM_ITEMS = `
  FROM items i LEFT JOIN sets s ON s.id = i.set_id LEFT JOIN values_summary v ON v.item_id = i.id`;
/**
 * One parameter carries the whole list as JSON, however long it is. An id that stands in it twice
 * still selects its item once.
 */
const AMONG_IDS = 'i.id IN (SELECT value FROM json_each(?))';

/** Ids that the catalogue doesn't know are left out; the others come in no particular order. */
export async function fetchItemRows(ids: readonly ItemId[]): Promise<CatalogItem[]> {
  return ids.length ? readItems(AMONG_IDS, JSON.stringify(ids)) : [];
}

/**
 * Keyed by the id as text, so look up '6' and not 6. Values that are no valid id drop out in
 * idsParam before the query.
 */
export async function getItemsByIds(ids: Iterable<unknown>): Promise<Map<string, CatalogItem>> {
  const items = await fetchItemRows(idsParam(ids).ids);
  return new Map(items.map((item) => [String(item.id), item]));
}

export async function fetchListKeys(ids: readonly ItemId[]): Promise<CatalogListKey[]> {
  if (!ids.length) return [];
  // The rows are mapped without waiting, and mapKey calls variantsOf, so this has to be finished
  // first.
  await ensureVariantTypes();
  const rows = await readMany(KEY_COLUMNS, `${FROM_ITEMS} WHERE ${AMONG_IDS}`, [JSON.stringify(ids)]);
  return rows.map(mapKey);
}

/** The cards that show this Pokémon, in every category. */
export function fetchPokemonItems(dexId: string): Promise<CatalogItem[]> {
  // Most cards are ruled out by their text, long before their list is taken apart.
  return readItems(
    `i.product_type = 1 AND i.active = 1 AND instr(i.dex_number, ?1) AND json_valid(i.dex_number)
      AND EXISTS (SELECT 1 FROM json_each(iif(json_valid(i.dex_number), i.dex_number, '[]'))
        WHERE CAST(value AS TEXT) = ?1)`,
    dexId,
  );
}

/**
 * The condition becomes part of the SQL text, so callers pass fixed SQL and leave the value to the
 * parameter. There is exactly one, which fetchPokemonItems uses twice as ?1.
 */
async function readItems(condition: string, parameter: string): Promise<CatalogItem[]> {
  await ensureVariantTypes();
  const rows = await readMany(ITEM_COLUMNS, `${FROM_ITEMS} WHERE ${condition}`, [parameter]);
  return rows.map(mapItem);
}

/**
 * The lists come from sharedStrings, so rows with equal texts hold the same array, and a change to
 * one would show in the others.
 */
function mapKey(row: KeyRow): CatalogListKey {
  const categoryId = asCategory(row.category);
  // Null and any number but 2 count as a single card.
  const productType = row.productType === 2 ? 2 : 1;
  const types = sharedStrings(row.types);
  const subtypes = sharedStrings(row.subtypes);
  const dexIds = sharedStrings(row.dexNumber);
  return {
    id: row.id,
    categoryId,
    productType,
    name: row.name,
    number: row.number,
    rarity: row.rarity,
    variants: variantsOf(row.variants),
    types,
    subtypes,
    dexIds,
    supertype: deriveSupertype(dexIds, types, subtypes, row.supertype),
    sealedType: sealedTypeOf(productType, row.supertype),
    setId: row.setId,
    setReleaseDate: row.releaseDate,
    headline: pickPrice(categoryId, row.tcgpMarket, row.pcMarket),
  };
}

function mapItem(row: ItemRow): CatalogItem {
  const key = mapKey(row);
  // Prices go by the key's category, not the stored one: an unknown category has become 3 by now
  // and is priced like it.
  const { prices, conditionPrices, gradedPrices } = pricesOf(key.categoryId, row.printings);
  return {
    ...key,
    prices,
    conditionPrices,
    gradedPrices,
    nameLocal: row.nameLocal,
    printedTotal: printedTotalOf(row.number),
    artist: row.artist,
    image: row.image,
    active: row.active === 1,
    setName: row.setName,
    setType: row.setType,
    changes: changesOf(key.categoryId, row),
    languages: languagesOf(row.languages),
  };
}

/**
 * Every printing gets an entry in prices, even a null one, while the other two records leave out
 * what has nothing. In category 3, a printing with tcgp 20.1 and lp 15 gives a price of 20.1 and
 * played prices with only lp filled; one with just pc 3 gives null.
 */
function pricesOf(
  category: CategoryId,
  printings: readonly Printing[],
): Pick<CatalogItem, 'prices' | 'conditionPrices' | 'gradedPrices'> {
  const prices: Record<VariantCode, number | null> = {};
  const conditionPrices: Record<VariantCode, ConditionPrices> = {};
  const gradedPrices: Record<VariantCode, GradedTiers> = {};
  for (const [code, tcgp, pc, tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg, graded] of printings) {
    prices[code] = pickPrice(category, tcgp, pc);
    const played = conditionPricesOf({ tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg });
    if (played) conditionPrices[code] = played;
    const tiers = parseGradedTiers(graded);
    if (tiers) gradedPrices[code] = tiers;
  }
  return { prices, conditionPrices, gradedPrices };
}

export function conditionPricesOf(row: {
  tcgp_lp: unknown;
  tcgp_mp: unknown;
  tcgp_hp: unknown;
  tcgp_dmg: unknown;
}): ConditionPrices | null {
  const prices = {
    lp: finite(row.tcgp_lp),
    mp: finite(row.tcgp_mp),
    hp: finite(row.tcgp_hp),
    dmg: finite(row.tcgp_dmg),
  };
  // A price of 0 is a number and keeps the record; only four nulls make it null.
  return Object.values(prices).some((price) => price !== null) ? prices : null;
}

/**
 * The source that prices the category also supplies its changes. A tcgp change of 0 stays 0, while
 * a pc change of 0 becomes null.
 */
export function changesOf(category: CategoryId, row: ChangeColumns): CatalogItem['changes'] {
  const fromPriceCharting = priceColumn(category) === 'pc_market';
  const changes = CHANGE_WINDOWS.map((window) => [
    window,
    // PriceCharting writes a change that it doesn't know as 0.
    fromPriceCharting ? finite(row[`pc_${window}`]) || null : finite(row[`tcgp_${window}`]),
  ]);
  return Object.fromEntries(changes) as CatalogItem['changes'];
}
