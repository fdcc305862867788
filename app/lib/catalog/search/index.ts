/** Free-text search over the catalogue. The statement can also be built for a connection of one's own. */
import type { CategoryId } from '../regions';
import { getCatalogGeneration } from '../db';
import { readAll, readIds } from '../queries/reading';
import { getCatalogStatus } from '../status';
import { toSearchSet, type SearchSet, type SetNames } from './sets';
import { buildSearchSql, type SearchFilters } from './statement';
import { tokenizeQuery } from './tokens';

export { toSearchSet, type SearchSet } from './sets';
export { buildSearchSql, type SearchFilters } from './statement';
export { tokenizeQuery } from './tokens';

/** The ids of the matching items, the best first; none when there is neither a word nor a filter. */
export async function searchItemIds(query: string, filters: SearchFilters): Promise<string[]> {
  // Sets are only needed for several words: a single one is never taken for the name of a set.
  const sets = tokenizeQuery(query).length > 1 ? await setsOf(filters.categoryId) : undefined;
  const statement = buildSearchSql(query, filters, sets);
  return statement ? readIds(statement.sql, statement.params) : [];
}

interface KeptSets {
  state: string;
  sets: Promise<SearchSet[]>;
}
const kept = new Map<CategoryId, KeptSets>();

/** Kept until the catalogue changes: someone who types asks for them with every letter. */
function setsOf(category: CategoryId): Promise<SearchSet[]> {
  const state = `${getCatalogGeneration()}.${getCatalogStatus().catalogVersion[category]}`;
  const known = kept.get(category);
  if (known?.state === state) return known.sets;
  const reading: KeptSets = { state, sets: readSets(category) };
  kept.set(category, reading);
  reading.sets.catch(() => {
    if (kept.get(category) === reading) kept.delete(category);
  });
  return reading.sets;
}

async function readSets(category: CategoryId): Promise<SearchSet[]> {
  const rows = await readAll<SetNames>(
    'SELECT id, name, code, abbreviation FROM sets WHERE category_id = ? AND active = 1',
    [category],
  );
  return rows.map(toSearchSet);
}
