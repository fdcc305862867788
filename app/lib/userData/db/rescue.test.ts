/*
 * Spoils one page of a filled temporary database, then checks what `rescue` still reads from it
 * and `putBack` writes into a fresh one: copies from both sides of the gap, lists, unsent changes
 * and the owner.
 */
import { openTemporary } from '@platform/sqlite';
import { expect, test } from 'vitest';
import { putBack, rescue } from './rescue';
import { migrate, SCHEMA_SQL } from './schema';

test('what a damaged database still tells is there again, and a sync brings the rest', async () => {
  const damaged = await openTemporary();
  damaged.script(`${SCHEMA_SQL}
    UPDATE sync_state SET owner_user_id = 'me', cursor = 'then', last_synced_at = 5;
    INSERT INTO collections (id, name, created_at_ms, updated_at_ms) VALUES (-1, 'New', 1, 1), (7, 'Binder', 1, 2);
    INSERT INTO outbox (seq, user_id, body, is_applied) VALUES (3, 'me', 'unsent', 1);
    WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 900)
    INSERT INTO collection_items (client_id, collection_id, item_id, quantity, notes)
      SELECT 'row' || i, 7, i, 1, 'a note that takes some room on its page ' || i FROM n;`);
  // Overwrites the fifth leaf page of `collection_items`. Rows remain before and after it, so a
  // scan from one end alone would miss the rest.
  damaged.script(`UPDATE sqlite_dbpage SET data = randomblob(8192) WHERE pgno = (
    SELECT pageno FROM dbstat WHERE name = 'collection_items' AND pagetype = 'leaf' ORDER BY path LIMIT 1 OFFSET 4)`);
  expect(damaged.first('PRAGMA quick_check(1)')).not.toEqual({ quick_check: 'ok' });

  const fresh = await openTemporary();
  fresh.script(SCHEMA_SQL);
  migrate(fresh);
  putBack(fresh, rescue(damaged));
  const found = fresh.first<{ rows: number; first: number; last: number }>(
    'SELECT COUNT(*) AS rows, MIN(item_id) AS first, MAX(item_id) AS last FROM collection_items',
  )!;
  // Item 1 comes from the ascending scan and item 900 from the descending one.
  expect(found).toMatchObject({ first: 1, last: 900 });
  expect(found.rows).toBeGreaterThan(700);
  expect(found.rows).toBeLessThan(900);
  // The negative id is found because the scan starts at `Number.MIN_SAFE_INTEGER`, not at zero.
  expect(fresh.all('SELECT id, name FROM collections')).toEqual([
    { id: -1, name: 'New' },
    { id: 7, name: 'Binder' },
  ]);
  // What it changes may have been lost with the damaged rows.
  expect(fresh.all('SELECT seq, user_id, body, is_applied FROM outbox')).toEqual([
    { seq: 3, user_id: 'me', body: 'unsent', is_applied: 0 },
  ]);
  // `INSERT OR REPLACE` puts the rescued owner over the row that `SCHEMA_SQL` had already
  // inserted.
  expect(fresh.first('SELECT owner_user_id, cursor, last_synced_at FROM sync_state')).toEqual({
    owner_user_id: 'me',
    cursor: null,
    last_synced_at: null,
  });
});
