/*
 * Drives the handler of answerTables with the real Supabase client against a test database, so
 * requests, statements, grants and policies are checked together. The clients pass their requests
 * to `handle` in this process, which strips the address down to the path that the handler expects.
 * The database is set up once and its rows stay from test to test. What keeps the tests apart is
 * that each one gets an owner and a stranger with new ids, and that the policy on the cards shows
 * users only their own.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { senderAt } from '../../http/sender.ts';
import { AccessTokens } from '../caller.ts';
import type { Database } from '../database.ts';
import { openSecrets } from '../secrets.ts';
import { KEY, clientOf, openTestDatabase } from '../testing.ts';
import { answerTables } from './requests.ts';
import { readSchema } from './schema.ts';

/**
 * The grants leave out id, user_id and both times, so clients can read these columns but not write
 * them. The notes have neither a key nor a policy, and their only column has a default, for
 * inserts without values. The functions cover the kinds of answers: rows of a table, one row, a
 * value, declared columns and nothing. names() has a single column on purpose, because Postgres
 * would rename that one.
 */
const MIGRATION = `
  create table public.cards (
    id bigint generated always as identity primary key,
    user_id uuid not null default auth.uid(),
    client_id uuid not null unique default gen_random_uuid(),
    name text not null,
    price numeric(10, 2),
    tags text[] not null default '{}',
    foil boolean,
    created_at timestamptz not null default clock_timestamp(),
    updated_at timestamptz not null default clock_timestamp()
  );
  alter table public.cards enable row level security;
  create policy own on public.cards to authenticated
    using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));
  grant select, insert (client_id, name, price, tags, foil), update (client_id, name, price, tags, foil)
    on public.cards to authenticated;
  create trigger raise_updated_at before update on public.cards
    for each row execute function private.raise_updated_at();

  create table public.notes (text text default 'new');
  grant select, insert on public.notes to authenticated;

  create function public.rename_cards(p_ids bigint[], p_name text, p_suffix text default '!')
    returns setof public.cards language sql as
    $$ update public.cards set name = p_name || p_suffix where id = any(p_ids) returning * $$;
  create function public.newest_card() returns public.cards language sql as
    $$ select * from public.cards order by id desc limit 1 $$;
  create function public.count_cards() returns int language sql as $$ select count(*) from public.cards $$;
  create function public.names() returns table (label text) language sql as $$ select name from public.cards $$;
  create function public.summary() returns table (label text, price numeric) language sql as
    $$ select name, price from public.cards $$;
  create function public.refuse(p_code text) returns void language plpgsql as
    $$ begin raise exception 'no' using errcode = p_code; end $$;
  create function public.do_nothing() returns void language sql as $$ $$;
  grant execute on all functions in schema public to authenticated;
`;

let folder: string;
let database: Database;
let handle: (request: Request) => Promise<Response>;
/**
 * The body as it was sent. The client parses it, and parsing would hide a column that is there
 * twice.
 */
let lastAnswer: string;
let clientFor: (id?: string) => SupabaseClient;
let owner: SupabaseClient;
let stranger: SupabaseClient;
let anyone: SupabaseClient;

beforeAll(async () => {
  ({ folder, database } = await openTestDatabase());
  // Has to run before readSchema below. The schema is read once, and tables made later would be
  // unknown to the handler.
  await database.transaction((transaction) => transaction.exec(MIGRATION));
  const tokens = new AccessTokens(await openSecrets(folder), Date.now);
  // Grants everything: the handler only asks whether the result is truthy, and a function is.
  const limits = { takeFrom: async () => async () => {} };
  const answer = answerTables({ database, schema: await readSchema(database), limits, tokens, key: KEY });
  handle = async (request) => {
    const { pathname, searchParams } = new URL(request.url);
    const path = decodeURIComponent(pathname).slice('/rest/v1/'.length);
    const response = await answer(request, path, searchParams, senderAt(''));
    // Reads a copy, since a body can be read only once and the client still needs it.
    lastAnswer = await response.clone().text();
    return response;
  };
  // Without an id there is no token, and the client is signed out. With one, the id becomes `sub`,
  // which auth.uid() returns to the policy and to the default of user_id.
  clientFor = (id) => {
    // Tokens count in seconds, Date.now() in milliseconds. Rounding up gives the token at least a
    // full minute.
    const exp = Math.ceil(Date.now() / 1000) + 60;
    const user = {
      aud: 'authenticated',
      role: 'authenticated',
      email: '',
      session_id: '',
      iat: 0,
      exp,
    } as const;
    return clientOf(handle, id && tokens.write({ ...user, sub: id }));
  };
  anyone = clientFor();
});
afterAll(() => database.close());
beforeEach(() => {
  owner = clientFor(crypto.randomUUID());
  stranger = clientFor(crypto.randomUUID());
});

