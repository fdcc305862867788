/**
 * Searches cards for a widget without the app's state: each search opens the databases read-only and closes them again.
 * It never throws; a search that fails has a result of its own.
 */
import { openDatabase, type Connection } from '@platform/sqlite';
import { USER_DB_NAME } from '@app/config/userData';
import { DB_NAME } from '@app/lib/catalog/db/schema';
import { REGION_CATEGORY, type CategoryId, type Region } from '@app/lib/catalog/regions';
import { buildSearchSql } from '@app/lib/catalog/search/statement';
import { toSearchSet, type SetNames } from '@app/lib/catalog/search/sets';
import { tokenizeQuery } from '@app/lib/catalog/search/tokens';
import type { WidgetSearchItem } from '@app/lib/widgets/records';

export const WIDGET_SEARCH_LIMIT = 50;

export type SearchScope = 'all' | 'collected' | 'watched';

export interface WidgetSearch {
  query: string;
  region: Region;
  scope: SearchScope;
  preferLocalNames: boolean;
  /** Whose cards may be looked through; null while nobody is signed in. */
  ownerUserId: string | null;
}

/**
 * `ok` without items means that nothing matched or nothing was asked. The other state means that
 * the catalogue couldn't be read or has no item of the region.
 */
export type WidgetSearchResult = { state: 'ok'; items: WidgetSearchItem[] } | { state: 'catalogUnavailable' };

/**
 * One object shared by all empty answers, so its `items` must not be changed.
 */
const NOTHING: WidgetSearchResult = { state: 'ok', items: [] };
export const UNAVAILABLE: WidgetSearchResult = { state: 'catalogUnavailable' };

/**
 * Turns the scope into ids from the user's database first, then searches the catalogue among them.
 * Each early return spares opening a database in vain.
 */
export async function searchWidgetItems(search: WidgetSearch): Promise<WidgetSearchResult> {
  const { query, region, scope, preferLocalNames, ownerUserId } = search;
  // Without a search term the whole catalogue would match.
  if (tokenizeQuery(query).length === 0 && (scope === 'all' || query.trim())) return NOTHING;
  // From here on a query without words is blank and has a scope; `!!` has already returned
  // nothing. `undefined` means no restriction to certain ids, which differs from an empty list.
  let idsJson: string | undefined;
  if (scope !== 'all') {
    const ids = ownerUserId === null ? [] : await readScopeIds(scope, ownerUserId);
    if (ids.length === 0) return NOTHING;
    // A single JSON text takes one SQL parameter, however many ids there are.
    idsJson = JSON.stringify(ids);
  }
  return searchCatalog(query, REGION_CATEGORY[region], preferLocalNames, idsJson);
}

/**
 * Lends a connection to `work` and closes it once that has settled, so `work` must not keep it.
 * Errors from opening and from `work` reach the caller.
 */
async function withReader<Result>(
  name: string,
  work: (reader: Connection) => Promise<Result>,
): Promise<Result> {
  // Read-only, so that a missing database isn't created.
  const reader = await openDatabase(name, { readOnly: true });
  try {
    // Without `await`, `finally` would close the connection while the work is still running.
    return await work(reader);
  } finally {
    // A failure to close is dropped, so that it can't replace the result or the error of `work`.
    await reader.close().catch(() => {});
  }
}

/**
 * SQL can't take a table name as a parameter, so the name is put into the text, and this map
 * limits it to two.
 */
const TABLES = { collected: 'collection_items', watched: 'watchlist_items' } as const;

/**
 * A failure, such as a missing database, gives no ids. The user then sees an empty scope, not an
 * unavailable catalogue.
 */
async function readScopeIds(scope: keyof typeof TABLES, owner: string): Promise<number[]> {
  try {
    return await withReader(USER_DB_NAME, async (reader) => {
      const state = await reader.first<{ owner_user_id: string | null }>(
        'SELECT owner_user_id FROM sync_state WHERE id = 1',
      );
      // The stored cards count only if their owner is the user asked for. A missing row matches
      // nobody.
      if (state?.owner_user_id !== owner) return [];
      const rows = await reader.all<{ item_id: number }>(`SELECT DISTINCT item_id FROM ${TABLES[scope]}`);
      return rows.map(({ item_id }) => item_id);
    });
  } catch {
    return [];
  }
}

interface FoundItem {
  id: number;
  name: string;
  name_local: string | null;
  set_name: string | null;
  number: string | null;
}

async function searchCatalog(
  query: string,
  category: CategoryId,
  preferLocalNames: boolean,
  idsJson: string | undefined,
): Promise<WidgetSearchResult> {
  try {
    return await withReader(DB_NAME, async (reader) => {
      // Tells a catalogue without this region from a search without matches: the first is
      // unavailable, the second an empty `ok`.
      const any = await reader.first('SELECT id FROM items WHERE category_id = ? LIMIT 1', [category]);
      if (!any) return UNAVAILABLE;
      const ids = await resultIds(reader, query, category, idsJson);
      if (ids.length === 0) return NOTHING;
      const rows = await reader.all<FoundItem>(
        `SELECT i.id, i.name, i.name_local, s.name AS set_name, i.number
         FROM items i LEFT JOIN sets s ON s.id = i.set_id WHERE i.id IN (SELECT value FROM json_each(?))`,
        [JSON.stringify(ids)],
      );
      // `IN` promises no order, so the rows are looked up by id and listed in the order of `ids`:
      // 3, 1, 2 stays 3, 1, 2. An id without a row is skipped.
      const found = new Map(rows.map((row) => [row.id, row]));
      const items = ids.flatMap((id): WidgetSearchItem[] => {
        const row = found.get(id);
        if (!row) return [];
        const name = (preferLocalNames && row.name_local) || row.name;
        return [{ itemId: id, name, setName: row.set_name ?? '', number: row.number ?? '' }];
      });
      return { state: 'ok', items };
    });
  } catch {
    return UNAVAILABLE;
  }
}

/**
 * Gives the ids in display order, at most `WIDGET_SEARCH_LIMIT`. A blank query lists the scope's
 * cards by name and number; any other goes through `buildSearchSql`, restricted to `idsJson` if
 * there is one.
 */
async function resultIds(
  reader: Connection,
  query: string,
  category: CategoryId,
  idsJson: string | undefined,
): Promise<number[]> {
  const idsOf = async (sql: string, parameters: Parameters<Connection['all']>[1]) =>
    (await reader.all<{ id: number }>(sql, parameters)).map(({ id }) => id);

  if (idsJson !== undefined && !query.trim())
    return idsOf(
      `SELECT id FROM items WHERE category_id = ? AND active = 1 AND id IN (SELECT value FROM json_each(?))
       ORDER BY name COLLATE NOCASE, number COLLATE NOCASE, id LIMIT ${WIDGET_SEARCH_LIMIT}`,
      [category, idsJson],
    );
  // Sets are only matched by searches of several words.
  const sets =
    tokenizeQuery(query).length > 1
      ? await reader.all<SetNames>(
          'SELECT id, name, code, abbreviation FROM sets WHERE category_id = ? AND active = 1',
          [category],
        )
      : undefined;
  const statement = buildSearchSql(query, { categoryId: category }, sets?.map(toSearchSet), {
    idsJson,
    limit: WIDGET_SEARCH_LIMIT,
  });
  return statement ? idsOf(statement.sql, statement.params) : [];
}
