/** Questions about a category as a whole, or about everything that someone has collected. */
import { speciesNumbers } from '@app/lib/pokedex/dexIds';
import { isCategoryId, type CategoryId } from '../regions';
import { idsParam } from './columns';
import { readAll, readIds, readMany } from './reading';

export interface ScannerFilter {
  categoryId: CategoryId;
  /** Limits the cards to these sets. An empty list leaves none. */
  setIds?: readonly number[] | null;
  excludeSetIds?: readonly number[] | null;
  excludePromos?: boolean;
}

/** The cards that the scanner may recognise. */
export async function getScannableIds({
  categoryId,
  setIds,
  excludeSetIds,
  excludePromos,
}: ScannerFilter): Promise<Set<string>> {
  const conditions = ['i.category_id = ?', 'i.active = 1', 'i.product_type = 1'];
  const parameters: (string | number)[] = [categoryId];
  if (setIds) {
    conditions.push('i.set_id IN (SELECT value FROM json_each(?))');
    parameters.push(JSON.stringify(setIds));
  }
  // A card without a set can't be in an excluded one.
  if (excludeSetIds?.length) {
    conditions.push('(i.set_id IS NULL OR i.set_id NOT IN (SELECT value FROM json_each(?)))');
    parameters.push(JSON.stringify(excludeSetIds));
  }
  if (excludePromos) conditions.push("s.set_type IS NOT 'promo' AND coalesce(s.name, '') NOT LIKE '%Promo%'");
  return new Set(
    await readIds(
      `SELECT i.id FROM items i LEFT JOIN sets s ON s.id = i.set_id WHERE ${conditions.join(' AND ')}`,
      parameters,
    ),
  );
}

export const listCardRarities = (category: CategoryId) =>
  readMany<{ id: number; rarity: string | null }>(
    { id: 'id', rarity: 'rarity' },
    'FROM items WHERE category_id = ? AND product_type = 1',
    [category],
  );

/** The distinct values in a column of JSON lists, over the category's items, the most frequent first. */
export async function listDistinctJsonValues(
  category: CategoryId,
  column: 'types' | 'subtypes',
): Promise<string[]> {
  const rows = await readAll<{ value: string }>(
    `SELECT CAST(value AS TEXT) AS value
      FROM items, json_each(iif(json_valid(${column}), ${column}, '[]'))
      WHERE category_id = ? AND active = 1
      GROUP BY value ORDER BY count(DISTINCT items.id) DESC, value`,
    [category],
  );
  return rows.map(({ value }) => value);
}

export interface ArtistCount {
  categoryId: CategoryId;
  artist: string;
  n: number;
}

export async function listArtistCounts(): Promise<ArtistCount[]> {
  const rows = await readAll<{ category_id: number; artist: string; n: number }>(
    `SELECT category_id, artist, count(*) AS n FROM items WHERE active = 1 AND artist <> ''
      GROUP BY category_id, artist`,
  );
  return rows.flatMap(({ category_id: categoryId, artist, n }) =>
    isCategoryId(categoryId) ? [{ categoryId, artist, n }] : [],
  );
}

/** The national numbers of the species on the given cards. */
export async function getDexCollectedSpecies(itemIds: Iterable<unknown>): Promise<Set<number>> {
  const { ids, json } = idsParam(itemIds);
  if (!ids.length) return new Set();
  const rows = await readAll<{ dexId: string }>(
    `SELECT DISTINCT CAST(dex.value AS TEXT) AS dexId
      FROM items, json_each(iif(json_valid(dex_number), dex_number, '[]')) AS dex
      WHERE items.id IN (SELECT value FROM json_each(?)) AND product_type = 1`,
    [json],
  );
  return new Set(speciesNumbers(rows.map(({ dexId }) => dexId)));
}
