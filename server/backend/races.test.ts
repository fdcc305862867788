// Tests races: two devices of one user that change things at the same moment. They only happen on a PostgreSQL server,
// since the embedded database runs one transaction after the other.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestBackend, type TestBackend } from './testing.ts';

/**
 * A single round may happen to run its requests one after the other, so each race is repeated to
 * give them many chances to overlap.
 */
const TIMES = 40;

let backend: TestBackend;
let client: SupabaseClient;
beforeAll(async () => {
  backend = await openTestBackend();
  ({ client } = await backend.signedIn('ann'));
});
afterAll(() => backend.close());

const add = async (table: string, name: string): Promise<number> =>
  (await client.from(table).insert({ name }).select('id').single()).data!.id;

test('nothing is added to a watchlist or a list that is on its way out', async () => {
  for (let time = 0; time < TIMES; time++) {
    const [watchlist, list] = [await add('watchlists', 'Wanted'), await add('collections', 'Binder')];
    // A function, so that each insert gets a client_id of its own.
    const row = () => ({ client_id: crypto.randomUUID(), item_id: 1 });
    // The answers aren't examined, because an insert may rightly be refused when the deletion
    // comes first. The client returns such errors instead of throwing them, so the round goes on.
    await Promise.all([
      client.rpc('delete_watchlist', { p_watchlist_id: watchlist }),
      client.from('watchlist').insert({ ...row(), watchlist_id: watchlist }),
      client.from('collections').update({ deleted_at: new Date().toISOString() }).eq('id', list),
      client.from('collection_items').insert({ ...row(), quantity: 1, collection_id: list }),
    ]);
  }
  // Whichever request won, no entry may be left undeleted. A failed query would give null instead
  // of an empty array, and so fail too.
  for (const table of ['watchlist', 'collection_items']) {
    expect((await client.from(table).select().is('deleted_at', null)).data).toEqual([]);
  }
});

test('of two watchlists that become the default one at once, the later one does', async () => {
  const ids = [await add('watchlists', 'One'), await add('watchlists', 'Two')];
  for (let time = 0; time < TIMES; time++) {
    const answers = await Promise.all([
      ...ids.map((id) => client.rpc('set_default_watchlist', { p_watchlist_id: id })),
      client.rpc('create_watchlist', { p_name: `New ${time}`, p_make_default: true }),
    ]);
    // Losing the race is no error: all three requests must succeed, even though only one watchlist
    // can stay the default.
    expect(answers.map(({ error }) => error)).toEqual([null, null, null]);
  }
  expect((await client.from('watchlists').select().is('is_default', true)).data).toHaveLength(1);
});

test('copies are changed and moved to another list at once, and none is lost', async () => {
  const lists = [await add('collections', 'One'), await add('collections', 'Two')];
  const copies = Array.from({ length: 200 }, () => ({ client_id: crypto.randomUUID(), item_id: 1 }));
  const upsert = (list: number, rows: object[]) =>
    client.rpc('upsert_collection_items', { p_collection_id: list, p_rows: rows });
  await upsert(
    lists[0]!,
    copies.map((copy) => ({ ...copy, quantity: 1 })),
  );
  for (let time = 0; time < TIMES; time++) {
    // The direction alternates: round 0 moves the copies from One to Two, round 1 back again. So
    // each round starts where the last one ended, and a copy lost on the way would be missing from
    // the next move.
    const [from, to] = time % 2 ? lists.toReversed() : lists;
    // The changes name the copies in the opposite order to the move. Requests that lock the same
    // rows in opposite orders can deadlock, and PostgreSQL would then abort one with an error. The
    // quantity, 2 in round 0 and one more each time, makes every upsert a real change.
    const changed = copies.toReversed().map((copy) => ({ ...copy, quantity: time + 2 }));
    const move = { p_from: from, p_to: to, p_client_ids: copies.map(({ client_id }) => client_id) };
    const answers = await Promise.all([
      upsert(from!, changed),
      client.rpc('move_collection_items', move),
      upsert(to!, []),
    ]);
    expect(answers.map(({ error }) => error)).toEqual([null, null, null]);
    // The move must report all 200 copies, whether the change came before or after it.
    expect(answers[1].data).toHaveLength(copies.length);
  }
});
