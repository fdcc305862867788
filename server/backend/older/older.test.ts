/*
 * Runs the linking, import and sign-in of older accounts from end to end, through the backend
 * functions and the tables behind them. One backend serves nearly all the tests, so each of them
 * adds older accounts under names of its own; the test of earlier copies opens a database for
 * itself. The desk issues the identity tokens, and the backend gets the same desk as its services,
 * so that it accepts them. A refusal comes back from callFunction as an ordinary answer with an
 * `error`, and is compared like any other result.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { GOOGLE_WEB_CLIENT_ID, OLDER_GENERATION_ID } from '@formats/signInClients';
import { SignInDesk } from '../../desk/signIns.ts';
import { callFunction, openTestBackend, openTestDatabase, type TestBackend } from '../testing.ts';
import { OlderAccounts, type OlderContent } from './index.ts';

const desk = new SignInDesk();
let backend: TestBackend;
/** Cards without a plain printing, which the older generation assumed for every card. */
const placesOf = async (ids: readonly number[]) =>
  ids.map(() => ({ category: 3, set: 1, sealed: false, printings: ['h', 'rh'] }) as const);
// Vitest would take a function returned from beforeAll for a clean-up, so `void` makes the hook
// return nothing.
beforeAll(async () => void (backend = await openTestBackend({ services: desk, placesOf })));
afterAll(() => backend.close());

const PASSWORD = 'from long ago';
const NAMES = { wishlistName: 'Wishlist', untitledListName: 'Untitled' };
/**
 * Eight lists, so that one call can't import them all. The first has no name, and the first six
 * have one card each with a different case of printing: none, 'no', 'ho', 'rh', 'lost' and, past
 * the end of the array, none again. The card in "Fair" has no id, and "Empty" has no cards.
 */
const CONTENT: OlderContent = {
  lists: [
    ...Array.from({ length: 6 }, (_, index) => ({
      name: index ? `List ${index}` : '',
      cards: [
        { id: index + 1, name: 'Card', quantity: 2, printing: [undefined, 'no', 'ho', 'rh', 'lost'][index] },
      ],
    })),
    { name: 'Fair', cards: [{ name: 'Unknown', quantity: 3 }] },
    { name: 'Empty', cards: [] },
  ],
  wishlist: [{ id: 9, name: 'Wanted', quantity: 1 }],
};

/**
 * The name must be the one given to signedIn, since the two accounts are matched by address. A
 * name used twice would keep its first row: `add` then returns false, which no test looks at.
 */
const add = (name: string, isVerified = true) =>
  backend.service.olderAccounts.add(`${name}@cards.example`, PASSWORD, isVerified, CONTENT);

test('the older account of a proved address is found, and its lists come over once', async () => {
  await add('ann');
  const { client, id } = await backend.signedIn('ann');
  expect(await callFunction(client, 'migrate-legacy-data', NAMES)).toEqual({ status: 'not_linked' });
  expect(await callFunction(client, 'link-legacy', {})).toMatchObject({ status: 'linked' });
  expect(await callFunction(client, 'migrate-legacy-data', NAMES)).toEqual({
    ...{ status: 'partial', listsDone: 5, listsTotal: 8 },
  });
  // The second call takes the remaining three lists. Seven of the eight arrive, as "Empty" is
  // skipped; the six cards with an id, two of each, make 12 copies; the card without an id is
  // parked.
  const last = {
    status: 'migrated',
    summary: {
      ...{ lists: 7, listsSkippedEmpty: 1, copies: 12, wishlistEntries: 1, parked: 1 },
      ...{ parkedExcluded: 0, imagesSkipped: 0 },
    },
  };
  expect(await callFunction(client, 'migrate-legacy-data', NAMES)).toEqual(last);
  // Another call after the end gives the same summary and adds nothing, which the counts below
  // confirm.
  expect(await callFunction(client, 'migrate-legacy-data', NAMES)).toEqual(last);
  expect((await client.from('watchlist').select('item_id')).data).toEqual([{ item_id: 9 }]);
  const { data: lists } = await client.from('collections').select('name').order('id');
  expect(lists!.map(({ name }) => name).slice(0, 2)).toEqual(['Untitled', 'List 1']);
  expect(lists).toHaveLength(7);
  const { data: copies } = await client.from('collection_items').select('variant').order('id');
  // There is one row for each card, whatever its quantity. The cards only come as 'h' and 'rh', so
  // a missing code, 'no', 'ho' and 'lost' all end as 'h', while 'rh' already fits and stays.
  expect(copies!.map(({ variant }) => variant)).toEqual(['h', 'h', 'h', 'rh', 'h', 'h']);
  const { data: leftovers } = await client.rpc('my_v3_import_details');
  expect(leftovers).toMatchObject([{ display_name: 'Unknown', quantity: 3, target_name: 'Fair' }]);
  const { data: user } = await client.from('users').select('v3_legacy_summary').eq('id', id).single();
  expect(user!.v3_legacy_summary).toEqual({ hasLegacyData: true });
});

