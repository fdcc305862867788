/*
 * Defines the tables of the user's database and brings older ones up to date. `SCHEMA_SQL` has to
 * run first: it creates the tables that are absent, and `migrate` relies on their being there.
 * `migrate` then compares the stored `user_version` with the steps, and either rebuilds the tables
 * of copies and watchlist entries or runs the steps that are still due. Where a step leaves rows
 * incomplete or drops them, it also clears the sync cursor so that the backend supplies them
 * again.
 */
import type { ResidentDatabase } from '@platform/sqlite';
import { COPY, SALE_TERMS, WATCHED_VERSION } from '../details';

const SYNC_STATE = `
CREATE TABLE IF NOT EXISTS sync_state (
  id INTEGER PRIMARY KEY CHECK (id = 1),
  owner_user_id TEXT,
  cursor TEXT,
  last_synced_at INTEGER,
  v3_migrated_at TEXT,
  change_seq INTEGER NOT NULL DEFAULT 0
);
INSERT OR IGNORE INTO sync_state (id) VALUES (1);`;

const COLLECTIONS = `
CREATE TABLE IF NOT EXISTS collections (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  image TEXT NOT NULL DEFAULT '',
  is_public INTEGER NOT NULL DEFAULT 0,
  created_at_ms INTEGER NOT NULL,
  updated_at_ms INTEGER NOT NULL
);`;

/**
 * A column added to `COPY` reaches existing databases only through a new migration step, since `IF
 * NOT EXISTS` leaves their tables alone. The default of `client_id` builds a random UUID:
 * `substr(…, 2)` cuts four hex digits to three behind the fixed 4, and `random() & 3` gives 0 to
 * 3, which picks one of 8, 9, a and b.
 */
const COLLECTION_ITEMS = `
CREATE TABLE IF NOT EXISTS collection_items (
  local_id INTEGER PRIMARY KEY,
  client_id TEXT NOT NULL UNIQUE DEFAULT (
    lower(hex(randomblob(4)) || '-' || hex(randomblob(2)) || '-4' || substr(hex(randomblob(2)), 2) || '-' ||
      substr('89ab', 1 + (random() & 3), 1) || substr(hex(randomblob(2)), 2) || '-' || hex(randomblob(6)))
  ),
  id INTEGER UNIQUE,
  collection_id INTEGER NOT NULL,
  item_id INTEGER NOT NULL,
  ${COPY.definitions},
  created_at TEXT,
  updated_at TEXT
);
CREATE INDEX IF NOT EXISTS ci_list_item ON collection_items (collection_id, item_id);
CREATE INDEX IF NOT EXISTS ci_item ON collection_items (item_id);`;

/**
 * Unlike in `collection_items`, `client_id` has no default here, so every insert has to bring one.
 */
const SALES = `
CREATE TABLE IF NOT EXISTS sales (
  local_id INTEGER PRIMARY KEY,
  client_id TEXT NOT NULL UNIQUE,
  id INTEGER UNIQUE,
  collection_id INTEGER,
  item_id INTEGER NOT NULL,
  ${COPY.definitions},
  ${SALE_TERMS.definitions},
  created_at TEXT,
  updated_at TEXT
);
CREATE INDEX IF NOT EXISTS sales_list ON sales (collection_id);
CREATE INDEX IF NOT EXISTS sales_item ON sales (item_id);`;

const WATCHLISTS = `
CREATE TABLE IF NOT EXISTS watchlists (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  is_default INTEGER NOT NULL DEFAULT 0,
  is_public INTEGER,
  link_key TEXT,
  created_at_ms INTEGER NOT NULL,
  updated_at_ms INTEGER NOT NULL
);`;

/**
 * `version_key` is `NOT NULL` because SQLite takes NULLs in a `UNIQUE` constraint for different
 * values and would let the same entry in twice.
 */
const WATCHLIST_ITEMS = `
CREATE TABLE IF NOT EXISTS watchlist_items (
  local_id INTEGER PRIMARY KEY,
  client_id TEXT NOT NULL UNIQUE,
  id INTEGER UNIQUE,
  watchlist_id INTEGER NOT NULL,
  item_id INTEGER NOT NULL,
  ${WATCHED_VERSION.definitions},
  version_key TEXT NOT NULL DEFAULT '',
  added_at INTEGER NOT NULL,
  UNIQUE (watchlist_id, item_id, version_key)
);`;

/** Changes that the backend hasn't answered, each as JSON. */
const OUTBOX = `
CREATE TABLE IF NOT EXISTS outbox (
  seq INTEGER PRIMARY KEY,
  user_id TEXT NOT NULL,
  body TEXT NOT NULL,
  server_id TEXT,
  is_applied INTEGER NOT NULL DEFAULT 1
);`;

/** Runs at every start; what is there already stays. */
export const SCHEMA_SQL = [
  SYNC_STATE,
  OUTBOX,
  COLLECTIONS,
  COLLECTION_ITEMS,
  SALES,
  WATCHLISTS,
  WATCHLIST_ITEMS,
].join('\n');

