/**
 * The tables of the card catalogue. The service fills them into the snapshots that the app downloads, and the
 * app copies them into its own database, column by column.
 */
import { FILE_SCHEMA_VERSIONS } from './cardData.ts';

export const CATALOG_SCHEMA_VERSION = FILE_SCHEMA_VERSIONS.catalog;

// A new column goes last in its table, so that an older file to which it is added reads like a new one.
const COLUMNS = {
  categories: {
    id: 'INTEGER PRIMARY KEY',
    name: 'TEXT NOT NULL',
    image: 'TEXT',
    active: 'INTEGER DEFAULT 1',
    updated_at: 'TEXT',
  },
  sets: {
    id: 'INTEGER PRIMARY KEY',
    category_id: 'INTEGER NOT NULL',
    parent_set_id: 'INTEGER',
    name: 'TEXT NOT NULL',
    code: 'TEXT',
    abbreviation: 'TEXT',
    logo: 'TEXT',
    symbol: 'TEXT',
    set_type: 'TEXT',
    release_date: 'TEXT',
    has_sealed: 'INTEGER',
    active: 'INTEGER DEFAULT 1',
    updated_at: 'TEXT',
    item_count_cards: 'INTEGER NOT NULL DEFAULT 0',
    item_count_sealed: 'INTEGER NOT NULL DEFAULT 0',
    languages: 'TEXT',
  },
  items: {
    id: 'INTEGER PRIMARY KEY',
    category_id: 'INTEGER NOT NULL',
    set_id: 'INTEGER',
    name: 'TEXT NOT NULL',
    image: 'TEXT',
    rarity: 'TEXT',
    number: 'TEXT',
    dex_number: 'TEXT',
    artist: 'TEXT',
    product_type: 'INTEGER',
    variants: 'TEXT',
    types: 'TEXT',
    subtypes: 'TEXT',
    active: 'INTEGER DEFAULT 1',
    updated_at: 'TEXT',
    name_local: 'TEXT',
    supertype: 'TEXT',
    languages: 'TEXT',
  },
  variant_types: {
    code: 'TEXT PRIMARY KEY',
    name: 'TEXT NOT NULL',
    tcgp_key: 'TEXT',
    cm_key: 'TEXT',
    sort_order: 'INTEGER',
    category_ids: 'TEXT',
  },
  values_summary: {
    item_id: 'INTEGER PRIMARY KEY',
    tcgp_market: 'REAL',
    tcgp_7d: 'REAL',
    tcgp_30d: 'REAL',
    tcgp_3m: 'REAL',
    tcgp_6m: 'REAL',
    tcgp_1yr: 'REAL',
    tcgp_updated_at: 'TEXT',
    cm_market: 'REAL',
    cm_7d: 'REAL',
    cm_30d: 'REAL',
    cm_3m: 'REAL',
    cm_6m: 'REAL',
    cm_1yr: 'REAL',
    cm_updated_at: 'TEXT',
    pc_market: 'REAL',
    pc_7d: 'REAL',
    pc_30d: 'REAL',
    pc_3m: 'REAL',
    pc_6m: 'REAL',
    pc_1yr: 'REAL',
    pc_updated_at: 'TEXT',
  },
  values_variants: {
    item_id: 'INTEGER NOT NULL',
    variant_code: 'TEXT NOT NULL',
    tcgp_market: 'REAL',
    cm_market: 'REAL',
    pc_market: 'REAL',
    pc_graded: 'TEXT',
    tcgp_lp: 'REAL',
    tcgp_mp: 'REAL',
    tcgp_hp: 'REAL',
    tcgp_dmg: 'REAL',
  },
} as const;

export type ContentTable = keyof typeof COLUMNS;

/** In the order in which they are copied. */
export const CONTENT_TABLES = Object.keys(COLUMNS) as ContentTable[];

type Json<Value> = { json: Value };
/** Columns whose text is JSON. Updates carry their value itself. */
interface JsonColumns {
  languages: Json<string[]>;
  dex_number: Json<string[]>;
  variants: Json<string[]>;
  types: Json<string[]>;
  subtypes: Json<string[]>;
  category_ids: Json<number[]>;
  pc_graded: Json<Record<string, number>>;
}
const JSON_COLUMNS: Record<keyof JsonColumns, true> = {
  languages: true,
  dex_number: true,
  variants: true,
  types: true,
  subtypes: true,
  category_ids: true,
  pc_graded: true,
};
export const isJsonColumn = (column: string): boolean => column in JSON_COLUMNS;

type Plain<Declaration> = Declaration extends `TEXT${string}` ? string : number;
type Value<Column, Declaration> = Column extends keyof JsonColumns
  ? JsonColumns[Column]['json']
  : Plain<Declaration>;
type Required<Declaration> = Declaration extends `${string}${'PRIMARY KEY' | 'NOT NULL'}${string}`
  ? never
  : null;

/** A row in the form in which updates contain it. */
export type ContentRow<Table extends ContentTable> = {
  -readonly [Column in keyof (typeof COLUMNS)[Table]]:
    Value<Column, (typeof COLUMNS)[Table][Column]> | Required<(typeof COLUMNS)[Table][Column]>;
};

export const columnsOf = <Table extends ContentTable>(table: Table) =>
  Object.keys(COLUMNS[table]) as (keyof ContentRow<Table> & string)[];

/** The statement that creates a table unless it is there. */
export function createTable(table: ContentTable): string {
  const columns = Object.entries(COLUMNS[table]).map(([name, declaration]) => `${name} ${declaration}`);
  if (table === 'values_variants') columns.push('PRIMARY KEY (item_id, variant_code)');
  return `CREATE TABLE IF NOT EXISTS ${table} (${columns.join(', ')});`;
}

/** The statement that gives an older file the column. Only the last columns of a table can be added. */
export const addColumn = <Table extends ContentTable>(
  table: Table,
  column: keyof ContentRow<Table> & string,
): string => `ALTER TABLE ${table} ADD COLUMN ${column} ${COLUMNS[table][column]};`;