test('copies that came over before printings were translated get theirs at the next start', async () => {
  const { database } = await openTestDatabase();
  onTestFinished(() => database.close());
  // Only `add` and `translateEarlierCopies` are used here, and they need no more than these two
  // parts. Anything that takes sessions, limits or the clock would fail on this object.
  const older = new OlderAccounts({ database, placesOf } as never);
  await older.add('eva@cards.example', PASSWORD, true, CONTENT);
  const { rows } = await database.query<{ id: string }>(
    `insert into auth.users (email, created_at, updated_at) values ('eva@cards.example', now(), now()) returning id`,
  );
  // This works without a condition because the database holds a single older account; with a
  // second one, the subquery would return two rows and fail.
  await database.query('update public.users set firebase_uid = (select uid from private.older_accounts)');
  // Calling the SQL function directly leaves out the translation that importLists does afterwards.
  // So the account has lists done but isn't marked as translated, which is what
  // translateEarlierCopies looks for.
  await database.query(`select private.import_older_account($1, 'Wishlist', 'Untitled')`, [rows[0]!.id]);
  const printings = async () => {
    const { rows } = await database.query<{ variant: string | null }>(
      'select variant from public.collection_items order by id',
    );
    return rows.map(({ variant }) => variant);
  };
  // One call imports five lists, hence five rows with their older codes untouched. The null
  // matters: translateCopies has to match it with `is not distinct from`, as `=` would pass over
  // it.
  expect(await printings()).toEqual([null, 'no', 'ho', 'rh', 'lost']);
  await older.translateEarlierCopies();
  expect(await printings()).toEqual(['h', 'h', 'h', 'rh', 'h']);
});

test('one whose address nobody had proved takes its password, or the sign-in that a device still has', async () => {
  await Promise.all([add('ben', false), add('cid', false)]);
  const [ben, cid] = [await backend.signedIn('ben'), await backend.signedIn('cid')];
  // Ben's present address is confirmed, but the older account's never was, so ofUser finds the
  // account without counting it as proved. The answer then offers the two other proofs instead of
  // linking.
  expect(await callFunction(ben.client, 'link-legacy', {})).toEqual({
    ...{ status: 'no_legacy_account', canLinkWithFirebaseSession: true, canLinkWithPassword: true },
  });
  const link = (client: typeof ben.client, body: object) => callFunction(client, 'link-legacy', body);
  expect(await link(ben.client, { legacyPassword: 'a guess' })).toEqual({ error: 'invalid_credentials' });
  expect(await link(ben.client, { legacyPassword: PASSWORD })).toMatchObject({ status: 'linked' });
  // The token carries Cid's address, by which byToken finds the older account. It replaces the
  // password as proof.
  const { idToken } = desk.signIn('older', 'cid@cards.example', OLDER_GENERATION_ID, '');
  expect(await link(cid.client, { firebaseIdToken: 'made up' })).toEqual({ error: 'invalid_token' });
  expect(await link(cid.client, { firebaseIdToken: idToken })).toMatchObject({ status: 'linked' });
});

