/*
 * Builds databases as versions 1 to 8 left them, runs `SCHEMA_SQL` and `migrate` on each, and
 * compares the result with a database made from nothing. The tables must end up with the same
 * columns and version number, while the rows that survive and the sync state depend on the version
 * that the database came from. A last test covers the client id that SQLite makes up when an
 * insert brings none.
 */
import { openTemporary, type ResidentDatabase } from '@platform/sqlite';
import { expect, test } from 'vitest';
import { migrate, SCHEMA_SQL } from './schema';

/**
 * Spelled out instead of taken from `COPY.definitions`, so a column added there without a
 * migration step makes the comparison with a fresh database fail.
 */
const SALES = `
  CREATE TABLE sales (local_id INTEGER PRIMARY KEY, client_id TEXT NOT NULL UNIQUE, id INTEGER UNIQUE,
    collection_id INTEGER, item_id INTEGER NOT NULL, variant TEXT NOT NULL DEFAULT '', condition TEXT, language TEXT,
    grading_company TEXT, grade_name TEXT, grade_number REAL, cert_number TEXT, quantity INTEGER NOT NULL,
    custom_value REAL, custom_value_currency TEXT, value_modifier_percent REAL, purchase_price REAL,
    purchase_price_currency TEXT, purchase_date TEXT, notes TEXT, acquired_at TEXT, sold_price REAL NOT NULL,
    sold_price_currency TEXT NOT NULL, fees REAL, shipping REAL, venue TEXT, sold_date TEXT NOT NULL, sold_note TEXT,
    created_at TEXT, updated_at TEXT);`;

/** The tables as that version left them, with one row in each that may stay. */
async function databaseOf(version: number): Promise<ResidentDatabase> {
  const database = await openTemporary();
  // Adds columns from the version that introduced them: for version 5 the calls with 3, 4 and 5
  // give their text, and those with 6, 7 and 8 give nothing.
  const since = (first: number, columns: string) => (version >= first ? columns : '');
  database.script(`
    CREATE TABLE sync_state (id INTEGER PRIMARY KEY CHECK (id = 1), owner_user_id TEXT, cursor TEXT,
      last_synced_at INTEGER, v3_migrated_at TEXT ${since(6, ', change_seq INTEGER NOT NULL DEFAULT 0')});
    INSERT INTO sync_state (id, owner_user_id, cursor, last_synced_at) VALUES (1, 'me', 'then', 5);
    CREATE TABLE collections (id INTEGER PRIMARY KEY, name TEXT NOT NULL, description TEXT NOT NULL DEFAULT '',
      image TEXT NOT NULL DEFAULT '', is_public INTEGER NOT NULL DEFAULT 0, created_at_ms INTEGER NOT NULL,
      updated_at_ms INTEGER NOT NULL);
    INSERT INTO collections (id, name, created_at_ms, updated_at_ms) VALUES (7, 'Binder', 1, 2);
    CREATE TABLE collection_items (local_id INTEGER PRIMARY KEY, client_id TEXT NOT NULL UNIQUE, id INTEGER UNIQUE,
      collection_id INTEGER NOT NULL, item_id INTEGER NOT NULL, variant TEXT NOT NULL DEFAULT '', condition TEXT,
      quantity INTEGER NOT NULL CHECK (quantity > 0), custom_value REAL, custom_value_currency TEXT,
      value_modifier_percent REAL, created_at TEXT, updated_at TEXT
      ${since(3, ', language TEXT')}
      ${since(4, ', grading_company TEXT, grade_name TEXT, grade_number REAL, cert_number TEXT')}
      ${since(5, ', purchase_price REAL, purchase_price_currency TEXT, purchase_date TEXT, notes TEXT')});
    INSERT INTO collection_items (client_id, collection_id, item_id, quantity) VALUES ('row', 7, 1, 3);
    CREATE TABLE watchlists (id INTEGER PRIMARY KEY, name TEXT NOT NULL, is_default INTEGER NOT NULL DEFAULT 0,
      created_at_ms INTEGER NOT NULL, updated_at_ms INTEGER NOT NULL ${since(8, ', is_public INTEGER, link_key TEXT')});
    INSERT INTO watchlists (id, name, created_at_ms, updated_at_ms) VALUES (9, 'Wanted', 1, 2);
    CREATE TABLE watchlist_items (local_id INTEGER PRIMARY KEY, client_id TEXT, watchlist_id INTEGER, item_id INTEGER
      ${since(7, ", id INTEGER, variant TEXT, grading_company TEXT, grade_name TEXT, grade_number REAL, version_key TEXT NOT NULL DEFAULT '', added_at INTEGER")});
    INSERT INTO watchlist_items (client_id, watchlist_id, item_id) VALUES ('entry', 9, 1);
    ${since(8, SALES)}
    PRAGMA user_version = ${version};`);
  return database;
}

