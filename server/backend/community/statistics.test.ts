/*
 * Checks the public statistics files on what two collectors own and want. The backend gets a
 * placesOf of the test's own, which decides the category and set of each card. The test then reads
 * the manifest and follows its paths to one file per category.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { CommunityManifest, CommunityStatsPayload } from '@formats/marketFiles';
import { addList, openTestBackend, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => {
  // Cards up to 10 are English singles of set 1, what comes after them Japanese boxes.
  const placesOf = async (ids: readonly number[]) =>
    ids.map((id) => {
      const [category, set] = id > 10 ? ([85, 2] as const) : ([3, 1] as const);
      // Card 99 has no place, so it must not appear in any file although it is collected.
      return id > 90 ? null : { category, set, sealed: id > 10, printings: [] };
    });
  backend = await openTestBackend({ placesOf });
});
afterAll(() => backend.close());

const collect = (client: SupabaseClient, items: number[], isPublic = true) =>
  addList(
    client,
    { name: 'Cards', is_public: isPublic },
    items.map((item_id) => ({ item_id, variant: 'n', quantity: 2 })),
  );

const file = (name: string) =>
  backend.service.handle(new Request(`http://cards.test/storage/v1/object/public/community-stats/${name}`));

test('everybody may know how many own and want a card, but not who, nor what anybody hides', async () => {
  const [ada, bea] = [await backend.signedIn('ada'), await backend.signedIn('bea')];
  await collect(ada.client, [1, 2, 20, 99]);
  await collect(ada.client, [1]);
  await collect(bea.client, [1, 1]);
  await collect(bea.client, [3], false);
  const { data: wishes } = await bea.client.rpc('create_watchlist', {
    p_name: 'Wishes',
    p_make_default: true,
  });
  await bea.client
    .from('watchlist')
    .insert({ client_id: crypto.randomUUID(), watchlist_id: wishes.id, item_id: 2 });

  const { files } = (await (await file('manifest.json')).json()) as CommunityManifest;
  expect(Object.keys(files)).toEqual(['3', '85']);
  const english = (await (await file(files['3']!.path)).json()) as CommunityStatsPayload;
  // Card 1 counts two owners, although Ada has it in two lists, Bea has it twice in one and each
  // row stands for two copies: people are counted, not cards. Card 2 has one owner and one wish.
  // Card 3 is missing, since Bea's list with it is private.
  expect(english.items).toEqual([
    [1, 1, 1, 2, null, 2, null],
    [2, 1, 1, 1, 1, 1, 1],
  ]);
  expect(english.sets).toEqual([[1, 2]]);
  const japanese = (await (await file(files['85']!.path)).json()) as CommunityStatsPayload;
  expect(japanese.items).toEqual([[20, 2, 2, 1, null, 1, null]]);
  expect((await file('stats-3-gone.json')).status).toBe(404);
});
