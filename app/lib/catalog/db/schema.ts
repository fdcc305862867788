/**
 * `catalog.db` on the device: the content tables that the app shares with the service's snapshots, and what only the
 * app adds to them, which is indexes, the full-text index of names, and how far each category's updates have come.
 */
import {
  addColumn,
  CATALOG_SCHEMA_VERSION,
  createTable,
  type ContentRow,
  type ContentTable,
} from '@formats/catalogSchema';
import type { Connection } from '@platform/sqlite';

export const DB_NAME = 'catalog.db';
export const SCHEMA_VERSION = CATALOG_SCHEMA_VERSION;

/** The keys under which `sync_state` stores how far a category has come. */
export type CatalogSyncResource =
  | 'bootstrap'
  | 'catalog_delta'
  | 'values_delta'
  | 'values_snapshot'
  | 'values_snapshot_pending'
  | 'repair_at';

export const ITEMS_FTS_COLUMNS = ['name', 'name_local'] as const;

// The index holds no text of its own: to remove an entry, it must be told what that entry said.
const FTS_ADD = 'INSERT INTO items_fts (rowid, name, name_local) VALUES (new.id, new.name, new.name_local);';
const FTS_REMOVE = `INSERT INTO items_fts (items_fts, rowid, name, name_local)
  VALUES ('delete', old.id, old.name, old.name_local);`;

export const ITEMS_FTS_SQL = `
  CREATE VIRTUAL TABLE IF NOT EXISTS items_fts
    USING fts5(${ITEMS_FTS_COLUMNS.join(', ')}, content='items', content_rowid='id', tokenize='unicode61');
  CREATE TRIGGER IF NOT EXISTS items_ai AFTER INSERT ON items BEGIN ${FTS_ADD} END;
  CREATE TRIGGER IF NOT EXISTS items_ad AFTER DELETE ON items BEGIN ${FTS_REMOVE} END;
  CREATE TRIGGER IF NOT EXISTS items_au AFTER UPDATE OF name, name_local ON items BEGIN ${FTS_REMOVE} ${FTS_ADD} END;`;

export const ITEMS_FTS_DROP_SQL = `
  DROP TRIGGER IF EXISTS items_ai;
  DROP TRIGGER IF EXISTS items_ad;
  DROP TRIGGER IF EXISTS items_au;
  DROP TABLE IF EXISTS items_fts;`;

export const SCHEMA_SQL = `
  PRAGMA foreign_keys = OFF;
  ${createTable('categories')}
  ${createTable('sets')}
  CREATE INDEX IF NOT EXISTS idx_sets_category ON sets (category_id, active);
  CREATE INDEX IF NOT EXISTS idx_sets_parent ON sets (parent_set_id);
  ${createTable('items')}
  CREATE INDEX IF NOT EXISTS idx_items_category ON items (category_id, active);
  CREATE INDEX IF NOT EXISTS idx_items_set ON items (set_id, active);
  CREATE INDEX IF NOT EXISTS idx_items_name ON items (name COLLATE NOCASE);
  CREATE INDEX IF NOT EXISTS idx_items_dex ON items (category_id, dex_number);
  ${ITEMS_FTS_SQL}
  ${createTable('variant_types')}
  ${createTable('values_summary')}
  ${createTable('values_variants')}
  CREATE INDEX IF NOT EXISTS idx_values_variants_item ON values_variants (item_id);
  CREATE TABLE IF NOT EXISTS sync_state (
    category_id INTEGER NOT NULL,
    resource TEXT NOT NULL,
    last_synced_at TEXT,
    PRIMARY KEY (category_id, resource)
  );`;

/** Created only when printings are compared by their pictures. */
export const PRINTING_HASHES_SQL = `
  CREATE TABLE IF NOT EXISTS printing_hashes (
    item_id INTEGER PRIMARY KEY,
    category_id INTEGER NOT NULL,
    hash64 TEXT NOT NULL,
    hash256 TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_printing_hashes_category ON printing_hashes (category_id);
  CREATE TABLE IF NOT EXISTS printing_hash_labels (category_id INTEGER PRIMARY KEY, label TEXT NOT NULL);`;

const add = <Table extends ContentTable>(table: Table, ...columns: (keyof ContentRow<Table> & string)[]) =>
  columns.map((column) => addColumn(table, column)).join('\n');

const activeItems = (productType: 1 | 2) =>
  `(SELECT count(*) FROM items WHERE set_id = sets.id AND active = 1 AND product_type = ${productType})`;

/** The migrations, oldest first. */
const STEPS: readonly (readonly [version: number, sql: string])[] = [
  [
    2,
    `${add('sets', 'item_count_cards', 'item_count_sealed')}
     UPDATE sets SET item_count_cards = ${activeItems(1)}, item_count_sealed = ${activeItems(2)};`,
  ],
  [
    3,
    `${add('items', 'name_local')}
     ${add('values_summary', 'pc_market', 'pc_7d', 'pc_30d', 'pc_3m', 'pc_6m', 'pc_1yr', 'pc_updated_at')}
     ${add('values_variants', 'pc_market', 'pc_graded')}`,
  ],
  [4, add('values_variants', 'tcgp_lp', 'tcgp_mp', 'tcgp_hp', 'tcgp_dmg')],
  [5, add('items', 'supertype')],
  [6, `${add('sets', 'languages')} ${add('items', 'languages')}`],
];

/** Brings a file that `SCHEMA_SQL` has gone over to the target version, each step whole or not at all. */
export async function runMigrations(writer: Connection, target: number): Promise<void> {
  const stored = await writer.first<{ user_version: number }>('PRAGMA user_version');
  const version = stored?.user_version ?? 0;
  if (version === 0) return writer.script(`PRAGMA user_version = ${target}`);

  for (const [step, sql] of STEPS)
    if (step > version && step <= target)
      await writer.transaction((queries) => queries.script(`${sql} PRAGMA user_version = ${step};`));

  await mendFullTextIndex(writer);
}

async function mendFullTextIndex(writer: Connection): Promise<void> {
  const columns = await writer.all<{ name: string }>('PRAGMA table_info(items_fts)');
  if (columns.map(({ name }) => name).join() === ITEMS_FTS_COLUMNS.join()) return;
  const rebuild = "INSERT INTO items_fts (items_fts) VALUES ('rebuild');";
  await writer.transaction((queries) => queries.script(ITEMS_FTS_DROP_SQL + ITEMS_FTS_SQL + rebuild));
}
