// Tests how much one user can store, and that nobody can refer to rows of others.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestBackend, openTestDatabase, photo, type TestBackend } from './testing.ts';

let backend: TestBackend;
/**
 * Both users serve all but one of the tests below, so what an earlier test stores still counts in
 * a later one.
 */
let ann: { client: SupabaseClient; id: string };
let ben: { client: SupabaseClient; id: string };
beforeAll(async () => {
  backend = await openTestBackend();
  ann = await backend.signedIn('ann');
  ben = await backend.signedIn('ben');
});
afterAll(() => backend.close());

// Six single inserts race for the two places left after 4,998, so exactly two may succeed. A limit
// that counted without regard to parallel inserts could let more through.
test('a user has room for 5,000 living lists, also when they come at the same time', async () => {
  const add = (count: number) =>
    ann.client.from('collections').insert(Array.from({ length: count }, () => ({ name: 'Binder' })));
  expect((await add(4998)).error).toBeNull();
  const added = await Promise.all(Array.from({ length: 6 }, () => add(1)));
  expect(added.filter(({ error }) => !error)).toHaveLength(2);
  // Postgres's code for an exceeded program limit.
  expect(added.find(({ error }) => error)?.error?.code).toBe('54000');

  const [first] = (await ann.client.from('collections').select('id').limit(1)).data!;
  // Setting deleted_at is enough to free a place: 4,999 living lists remain, and the next insert
  // fits. Ben's insert then shows that places are counted for each user separately.
  await ann.client.from('collections').update({ deleted_at: new Date().toISOString() }).eq('id', first!.id);
  expect((await add(1)).error).toBeNull();
  expect((await ben.client.from('collections').insert({ name: 'Binder' })).error).toBeNull();
});

// Uses a database and table of its own, so that the trigger can be given a small limit: 3,000
// removed rows.
test('whoever adds and removes without end is stopped for a while, and nobody else', async () => {
  const { database } = await openTestDatabase();
  await database.transaction((transaction) =>
    transaction.exec(`
      create table marks (user_id uuid, deleted_at timestamptz, updated_at timestamptz default clock_timestamp());
      create trigger limit_removed_rows after insert on marks referencing new table as added
        for each statement execute function private.limit_removed_rows(3000);`),
  );
  const [pest, other] = [crypto.randomUUID(), crypto.randomUUID()];
  // The select fills user_id only; deleted_at stays null and updated_at takes its default. Each
  // call is one statement of 1,000 rows.
  const add = (who: string) =>
    database.query('insert into marks select $1 from generate_series(1, 1000)', [who]);
  // Has no condition on the user: it marks all rows as removed and sets their age anew, including
  // those removed before.
  const remove = (updated: string) =>
    database.query(`update marks set deleted_at = now(), updated_at = now() - $1::interval`, [updated]);
  // Living rows don't count, so 4,000 of them pass. Once they are removed a day ago, they exceed
  // 3,000 and block the pest, but not the other user. At an age of 31 days they no longer count.
  for (let time = 0; time < 4; time++) await add(pest);
  await remove('1 day');
  await expect(add(pest)).rejects.toThrow('removed lately');
  await add(other);
  await remove('31 days');
  await add(pest);
  await database.close();
});

test('a user has room for 200 MB of pictures', async () => {
  const { storage } = ben.client;
  // 5 << 20 is 5,242,880 bytes, so 40 pictures fill exactly 200 MiB and the next one is refused
  // until one is removed.
  const picture = new Uint8Array(5 << 20);
  picture.set(photo());
  const upload = (name: number) =>
    storage.from('list-images').upload(`${ben.id}/${name}.png`, picture, { contentType: 'image/png' });
  for (let name = 0; name < 40; name++) expect((await upload(name)).error).toBeNull();
  expect((await upload(40)).error).toMatchObject({ statusCode: '413' });
  await storage.from('list-images').remove([`${ben.id}/0.png`]);
  expect((await upload(40)).error).toBeNull();
});

test('a profile shows a photo of its own user', async () => {
  const show = async (image: string) =>
    (await ann.client.from('users').update({ image }).eq('id', ann.id)).error?.code;
  expect(await show(`avatars/${ann.id}/1.jpg`)).toBeUndefined();
  expect(await show('https://lh3.googleusercontent.com/a/photo=s96-c')).toBeUndefined();
  // Each is refused by a check constraint (23514). The second path starts with ann's own folder
  // but leads to ben's, so comparing the beginning of the path would not do.
  for (const image of [
    `avatars/${ben.id}/1.jpg`,
    `avatars/${ann.id}/../${ben.id}/1.jpg`,
    `https://lh3.googleusercontent.com/${'x'.repeat(1000)}`,
    'https://elsewhere.example/who-looks-at-ann.png',
  ]) {
    expect(await show(image)).toBe('23514');
  }
});

test('a sale names a list of its own user', async () => {
  const sell = async (collection_id: number | null) =>
    (
      await ann.client.from('collection_sales').insert({
        client_id: crypto.randomUUID(),
        collection_id,
        item_id: 1,
        quantity: 1,
        sold_price: 1,
        sold_price_currency: 'EUR',
        sold_date: '2026-12-24',
      })
    ).error?.code;
  // Doesn't filter by user: it relies on the client getting its own lists, which the first test
  // has left for both users.
  const listOf = async ({ client }: typeof ann) =>
    (await client.from('collections').select('id').limit(1).single()).data!.id;
  // The list exists, so a foreign key on its id alone would accept it. The refusal shows that the
  // owner must match too, while a sale without a list is fine.
  expect(await sell(await listOf(ben))).toBe('23503');
  expect(await sell(await listOf(ann))).toBeUndefined();
  expect(await sell(null)).toBeUndefined();
});