/**
 * Adds cards as the current owner and returns them as stored, with the ids and times that Postgres
 * has set.
 */
const add = async (...rows: object[]) => (await owner.from('cards').insert(rows).select()).data!;

test('users neither see nor change what belongs to others, and signed out there is nothing to see', async () => {
  const [card] = await add({ name: 'Mine' });
  expect((await stranger.from('cards').select()).data).toEqual([]);
  // The policy hides the card from the update, so this is no error but a change of no rows.
  expect((await stranger.from('cards').update({ name: 'Stolen' }).eq('id', card.id).select()).data).toEqual(
    [],
  );
  // Here the card does get in the way, because client_id is unique across all users. Postgres
  // refuses to update a row that the policy hides, and the code 42501 becomes 403 for somebody
  // signed in.
  expect(
    (await stranger.from('cards').upsert({ ...pick(card), name: 'Stolen' }, { onConflict: 'client_id' }))
      .status,
  ).toBe(403);
  expect((await owner.from('cards').select('name')).data).toEqual([{ name: 'Mine' }]);
  // Signed out, the same code 42501 becomes 401.
  for (const request of [
    anyone.from('cards').select(),
    anyone.from('users').select(),
    anyone.from('cards').insert({ name: 'Nobody’s' }),
    anyone.from('cards').update({ name: 'Nobody’s' }).eq('id', card.id),
    anyone.rpc('count_cards'),
  ]) {
    expect(await request).toMatchObject({ status: 401, data: null, error: { code: '42501' } });
  }
});

/**
 * Leaves only columns that may be written. With the others, the 403 above would come from a
 * missing grant and say nothing about the policy.
 */
const pick = ({ client_id, name }: { client_id: string; name: string }) => ({ client_id, name });

test('a column that was not granted cannot be written', async () => {
  const [card] = await add({ name: 'Mine' });
  // The grant is missing for the column as such, so the value doesn't matter.
  const change = { user_id: crypto.randomUUID() };
  expect(await owner.from('cards').update(change).eq('id', card.id)).toMatchObject({ status: 403 });
  expect(await owner.from('cards').insert({ name: 'Given', ...change })).toMatchObject({ status: 403 });
});

test('filters', async () => {
  // The names contain what has a meaning in a filter or an address: comma, quotes, brackets,
  // backslash, ampersand, equals sign, the word null and no text at all.
  const [a, b, c, d] = await add(
    { name: 'a,"b" (c)\\', price: 1.5, foil: true },
    { name: 'null', price: 10 },
    { name: 'x&y=é', price: 10, foil: false },
    { name: '', price: null },
  );
  // A new query for each case, since filters add up on a query. The order by id is the order in
  // which the cards were added.
  const cards = () => owner.from('cards').select('name').order('id');
  // Each case has a request and the cards it should find. A comparison with null is never true, so
  // neq 10 finds only a, and not d, which has no price. The negated `and` drops a and c, which
  // have a price above 1 and a value for foil. It keeps b, whose foil is null, and also d: null
  // and false is false, and its negation true.
  const cases: [ReturnType<typeof cards>, ...{ name: string }[]][] = [
    [cards().eq('name', a.name), a],
    [cards().eq('name', c.name), c],
    [cards().eq('name', ''), d],
    [cards().neq('price', 10), a],
    [cards().gt('price', 1.499).lt('price', 2), a],
    [cards().gte('price', 10).lte('price', '10.00'), b, c],
    [cards().in('name', ['null', 'x&y=é', 'none']), b, c],
    [cards().in('id', [])],
    [cards().is('price', null), d],
    [cards().not('price', 'is', null), a, b, c],
    [cards().is('foil', false), c],
    [cards().not('id', 'in', `(${a.id},${b.id})`), c, d],
    [cards().or(`price.lt.2,and(price.eq.10,id.gt.${b.id})`), a, c],
    [cards().or('name.eq."a,\\"b\\" (c)\\\\",price.is.null'), a, d],
    [cards().or(`not.and(price.gt.1,foil.is.not_null)`), b, d],
    // Devices fetch changes page by page like this: after the last row's time, and after its id for rows of the same
    // time.
    [cards().or(`updated_at.gt."${c.updated_at}",and(updated_at.eq."${c.updated_at}",id.gt.${c.id})`), d],
  ];
  for (const [request, ...expected] of cases) {
    expect((await request).data).toEqual(expected.map(({ name }) => ({ name })));
  }
});

