// Tests how one collector's shown copies are matched with another's wishes.
import { afterAll, beforeAll, expect, test } from 'vitest';
import { addList, openTestBackend, type TestBackend } from '../testing.ts';

/**
 * Both tests share this backend, so they sign in different people and use different card ids.
 */
let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

/**
 * Makes a new default watchlist and adds the wishes to it. A field that a wish doesn't mention is
 * left out of its row, which leaves that property open.
 */
async function wish(client: Awaited<ReturnType<TestBackend['signedIn']>>['client'], wishes: object[]) {
  const { data } = await client.rpc('create_watchlist', { p_name: 'Wanted', p_make_default: true });
  const rows = wishes.map((row) => ({ client_id: crypto.randomUUID(), watchlist_id: data.id, ...row }));
  // Inserted in parts, since the client library is very slow with long lists.
  for (let first = 0; first < rows.length; first += 500) {
    const { error } = await client.from('watchlist').insert(rows.slice(first, first + 500));
    expect(error).toBeNull();
  }
}

test('a wish fits any printing and grade that it leaves open, and each version is told once', async () => {
  const [ann, ben] = [await backend.signedIn('ann'), await backend.signedIn('ben')];
  const graded = (company: string, number: number | null) => ({
    grade: { company, name: 'Mint', number, cert: null },
  });
  await addList(ben.client, { name: 'Binder' }, [
    { item_id: 1, variant: 'n' },
    { item_id: 1, variant: 'n' },
    { item_id: 1, variant: null },
    { item_id: 2, variant: 'n' },
    { item_id: 2, variant: 'r' },
    { item_id: 3, variant: 'n', ...graded('psa', 9) },
    { item_id: 3, variant: 'r', ...graded('psa', 10) },
    { item_id: 3, variant: 'h', ...graded('bgs', 10) },
    { item_id: 4, variant: 'n', ...graded('psa', null) },
    { item_id: 4, variant: 'r', ...graded('psa', 9) },
    { item_id: 5, variant: 'n' },
  ]);
  // Card 6 is wished for below, but its only copy is in a private list, so it must be missing from
  // the answer.
  await addList(ben.client, { name: 'Secret', is_public: false }, [{ item_id: 6, variant: 'n' }]);
  const psa = (grade_number: number | null) => ({ grading_company: 'psa', grade_name: 'Mint', grade_number });
  // Card 3 is wanted as PSA 10, which rules out the PSA 9 and the BGS 10. The grade without a
  // number on card 4 fits a copy that has none either, while its other wish asks for a 10 where
  // there is a 9. Card 5 is wanted graded, but the copy isn't.
  await wish(ann.client, [
    { item_id: 1 },
    { item_id: 1, variant: 'n' },
    { item_id: 2, variant: 'r' },
    { item_id: 3, ...psa(10) },
    { item_id: 4, variant: 'n', ...psa(null) },
    { item_id: 4, variant: 'r', ...psa(10) },
    { item_id: 5, variant: 'n', ...psa(10) },
    { item_id: 6 },
  ]);
  const { data } = await ann.client.rpc('get_watchlist_overlap', { p_user_id: ben.id });
  // Two copies of card 1 in printing "n" meet two wishes that fit, yet make one entry. The copy
  // without a printing fits the open wish alone.
  expect(data.items).toEqual([
    { itemId: 1, variant: 'n' },
    { itemId: 1, variant: null },
    { itemId: 2, variant: 'r' },
    { itemId: 3, variant: 'r' },
    { itemId: 4, variant: 'n' },
  ]);
});

test('thousands of copies and wishes of one card are compared at once, by several questions', async () => {
  const { client, id } = await backend.signedIn('cat');
  // The same versions serve as copies and as wishes, and the collector asks about their own id, so
  // each wish has one copy that fits.
  const versions = Array.from({ length: 10_000 }, (_, number) => ({
    item_id: 7,
    variant: `printing ${number}`,
  }));
  await addList(client, { name: 'Binder' }, versions);
  await wish(client, versions);
  const answers = await Promise.all(
    Array.from({ length: 10 }, () => client.rpc('get_watchlist_overlap', { p_user_id: id })),
  );
  expect(answers.map(({ error }) => error)).toEqual(answers.map(() => null));
  // All 10,000 versions match, but the answer ends at 501.
  expect(answers[0]!.data.items).toHaveLength(501);
});
