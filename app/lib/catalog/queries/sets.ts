/** Sets with the series they belong to, and the items in them. */
import type { CategoryId } from '../regions';
import { asCategory, idsParam } from './columns';
import { readAll, readIds } from './reading';
import type { CatalogSet, ProductType } from './records';

/**
 * Used by both the SQL and seriesAbove: the statement must read at least as many levels as the
 * loop climbs, or a series could be missing from its map.
 */
const MOST_ANCESTORS = 10;

const COLUMNS = `
  id, category_id, parent_set_id, name, code, abbreviation, logo, symbol, set_type, release_date, active,
  item_count_cards, item_count_sealed`;

interface SetRow {
  id: number;
  category_id: number;
  parent_set_id: number | null;
  name: string;
  code: string | null;
  abbreviation: string | null;
  logo: string | null;
  symbol: string | null;
  set_type: string | null;
  release_date: string | null;
  active: number | null;
  item_count_cards: number | null;
  item_count_sealed: number | null;
}

/** In the order asked for. */
export async function getSetsByIds(ids: readonly number[]): Promise<Map<number, CatalogSet>> {
  if (!ids.length) return new Map();
  // Reads the asked sets and up to ten ancestors of each in one statement. A circle of parents
  // would go on producing new pairs of id and depth, which UNION can't drop, so the depth has to
  // end it.
  const rows = await readAll<SetRow>(
    `WITH RECURSIVE reached (id, depth) AS (
        SELECT value, 0 FROM json_each(?)
        UNION
        SELECT s.parent_set_id, depth + 1 FROM reached JOIN sets s USING (id)
          WHERE depth < ${MOST_ANCESTORS} AND s.parent_set_id IS NOT NULL
      )
      SELECT ${COLUMNS} FROM sets WHERE id IN (SELECT id FROM reached)`,
    [JSON.stringify(ids)],
  );
  const all = byId(rows.map(mapSet));
  // Ancestors were read only to find the series and are left out here, as are unknown ids. Going
  // through ids restores the order, which the statement doesn't promise.
  const asked = ids.map((id) => all.get(id)).filter((set) => set !== undefined);
  return byId(resolveSeries(asked, all));
}

export const getSet = async (id: number): Promise<CatalogSet | null> =>
  (await getSetsByIds([id])).get(id) ?? null;

/** In no particular order. */
export async function listSetsByCategory(category: CategoryId): Promise<CatalogSet[]> {
  const rows = await readAll<SetRow>(`SELECT ${COLUMNS} FROM sets WHERE category_id = ? AND active = 1`, [
    category,
  ]);
  const sets = rows.map(mapSet);
  // Parents are looked up among the sets just read, so a parent that is inactive or of another
  // category ends the climb, and the series stays null.
  return resolveSeries(sets, byId(sets));
}

/** In the order of the printed numbers: 2, 10, 10a, TG01, then what has none. */
export const getSetItemIds = (setId: number, productType: ProductType): Promise<string[]> =>
  readIds(
    `SELECT id FROM items WHERE set_id = ? AND active = 1 AND product_type = ?
      ORDER BY number IS NULL, number NOT GLOB '[0-9]*', CAST(number AS INTEGER), number COLLATE NOCASE,
        name COLLATE NOCASE, id`,
    [setId, productType],
  );

/** How many of the given cards belong to each set. */
export async function getSetCollectedCounts(
  category: CategoryId,
  itemIds: Iterable<unknown>,
): Promise<Map<number, number>> {
  const { ids, json } = idsParam(itemIds);
  if (!ids.length) return new Map();
  // A set with none of the cards gets no entry rather than a 0.
  const rows = await readAll<{ set_id: number; n: number }>(
    `SELECT set_id, count(*) AS n FROM items
      WHERE id IN (SELECT value FROM json_each(?)) AND category_id = ? AND active = 1 AND product_type = 1
        AND set_id IS NOT NULL
      GROUP BY set_id`,
    [json, category],
  );
  return new Map(rows.map(({ set_id, n }) => [set_id, n]));
}

/**
 * The series stays null here, since it takes the other sets to find it; resolveSeries fills it in.
 */
const mapSet = (row: SetRow): CatalogSet => ({
  id: row.id,
  categoryId: asCategory(row.category_id),
  parentSetId: row.parent_set_id,
  seriesId: null,
  seriesName: null,
  name: row.name,
  code: row.code,
  abbreviation: row.abbreviation,
  logo: row.logo,
  symbol: row.symbol,
  setType: row.set_type,
  releaseDate: row.release_date,
  itemCountCards: row.item_count_cards ?? 0,
  itemCountSealed: row.item_count_sealed ?? 0,
  active: row.active === 1,
});

const byId = (sets: readonly CatalogSet[]) => new Map(sets.map((set) => [set.id, set]));

/** Adds the series that each set stands under, as far as the given sets lead there. */
const resolveSeries = (sets: readonly CatalogSet[], all: ReadonlyMap<number, CatalogSet>): CatalogSet[] =>
  sets.map((set) => {
    // A series isn't put under another series.
    const series = set.setType === 'series' ? undefined : seriesAbove(set, all);
    // A copy, because the same object also stands in the map of all sets.
    return series ? { ...set, seriesId: series.id, seriesName: series.name } : set;
  });

/**
 * Climbs from parent to parent and returns the nearest series. In a chain that starts at series
 * 100, the tenth step from set 110 reaches it; from 111 ten steps end at 101, and there is none.
 */
function seriesAbove(set: CatalogSet, all: ReadonlyMap<number, CatalogSet>): CatalogSet | undefined {
  let ancestor: CatalogSet | undefined = set;
  // The limit also ends a circle of parents.
  for (let level = 0; level < MOST_ANCESTORS && ancestor; level++) {
    ancestor = ancestor.parentSetId === null ? undefined : all.get(ancestor.parentSetId);
    if (ancestor?.setType === 'series') return ancestor;
  }
  return undefined;
}