test('text from outside never becomes part of a statement', async () => {
  await add({ name: 'Kept' });
  // Would close a quoted name and go on with statements of its own.
  const evil = `id") from cards; drop table cards; --`;
  const answers = await Promise.all([
    owner.from('cards').select(evil),
    owner.from('cards').select().eq(evil, 1),
    owner.from('cards').select().order(evil),
    owner.from('cards').select().or(`id.eq.1) or (true`),
    owner.from('cards').select().eq('id', '1 or true'),
    owner.from('cards').insert({ [evil]: 1 }),
    owner.from('cards').upsert({ name: 'x' }, { onConflict: evil }),
    owner.from(evil).select(),
    owner.rpc(evil),
    owner.rpc('count_cards', { [evil]: 1 }),
    owner.from('cards').select().filter('id', 'eq.1 or true', ''),
  ]);
  // Unknown tables and procedures are 404, everything else is 400. A 500 would mean that such a
  // text counts as a fault of the server.
  for (const { status } of answers) expect([400, 404]).toContain(status);
  // A status doesn't prove that nothing has run, so the table and its row must still be there.
  expect((await owner.from('cards').select('name').eq('name', `Kept`)).data).toHaveLength(1);
});

test('order, pages, counts and single rows', async () => {
  // Written directly, as clients may not set user_id. Prices go from 1 to 6 over and over, and
  // every seventh card has none.
  await database.transaction((transaction) =>
    transaction.exec(`
      insert into public.cards (user_id, name, price)
      select '11111111-1111-4111-8111-111111111111', 'Card ' || n, nullif(n % 7, 0) from generate_series(1, 1100) as n
    `),
  );
  const cards = clientFor('11111111-1111-4111-8111-111111111111').from('cards');
  // All 1,100 cards belong to this user, but one answer brings 1,000 at most.
  expect((await cards.select()).data).toHaveLength(1000);
  // The highest price is 6, which cards 6, 13, 20 and so on have. The range counts from 0 and
  // includes both ends, so 1 to 2 skips card 6.
  const page = await cards
    .select('name', { count: 'exact' })
    .order('price', { ascending: false, nullsFirst: false })
    .order('id')
    .range(1, 2);
  expect(page).toMatchObject({ count: 1100, data: [{ name: 'Card 13' }, { name: 'Card 20' }] });
  // Only cards 1, 8, 15 and so on up to 1100 have the price 1, which makes 158. Cards without a
  // price don't count.
  expect(await cards.select('*', { count: 'exact', head: true }).lte('price', 1)).toMatchObject({
    count: 158,
  });
  expect((await cards.select('price').eq('name', 'Card 8').single()).data).toEqual({ price: 1 });
  expect(await cards.select().eq('name', 'None').single()).toMatchObject({
    error: { code: 'PGRST116' },
    status: 406,
  });
  // Unlike single(), this takes a missing row for an answer and not for an error.
  expect(await cards.select().eq('name', 'None').maybeSingle()).toMatchObject({ error: null, data: null });
});

test('an answer has each column once, and a request few conditions but long lists of values', async () => {
  const [card] = await add({ name: 'Wide' });
  await owner.from('cards').select('name, id, name, name');
  // Columns come in the order in which they are first named.
  expect(lastAnswer).toBe(`[{"name":"Wide","id":${card.id}}]`);
  const ids = (count: number) => Array.from({ length: count }, (_, index) => card.id + index);
  expect((await owner.from('cards').select('id').in('id', ids(500))).data).toEqual([{ id: card.id }]);
  // The 500 ids above were one condition with a long list; these are 500 conditions. Had Postgres
  // itself reported 54000, statusOf would have made it a 500, so the 400 shows that the request is
  // refused before.
  const conditions = ids(500).map((id) => `id.neq.${id + 1}`);
  expect(await owner.from('cards').select('id').or(conditions.join())).toMatchObject({
    status: 400,
    error: { code: '54000' },
  });
});

test('an upsert can be repeated, and every change raises the time of the row', async () => {
  // The tags contain quotes and a comma, which also separate and enclose the items of an array in
  // Postgres.
  const row = { client_id: crypto.randomUUID(), name: 'Once', price: 2.25, tags: ['a "b"', 'c,d'] };
  const upsert = async () =>
    (await owner.from('cards').upsert(row, { onConflict: 'client_id' }).select().single()).data;
  const first = await upsert();
  expect(first).toMatchObject(row);
  // Devices compare times as texts, so the form with microseconds and time zone must never change.
  expect(first.updated_at).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d{1,6})?\+00:00$/);
  const times = [first.updated_at];
  // Repeats quickly, so that times which are too coarse would show up as equal. Apart from the
  // time, the row must stay the same, including its id and created_at.
  for (let count = 0; count < 20; count++) {
    const again = await upsert();
    expect(again).toEqual({ ...first, updated_at: again.updated_at });
    times.push(again.updated_at);
  }
  // A device that has seen the state before the last one must still be told of the last.
  const { data } = await owner.from('cards').select('id').gt('updated_at', times.at(-2));
  expect(data).toEqual([{ id: first.id }]);
  expect(new Set(times).size).toBe(times.length);

  // Without a way to resolve duplicates, the unique client_id makes a repeated insert fail.
  expect(await owner.from('cards').insert(row)).toMatchObject({ status: 409, error: { code: '23505' } });
  const ignored = owner
    .from('cards')
    .upsert({ ...row, name: 'Twice' }, { onConflict: 'client_id', ignoreDuplicates: true });
  // Nothing was inserted, so nothing is returned, not even the row that was already there.
  expect((await ignored.select()).data).toEqual([]);
});