const READ_ALL_AGAIN = 'UPDATE sync_state SET cursor = NULL WHERE id = 1;';
/**
 * Also forgets when the last sync was, which `READ_ALL_AGAIN` keeps.
 */
const SYNC_AT_ONCE = 'UPDATE sync_state SET cursor = NULL, last_synced_at = NULL WHERE id = 1;';

/** The migrations, each from the version before to this one. */
const STEPS: readonly { to: number; run(database: ResidentDatabase): void }[] = [
  { to: 3, run: addToCopies({ language: 'TEXT' }) },
  {
    to: 4,
    run: addToCopies({
      grading_company: 'TEXT',
      grade_name: 'TEXT',
      grade_number: 'REAL',
      cert_number: 'TEXT',
    }),
  },
  {
    to: 5,
    run: addToCopies({
      purchase_price: 'REAL',
      purchase_price_currency: 'TEXT',
      purchase_date: 'TEXT',
      notes: 'TEXT',
    }),
  },
  { to: 6, run: addChangeSeq },
  {
    to: 7,
    // The old entries are given up, not converted; the sync fetches them again.
    run: (database) =>
      database.script(`DROP TABLE IF EXISTS watchlist_items; ${WATCHLIST_ITEMS} ${SYNC_AT_ONCE}`),
  },
  { to: 8, run: addSharing },
];
/**
 * Taken from the last step, so the steps have to stay in ascending order and a new one goes at the
 * end.
 */
export const SCHEMA_VERSION = STEPS.at(-1)!.to;

/** Brings the tables of any older version to this one, each step whole or not at all. */
export function migrate(database: ResidentDatabase): void {
  retireUnsettledMark(database);
  const { user_version: stored } = database.first<{ user_version: number }>('PRAGMA user_version')!;
  // A new database has version 0 and comes this way too; its tables are still empty, so dropping
  // them costs nothing. Dropping also removes the indexes, which `COLLECTION_ITEMS` creates again.
  if (stored < 2) {
    database.transaction(() => {
      database.script(`
        DROP TABLE collection_items; ${COLLECTION_ITEMS}
        DROP TABLE IF EXISTS watchlist_items; ${WATCHLIST_ITEMS}
        ${SYNC_AT_ONCE}`);
      addChangeSeq(database);
      addSharing(database);
      database.script(`PRAGMA user_version = ${SCHEMA_VERSION}`);
    });
    return;
  }
  for (const { to, run } of STEPS) {
    // With 5 stored, the steps to 3, 4 and 5 are skipped and those to 6, 7 and 8 run.
    if (stored >= to) continue;
    database.transaction(() => {
      run(database);
      // The version is part of the transaction: if step 7 fails, the database stays at 6 and the
      // next start resumes there.
      database.script(`PRAGMA user_version = ${to}`);
    });
  }
}

/**
 * Before there was an outbox, a mark told that some change had no answer. Only a full sync knows what became of it.
 */
function retireUnsettledMark(database: ResidentDatabase): void {
  if (!database.first("SELECT 1 FROM sqlite_schema WHERE name = 'unsettled_writes'")) return;
  database.transaction(() => {
    // Clearing the cursor and dropping the mark belong in one transaction, or a crash in between
    // could lose the mark without a full sync.
    if (database.first('SELECT 1 FROM unsettled_writes')) database.script(READ_ALL_AGAIN);
    database.script('DROP TABLE unsettled_writes');
  });
}

/**
 * Adds columns to the owned copies and the sold ones. The next sync reads all rows again, since an app that didn't know
 * the columns has left them out.
 */
function addToCopies(columns: Readonly<Record<string, string>>) {
  return (database: ResidentDatabase): void => {
    // A `sales` table that `SCHEMA_SQL` has just created has these columns already, and
    // `addColumn` passes over it.
    for (const [column, definition] of Object.entries(columns))
      for (const table of ['collection_items', 'sales']) addColumn(database, table, column, definition);
    database.script(READ_ALL_AGAIN);
  };
}

function addChangeSeq(database: ResidentDatabase): void {
  // SQLite adds a `NOT NULL` column only with a default that isn't null, which the existing row
  // then gets.
  addColumn(database, 'sync_state', 'change_seq', 'INTEGER NOT NULL DEFAULT 0');
}

function addSharing(database: ResidentDatabase): void {
  addColumn(database, 'watchlists', 'is_public', 'INTEGER');
  addColumn(database, 'watchlists', 'link_key', 'TEXT');
}

function addColumn(database: ResidentDatabase, table: string, column: string, definition: string): void {
  const columns = database.all<{ name: string }>(`PRAGMA table_info(${table})`);
  // SQLite has no `IF NOT EXISTS` for columns, and adding one twice is an error.
  if (columns.some(({ name }) => name === column)) return;
  database.script(`ALTER TABLE ${table} ADD COLUMN ${column} ${definition};`);
}