test('the older password signs in, and makes an account of this generation', async () => {
  await add('dot');
  const email = 'dot@cards.example';
  const client = backend.client();
  const login = (password: string) =>
    callFunction(client, 'legacy-password-login', { email, password, mode: 'login' });
  expect(await login('a guess')).toEqual({ error: 'invalid_credentials' });
  const { session, userId } = await login(PASSWORD);
  await client.auth.setSession(session);
  expect((await client.auth.getUser()).data.user).toMatchObject({ id: userId, email });
  // From now on the new account has a password of its own, and the older one stops working once its owner changes it.
  expect((await backend.client().auth.signInWithPassword({ email, password: PASSWORD })).error).toBeNull();
  await client.auth.updateUser({ password: 'known to nobody else' });
  // The older password still matches the older account's own hash, so this isn't
  // 'invalid_credentials'. The refusal comes from the account that is now linked to it, and
  // `methods` lists that account's identities.
  expect(await login(PASSWORD)).toEqual({ error: 'account_exists', methods: ['email'] });
});

test('whoever has forgotten the older password gets in by a mailed code, which also proves the address', async () => {
  await add('gus', false);
  const email = 'gus@cards.example';
  const anyone = backend.client();
  const reset = () => callFunction(anyone, 'legacy-password-reset', { email });
  // The password is right, but addUser won't confirm an address that the older generation never
  // confirmed.
  expect(
    await callFunction(anyone, 'legacy-password-login', { email, password: PASSWORD, mode: 'login' }),
  ).toEqual({ error: 'password_reset_required' });
  await reset();
  const client = backend.client();
  await client.auth.verifyOtp({ email, token: backend.codeFor(email), type: 'recovery' });
  await client.auth.updateUser({ password: 'not forgotten yet' });

  const other = backend.client();
  await other.auth.signInWithPassword({ email, password: 'not forgotten yet' });
  const claim = { recoveryClaim: true };
  // Both sessions send the same claim, but only the one opened with the mailed code is recorded as
  // a recovery; the claim by itself proves nothing. The password session must ask first, because
  // once the account is linked, ofUser counts any session of this user as proved.
  expect(await callFunction(other, 'link-legacy', claim)).toMatchObject({ status: 'no_legacy_account' });
  expect(await callFunction(client, 'link-legacy', claim)).toMatchObject({ status: 'linked' });
});

test('a code that nobody used keeps no owner of an older account from signing in', async () => {
  await add('hal');
  const email = 'hal@cards.example';
  const client = backend.client();
  await callFunction(client, 'legacy-password-reset', { email });
  // The reset has left an account with an unconfirmed address. addUser only gives way to confirmed
  // ones, so it deletes that account and creates another with the older password.
  const answer = await callFunction(client, 'legacy-password-login', { email, password: PASSWORD });
  expect(answer.session.user.email).toBe(email);
});

test('a first sign-in with Google leads to the account that the older one is linked to', async () => {
  await add('eve');
  const { client, id } = await backend.signedIn('fay');
  const device = desk.signIn('older', 'eve@cards.example', OLDER_GENERATION_ID, '');
  // Fay links an older account with a different address: the device's token proves Eve's address,
  // and it needn't equal Fay's.
  expect(await callFunction(client, 'link-legacy', { firebaseIdToken: device.idToken })).toMatchObject({
    status: 'linked',
  });

  const other = backend.client();
  const { idToken: token } = desk.signIn('google', 'eve@cards.example', GOOGLE_WEB_CLIENT_ID, '');
  await other.auth.signInWithIdToken({ provider: 'google', token });
  // The Google sign-in has just created an account with Eve's address. It has no username, no
  // lists and no earlier check, so signInToOwner deletes it and answers with a session of Fay's
  // account.
  const { status, session } = await callFunction(other, 'link-legacy', {});
  expect(status).toBe('switch');
  await other.auth.setSession(session);
  // The Google identity belonged to the deleted account. Adding it to Fay's makes the next Google
  // sign-in lead there directly, as the lines below show.
  expect((await other.auth.linkIdentity({ provider: 'google', token })).error).toBeNull();
  expect((await other.auth.getUser()).data.user!.id).toBe(id);
  const again = backend.client();
  const { data } = await again.auth.signInWithIdToken({ provider: 'google', token });
  expect(data.user!.id).toBe(id);

  // An ordinary account by e-mail must not be told that it belongs to somebody else, or the app would sign its user
  // out.
  const eve = await backend.signedIn('eve');
  expect(await callFunction(eve.client, 'link-legacy', {})).toEqual({
    ...{ status: 'no_legacy_account', canLinkWithFirebaseSession: false, canLinkWithPassword: false },
  });
});