test('inserts as many rows as it is given, also without any values', async () => {
  const notes = owner.from('notes');
  expect((await notes.insert([]).select()).data).toEqual([]);
  // No column is named, so the default applies. In the list below the second row names "text",
  // which makes it a column for both rows, and the first one gets null instead of the default.
  expect((await notes.insert({}).select()).data).toEqual([{ text: 'new' }]);
  expect((await notes.insert([{}, { text: 'own' }]).select()).data).toEqual([
    { text: null },
    { text: 'own' },
  ]);
});

test('a change that should hit one row leaves everything as it was when it hits more', async () => {
  await add({ name: 'One' }, { name: 'Two' });
  const change = owner.from('cards').update({ name: 'Three' });
  // The update hits two cards, and only then does bodyOf find that it isn't one. It throws within
  // the transaction, which takes the update back.
  expect(await change.neq('name', 'Four').select().single()).toMatchObject({ error: { code: 'PGRST116' } });
  expect((await owner.from('cards').select('name').order('id')).data).toEqual([
    { name: 'One' },
    { name: 'Two' },
  ]);
  // This user has no cards at all, so it is the missing filter that is refused, not the number of
  // rows.
  const withoutFilter = clientFor(crypto.randomUUID()).from('cards').update({ name: 'All' });
  expect(await withoutFilter).toMatchObject({ status: 400, error: { code: '21000' } });
});

test('procedures take named arguments and answer rows, a row, a value or nothing', async () => {
  const [one, two] = await add({ name: 'One' }, { name: 'Two' });
  // Leaves out p_suffix, so its default adds the "!".
  const renamed = await owner.rpc('rename_cards', { p_ids: [one.id, two.id], p_name: 'New' });
  expect(renamed.data).toMatchObject([{ id: one.id, name: 'New!' }, { id: two.id }]);
  expect((await owner.rpc('newest_card')).data).toMatchObject({ id: two.id });
  expect((await owner.rpc('names').limit(1)).data).toEqual([{ label: 'New!' }]);
  expect((await owner.rpc('summary').limit(1)).data).toEqual([{ label: 'New!', price: null }]);
  expect((await owner.rpc('count_cards')).data).toBe(2);
  // The function runs with the rights of its caller, so the policy applies inside it too.
  expect((await stranger.rpc('count_cards')).data).toBe(0);
  expect(await owner.rpc('do_nothing')).toMatchObject({ error: null, data: null });
  // Of three arguments the last has a default, so p_ids and p_name are required. Without p_name no
  // procedure fits.
  expect(await owner.rpc('rename_cards', { p_ids: [] })).toMatchObject({
    status: 404,
    error: { code: 'PGRST202' },
  });
  // P0002 falls under the class P0 and becomes 500, as only P0001 is exempt. QZ001 matches no rule
  // and becomes 400. PT409 brings its own status.
  for (const [code, status] of [
    ['P0002', 500],
    ['QZ001', 400],
    ['PT409', 409],
  ]) {
    expect(await owner.rpc('refuse', { p_code: code })).toMatchObject({
      status,
      error: { code, message: 'no' },
    });
  }
});

/**
 * Encodes a part of a token the way the header and the claims are.
 */
const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

// Each case replaces or removes one of the three parts between the dots and keeps the others.
test.each([
  [
    'claims of its own',
    (token: string) => token.replace(/(?<=\.).+(?=\.)/, encode({ exp: Date.now(), sub: 'me' })),
  ],
  ['no signature', (token: string) => token.replace(/[^.]+$/, '')],
  ['another algorithm', (token: string) => token.replace(/^[^.]+/, encode({ alg: 'none', typ: 'JWT' }))],
])('refuses a token with %s', async (_, spoil) => {
  // Milliseconds taken as seconds are far in the future, so the token can't be refused as expired.
  // It first has to work as it is, or the refusal below would prove nothing about the spoiled
  // part.
  const token = new AccessTokens(await openSecrets(folder), Date.now).write({ exp: Date.now() } as never);
  expect((await clientOf(handle, token).from('cards').select()).status).toBe(200);
  expect(await clientOf(handle, spoil(token)).from('cards').select()).toMatchObject({
    status: 401,
    error: { code: 'PGRST301' },
  });
});