/**
 * Lists every column as table.column, sorted by name, because `ALTER TABLE` puts new columns last
 * while a fresh table has them in their declared place. Types and defaults are not compared.
 */
const columns = (database: ResidentDatabase) =>
  database.all(`
    SELECT m.name || '.' || c.name AS name FROM sqlite_schema m, pragma_table_info(m.name) c
    WHERE m.type = 'table' ORDER BY 1`);

// Version 1 loses its copies because `migrate` makes that table anew. Up to version 6 the
// watchlist entries go, since step 7 drops their table, and the same step clears both the cursor
// and the time of the last sync. From version 7 on only the sharing columns can be missing, so
// entries and sync state stay.
test.each([
  { version: 1, rows: 0, entries: 0, cursor: null, synced: null },
  { version: 2, rows: 1, entries: 0, cursor: null, synced: null },
  { version: 3, rows: 1, entries: 0, cursor: null, synced: null },
  { version: 4, rows: 1, entries: 0, cursor: null, synced: null },
  { version: 5, rows: 1, entries: 0, cursor: null, synced: null },
  { version: 6, rows: 1, entries: 0, cursor: null, synced: null },
  { version: 7, rows: 1, entries: 1, cursor: 'then', synced: 5 },
  { version: 8, rows: 1, entries: 1, cursor: 'then', synced: 5 },
])('a database of version $version comes up to date', async ({ version, rows, entries, cursor, synced }) => {
  const database = await databaseOf(version);
  // Has to come before `migrate`, as at a real start: databases older than version 8 have no
  // `sales` table here, and the steps that add columns to it would fail.
  database.script(SCHEMA_SQL);
  migrate(database);

  // An empty database has `user_version` 0 and takes the branch for versions below 2, so the
  // comparison also holds the stepwise path against the rebuilding one.
  const fresh = await openTemporary();
  fresh.script(SCHEMA_SQL);
  migrate(fresh);
  expect(columns(database)).toEqual(columns(fresh));
  expect(database.first('PRAGMA user_version')).toEqual(fresh.first('PRAGMA user_version'));
  const count = (table: string) => database.first<{ n: number }>(`SELECT COUNT(*) AS n FROM ${table}`)!.n;
  expect(['collections', 'watchlists', 'collection_items', 'watchlist_items'].map(count)).toEqual([
    1,
    1,
    rows,
    entries,
  ]);
  // The owner stays in every case; a migration clears at most the cursor and the time.
  expect(database.first('SELECT owner_user_id, cursor, last_synced_at FROM sync_state')).toEqual({
    owner_user_id: 'me',
    cursor,
    last_synced_at: synced,
  });
});

test('a row that brings no client id gets one', async () => {
  const database = await openTemporary();
  database.script(SCHEMA_SQL);
  // Leaves out `client_id`, so the column's default expression has to supply it.
  database.run('INSERT INTO collection_items (collection_id, item_id, quantity) VALUES (1, 1, 1)');
  const { client_id } = database.first<{ client_id: string }>('SELECT client_id FROM collection_items')!;
  // The form of a random UUID: the third group starts with 4, the fourth with 8, 9, a or b.
  expect(client_id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
});
