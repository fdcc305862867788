/** Item records, and the light keys by which whole lists are sorted and filtered. */
import type { CategoryId } from '../regions';
import { deriveSupertype, pickPrice, priceColumn, printedTotalOf, sealedTypeOf } from '../categories';
import { parseGradedTiers } from '../grading';
import { normalizeLanguageList } from '../languages';
import { CHANGE_WINDOWS, type ChangeWindow, type ItemId } from '../regions';
import type { VariantCode } from '../variantTypes';
import { asCategory, finite, idsParam, parseJsonArray, strings } from './columns';
import { readAll } from './reading';
import type { CatalogItem, CatalogListKey, ConditionPrices } from './records';
import { ensureVariantTypes, variantsOf } from './variants';

const KEY_COLUMNS = `
  i.id, i.category_id, i.product_type, i.name, i.number, i.rarity, i.variants, i.types, i.subtypes, i.supertype,
  i.dex_number, i.set_id, s.release_date, v.tcgp_market, v.pc_market`;

interface KeyRow {
  id: ItemId;
  category_id: number;
  product_type: number | null;
  name: string;
  number: string | null;
  rarity: string | null;
  variants: string | null;
  types: string | null;
  subtypes: string | null;
  supertype: string | null;
  dex_number: string | null;
  set_id: number | null;
  release_date: string | null;
  tcgp_market: number | null;
  pc_market: number | null;
}

// The prices of its printings come with each item: asked for in a second statement, they could be of a later state.
const ITEM_COLUMNS = `${KEY_COLUMNS},
  i.name_local, i.artist, i.image, i.active, coalesce(i.languages, s.languages) AS languages,
  s.name AS set_name, s.set_type,
  v.tcgp_7d, v.tcgp_30d, v.tcgp_3m, v.tcgp_6m, v.pc_7d, v.pc_30d, v.pc_3m, v.pc_6m,
  (SELECT json_group_array(json_array(
      variant_code, tcgp_market, pc_market, tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg, pc_graded))
    FROM values_variants WHERE item_id = i.id) AS printings`;

type ChangeColumns = Record<`${'tcgp' | 'pc'}_${ChangeWindow}`, number | null>;

interface ItemRow extends KeyRow, ChangeColumns {
  name_local: string | null;
  artist: string | null;
  image: string | null;
  active: number | null;
  languages: string | null;
  set_name: string | null;
  set_type: string | null;
  printings: string;
}

type Price = number | null;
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

const FROM_ITEMS = `
  FROM items i LEFT JOIN sets s ON s.id = i.set_id LEFT JOIN values_summary v ON v.item_id = i.id`;
const AMONG_IDS = 'i.id IN (SELECT value FROM json_each(?))';

/** Ids that the catalogue doesn't know are left out; the others come in no particular order. */
export async function fetchItemRows(ids: readonly ItemId[]): Promise<CatalogItem[]> {
  return ids.length ? readItems(AMONG_IDS, JSON.stringify(ids)) : [];
}

export async function getItemsByIds(ids: Iterable<unknown>): Promise<Map<string, CatalogItem>> {
  const items = await fetchItemRows(idsParam(ids).ids);
  return new Map(items.map((item) => [String(item.id), item]));
}

export async function fetchListKeys(ids: readonly ItemId[]): Promise<CatalogListKey[]> {
  if (!ids.length) return [];
  await ensureVariantTypes();
  const rows = await readAll<KeyRow>(`SELECT ${KEY_COLUMNS} ${FROM_ITEMS} WHERE ${AMONG_IDS}`, [
    JSON.stringify(ids),
  ]);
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

async function readItems(condition: string, parameter: string): Promise<CatalogItem[]> {
  await ensureVariantTypes();
  const rows = await readAll<ItemRow>(`SELECT ${ITEM_COLUMNS} ${FROM_ITEMS} WHERE ${condition}`, [parameter]);
  return rows.map(mapItem);
}

function mapKey(row: KeyRow): CatalogListKey {
  const categoryId = asCategory(row.category_id);
  const productType = row.product_type === 2 ? 2 : 1;
  const [types, subtypes, dexIds] = [row.types, row.subtypes, row.dex_number].map(strings) as [
    string[],
    string[],
    string[],
  ];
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
    setId: row.set_id,
    setReleaseDate: row.release_date,
    headline: pickPrice(categoryId, row.tcgp_market, row.pc_market),
  };
}

function mapItem(row: ItemRow): CatalogItem {
  const key = mapKey(row);
  return {
    ...key,
    ...pricesOf(key.categoryId, JSON.parse(row.printings) as Printing[]),
    nameLocal: row.name_local,
    printedTotal: printedTotalOf(row.number),
    artist: row.artist,
    image: row.image,
    active: row.active === 1,
    setName: row.set_name,
    setType: row.set_type,
    changes: changesOf(key.categoryId, row),
    languages: normalizeLanguageList(parseJsonArray(row.languages)),
  };
}

function pricesOf(
  category: CategoryId,
  printings: readonly Printing[],
): Pick<CatalogItem, 'prices' | 'conditionPrices' | 'gradedPrices'> {
  const prices: Record<VariantCode, number | null> = {};
  const conditionPrices: Record<VariantCode, ConditionPrices> = {};
  const gradedPrices: CatalogItem['gradedPrices'] = {};
  for (const [code, tcgp, pc, tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg, graded] of printings) {
    prices[code] = pickPrice(category, tcgp, pc);
    const played = conditionPricesOf({ tcgp_lp, tcgp_mp, tcgp_hp, tcgp_dmg });
    if (played) conditionPrices[code] = played;
    const tiers = parseGradedTiers(graded);
    if (tiers) Object.assign(gradedPrices, { [code]: tiers });
  }
  return { prices, conditionPrices, gradedPrices };
}

export function conditionPricesOf(row: {
  tcgp_lp: unknown;
  tcgp_mp: unknown;
  tcgp_hp: unknown;
  tcgp_dmg: unknown;
}): ConditionPrices | null {
  const [lp, mp, hp, dmg] = [row.tcgp_lp, row.tcgp_mp, row.tcgp_hp, row.tcgp_dmg].map(finite) as [
    Price,
    Price,
    Price,
    Price,
  ];
  return lp === null && mp === null && hp === null && dmg === null ? null : { lp, mp, hp, dmg };
}

export function changesOf(category: CategoryId, row: ChangeColumns): CatalogItem['changes'] {
  const fromPriceCharting = priceColumn(category) === 'pc_market';
  const changes = CHANGE_WINDOWS.map((window) => [
    window,
    // That source writes a change it doesn't know as 0.
    fromPriceCharting ? finite(row[`pc_${window}`]) || null : finite(row[`tcgp_${window}`]),
  ]);
  return Object.fromEntries(changes) as CatalogItem['changes'];
}
