/*
 * Checks the schema and its migrations by running them on the database that the mock puts in place
 * of the platform's. Each test starts with its own catalog.db in the current schema, which is
 * closed and deleted afterwards, so nothing carries over. The migration tests first take that file
 * back to version 1. The search test leaves it at version 0, where runMigrations only notes the
 * target version.
 */
import { deleteDatabase, openDatabase, type Connection } from '@platform/sqlite';
import { beforeEach, expect, test, vi } from 'vitest';
import { runMigrations, SCHEMA_SQL } from './schema';

vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));

let writer: Connection;
beforeEach(async () => {
  writer = await openDatabase('catalog.db');
  // REPLACE fires delete triggers only while recursive_triggers is on. Without it, items_ad would
  // not run for a replaced card, and its old names would stay in the index.
  await writer.script(`PRAGMA recursive_triggers = ON; ${SCHEMA_SQL}`);
  return async () => {
    await writer.close();
    await deleteDatabase('catalog.db');
  };
});

const version = async () =>
  (await writer.first<{ user_version: number }>('PRAGMA user_version'))!.user_version;
const columnsOf = (table: string) =>
  writer.all(`SELECT name, type, dflt_value FROM pragma_table_info('${table}')`);
const found = async (word: string) =>
  (await writer.all<{ rowid: number }>('SELECT rowid FROM items_fts WHERE items_fts MATCH ?', [word])).map(
    ({ rowid }) => rowid,
  );

const TABLES = ['sets', 'items', 'values_summary', 'values_variants'];

/** Takes the tables back to what they were before any migration, with two cards of which one was withdrawn. */
const makeOldest = () =>
  writer.script(`
    DROP TRIGGER items_ai; DROP TRIGGER items_ad; DROP TRIGGER items_au; DROP TABLE items_fts;
    ALTER TABLE sets DROP COLUMN languages;
    ALTER TABLE sets DROP COLUMN item_count_sealed;
    ALTER TABLE sets DROP COLUMN item_count_cards;
    ${['languages', 'supertype', 'name_local'].map((name) => `ALTER TABLE items DROP COLUMN ${name};`).join('')}
    ${['market', '7d', '30d', '3m', '6m', '1yr', 'updated_at'].map((name) => `ALTER TABLE values_summary DROP COLUMN pc_${name};`).join('')}
    ${['pc_market', 'pc_graded', 'tcgp_lp', 'tcgp_mp', 'tcgp_hp', 'tcgp_dmg'].map((name) => `ALTER TABLE values_variants DROP COLUMN ${name};`).join('')}
    CREATE VIRTUAL TABLE items_fts USING fts5(name, content='items', content_rowid='id');
    INSERT INTO sets (id, category_id, name) VALUES (7, 3, 'Tidepool');
    INSERT INTO items (id, category_id, set_id, name, product_type, active)
      VALUES (1, 3, 7, 'Squirtle', 1, 1), (2, 3, 7, 'Wartortle', 1, 0), (3, 3, 7, 'Booster', 2, 1);
    PRAGMA user_version = 1;`);

test('the oldest file becomes like a new one, and its cards are counted and found', async () => {
  const fresh = await Promise.all(TABLES.map(columnsOf));
  await makeOldest();
  // IF NOT EXISTS leaves the old items_fts with its single column and only brings the triggers
  // back. It is runMigrations that sees the difference in columns and rebuilds the index.
  await writer.script(SCHEMA_SQL);
  await runMigrations(writer, 6);
  // The order of the columns counts too. ALTER TABLE appends, so a new table must list its later
  // columns last, in the order of the steps.
  expect(await Promise.all(TABLES.map(columnsOf))).toEqual(fresh);
  expect(await version()).toBe(6);
  // Step 2 counts active items only: Squirtle is the card, Booster the sealed product, and the
  // withdrawn Wartortle is in neither.
  expect(await writer.first('SELECT item_count_cards, item_count_sealed FROM sets')).toEqual({
    item_count_cards: 1,
    item_count_sealed: 1,
  });
  expect(await found('squirt*')).toEqual([1]);
});

test('a step that fails leaves the file at the step before', async () => {
  await makeOldest();
  // Step 4 adds tcgp_lp and tcgp_mp before it meets this duplicate, so the rollback has something
  // to undo.
  await writer.script('ALTER TABLE values_variants ADD COLUMN tcgp_hp REAL');
  await expect(runMigrations(writer, 6)).rejects.toThrow('tcgp_hp');
  expect(await version()).toBe(3);
  expect(await columnsOf('values_variants')).not.toContainEqual(expect.objectContaining({ name: 'tcgp_lp' }));
});

test('the search finds a replaced card by its new names alone', async () => {
  await runMigrations(writer, 6);
  const put = 'INSERT OR REPLACE INTO items (id, category_id, name, name_local) VALUES (1, 3, ?, ?)';
  await writer.run(put, ['Squirtle', 'ゼニガメ']);
  await writer.run(put, ['Blastoise', 'カメックス']);
  // Only the name changes, yet items_au removes and adds the whole entry, so the local name must
  // still be found.
  await writer.run("UPDATE items SET name = 'Wartortle' WHERE id = 1");
  const words = ['squirtle', 'ゼニガメ', 'blastoise', 'wartortle', 'カメックス'];
  expect(await Promise.all(words.map(found))).toEqual([[], [], [], [1], [1]]);
});
