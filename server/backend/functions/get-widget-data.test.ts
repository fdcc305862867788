/*
 * Asks for widget data the way a widget does, without a session and with a token in the body.
 * Quotes, movers and worths come from small functions given to the backend, so each expected text
 * can be worked out from the numbers here. Tokens, lists and watchlists are real rows, written
 * through signed-in clients. The users ann and ben are shared by the tests, and a renewed token
 * stays renewed, so each test fetches the current one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Quote } from '../../catalog/quotes.ts';
import { addList, callFunction, openTestBackend, type TestBackend } from '../testing.ts';

const OTTER = { itemId: 7, price: 12.5, change: 25 };
const HERON = { itemId: 8, price: 1250, change: -4 };
/**
 * A rate of 2 shows whether an amount was converted, and the German locale whether it was written
 * for the reader: 1250 becomes €2.500.
 */
const DISPLAY = { symbol: '€', rate: 2, code: 'EUR', numberLocale: 'de-DE', preferLocalNames: true };

let backend: TestBackend;
let ann: Awaited<ReturnType<TestBackend['signedIn']>>;
let ben: typeof ann;

beforeAll(async () => {
  backend = await openTestBackend({
    // Answers in the order of the versions asked for, with null for any item but the two known
    // ones.
    quotes: async (versions) =>
      versions.map(({ itemId }): Quote | null => {
        const card = [OTTER, HERON].find((known) => known.itemId === itemId);
        const { price = 0, change = 0 } = card ?? {};
        const facts = { name: `Card ${itemId}`, localName: itemId === 7 ? 'カワウソ' : null, set: 'Rivers' };
        const rest = { printing: 'Normal', picture: `cards/${itemId}.webp`, week: [price / 2, price] };
        return card ? { ...facts, ...rest, price, change } : null;
      }),
    movers: async (_, among) =>
      [OTTER, HERON]
        .filter(({ itemId }) => !among || among.includes(itemId))
        .map(({ itemId, price, change }) => ({
          itemId,
          price,
          changePct: change,
          prevPrice: 0,
          absChange: 0,
        })),
    // A copy without its own value counts as 1. The day before is worth half, so the change is
    // always +100%.
    worthByDay: async (holdings) => {
      const worth = holdings.reduce(
        (sum, { quantity, customValue }) => sum + quantity * (customValue ?? 1),
        0,
      );
      const day = (day: string, cardsUsd: number) => ({
        ...{ day, cardsUsd, categoryId: 3, sealedUsd: 0, cards: 1, sealed: 0, unpriced: 0 },
      });
      return { points: [day('2026-12-24', worth / 2), day('2026-12-25', worth)], truncated: false };
    },
  });
  [ann, ben] = [await backend.signedIn('ann'), await backend.signedIn('ben')];
});
afterAll(() => backend.close());

const tokenOf = async ({ client }: typeof ann): Promise<string> =>
  (await client.rpc('get_or_create_widget_token')).data;
/**
 * The question is spread last, so it can bring a `display` of its own. The sender decides whose
 * wrong guesses are counted together.
 */
const ask = (widgetToken: unknown, question: object, sender?: string) =>
  callFunction(backend.client(sender), 'get-widget-data', { widgetToken, display: DISPLAY, ...question });

test('a user has one token until they get a new one, and nobody else has it', async () => {
  // Both calls run at once, and neither may replace the token that the other has just made.
  const [first, second] = await Promise.all([tokenOf(ann), tokenOf(ann)]);
  expect(first).toMatch(/^[0-9a-f]{64}$/);
  expect(second).toBe(first);
  expect(await tokenOf(ben)).not.toBe(first);
  expect((await backend.client().rpc('get_or_create_widget_token')).error).toBeTruthy();

  const card = { type: 'card', itemId: 7 };
  expect(await ask(first, card)).toMatchObject({ success: true });
  const { data: renewed } = await ann.client.rpc('rotate_widget_token');
  expect(await tokenOf(ann)).toBe(renewed);
  // Renewing ends the old token at once. The widget then hears of a state that it can show, not of
  // an error.
  expect(await ask(first, card)).toMatchObject({ state: 'signed_out' });
  expect(await ask(renewed, card)).toMatchObject({ success: true });
});

test('lists and watchlists are told to their owner alone, as long as they are there', async () => {
  const copy = { item_id: 7, quantity: 3, custom_value: 100, custom_value_currency: 'USD' };
  // The list is public, and still another user's token doesn't open it below.
  const listId = await addList(ann.client, { name: 'Binder', is_public: true }, [copy]);
  const { data: watchlist } = await ann.client.rpc('create_watchlist', {
    p_name: 'Wanted',
    p_make_default: true,
  });
  const [token, other] = [await tokenOf(ann), await tokenOf(ben)];

  // Three copies at 100 dollars are 300, or €600 at the rate of 2. The day before had half of
  // that, hence €300 and 100.0%. The chart is scaled to run from 0 to 1 both ways.
  expect(await ask(token, { type: 'portfolio', listId })).toEqual({
    success: true,
    type: 'portfolio',
    asOf: expect.any(String),
    valueText: '€600',
    listName: 'Binder',
    change: { direction: 'up', absText: '€300', pctText: '100.0%' },
    chart: { x: [0, 1], y: [0, 1] },
  });
  expect(await ask(token, { type: 'portfolio', listId: null })).toMatchObject({ listName: null });
  expect(await ask(token, { type: 'watchlist', watchlistId: watchlist.id })).toMatchObject({
    watchlistName: 'Wanted',
  });

  const questions = [
    [{ type: 'portfolio', listId }, 'list_missing'],
    [{ type: 'watchlist', watchlistId: watchlist.id }, 'watchlist_missing'],
  ] as const;
  // Ben gets the same answer as for something that doesn't exist, so it doesn't tell him that it
  // does.
  for (const [question, state] of questions) expect(await ask(other, question)).toMatchObject({ state });
  // The row stays and is only marked as deleted, which has to count as missing.
  await ann.client.from('collections').update({ deleted_at: new Date().toISOString() }).eq('id', listId);
  expect(await ask(token, questions[0][0])).toMatchObject({ state: 'list_missing' });
});

test('watched versions and movers are written as the user reads them, the largest change first', async () => {
  const { client, id: user_id } = await backend.signedIn('cleo');
  const token: string = (await client.rpc('get_or_create_widget_token')).data;
  const lists = await Promise.all(
    ['One', 'Two'].map((p_name) => client.rpc('create_watchlist', { p_name, p_make_default: false })),
  );
  const [one, two] = lists.map(({ data }) => data.id);
  const entry = (watchlist_id: number, item_id: number, version = {}) => ({
    ...{ user_id, watchlist_id, item_id, client_id: crypto.randomUUID(), ...version },
  });
  const psa10 = { variant: 'rh', grading_company: 'psa', grade_name: 'GEM-MT', grade_number: 10 };
  // Item 7 is in both lists, item 8 once plain and once graded, and item 9 has no quote.
  for (const row of [entry(one, 8), entry(one, 7), entry(two, 7), entry(two, 8, psa10), entry(two, 9)])
    expect((await client.from('watchlist').insert(row)).error).toBeNull();

  const all = await ask(token, { type: 'watchlist', watchlistId: null, limit: 10 });
  // Without a list all of them are joined. The two entries for item 7 become one row, the two
  // versions of item 8 stay apart, and item 9 drops out. That leaves one row going up and two
  // going down.
  expect(all).toMatchObject({ watchlistId: null, watchlistName: null, upCount: 1, downCount: 2 });
  expect(all.rows).toHaveLength(3);
  // Two rows share item 8, so the item's number alone wouldn't tell them apart.
  expect(new Set(all.rows.map(({ rowKey }: { rowKey: string }) => rowKey)).size).toBe(3);
  // A change of 25 comes before one of -4. The price is 12.5 × 2, and the week from 6.25 to 12.5
  // becomes a line from 0 to 1.
  expect(all.rows[0]).toMatchObject({
    ...{
      itemId: 7,
      name: 'カワウソ',
      setName: 'Rivers',
      priceText: '€25',
      pctText: '+25.0%',
      direction: 'up',
    },
    ...{ spark: { x: [0, 1], y: [0, 1] }, imageUrl: 'cards/7.webp' },
  });
  // A plain version carries no label. A graded one names its printing, grader and number, but not
  // the name of the grade.
  expect(all.rows[0].versionLabel).toBeUndefined();
  const labels = all.rows.map(({ versionLabel }: { versionLabel?: string }) => versionLabel);
  expect(labels).toContain('Reverse · PSA 10');

  const my = { type: 'movers', source: 'my', region: null, limit: 10 };
  // Watching a card isn't owning it, so there are no movers of one's own until a list holds a
  // card.
  expect(await ask(token, my)).toMatchObject({ source: 'my', region: null, rows: [] });
  await addList(client, { name: 'Binder' }, [{ item_id: 8 }]);
  expect((await ask(token, my)).rows).toMatchObject([{ itemId: 8, priceText: '€2.500', pctText: '-4.0%' }]);
  expect((await ask(token, { ...my, source: 'market', limit: 1 })).rows).toHaveLength(1);
});

test('what asks wrongly is refused, and whoever guesses tokens soon gets no answer', async () => {
  const token = await tokenOf(ann);
  // 'toString' would be found by a careless lookup among the known types. A list's number given as
  // text is refused here, and so is a locale that can't be used to write numbers.
  const wrong = [
    { type: 'clock' },
    { type: 'toString' },
    { type: 'card', itemId: null },
    { type: 'card', itemId: { toString: 1 } },
    { type: 'portfolio', listId: '5' },
    { type: 'movers', source: 'market', region: 'all' },
    { type: 'card', itemId: 7, display: { ...DISPLAY, numberLocale: 'no locale' } },
  ];
  for (const question of wrong) expect(await ask(token, question)).toEqual({ error: 'bad_request' });
  // A token that isn't even text is a malformed question, unlike a wrong token, which means signed
  // out.
  expect(await ask({ toString: 1 }, { type: 'card', itemId: 7 })).toEqual({ error: 'bad_request' });
  expect(await ask(token, { type: 'card', itemId: 9 })).toMatchObject({ state: 'card_missing' });
  const withoutRate = { type: 'card', itemId: 7, display: { ...DISPLAY, rate: null } };
  // Without a rate the amount stays in dollars, but is still written with the reader's decimal
  // comma.
  expect(await ask(token, withoutRate)).toMatchObject({ priceText: '$12,5' });

  // A hundred wrong tokens from one sender are answered, and the one beyond that is refused, even
  // when all arrive together.
  const guesses = Array.from({ length: 101 }, () => ask('guess', { type: 'card', itemId: 7 }, 'stranger'));
  expect((await Promise.all(guesses)).filter(({ error }) => error === 'rate_limited')).toHaveLength(1);
  // The same sender still gets an answer with a token that holds, so widgets behind a shared
  // address don't suffer from someone else's guesses.
  expect(await ask(token, { type: 'card', itemId: 7 }, 'stranger')).toMatchObject({ success: true });
});
