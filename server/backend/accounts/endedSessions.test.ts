// An access token is good for an hour, and may be in other hands. Once its session has ended, it opens nothing.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { GOOGLE_WEB_CLIENT_ID } from '@formats/signInClients';
import { SignInDesk } from '../../desk/signIns.ts';
import { senderAt } from '../../http/sender.ts';
import {
  callFunction,
  clientOf,
  KEY,
  openTestBackend,
  photo,
  PASSWORD,
  type TestBackend,
} from '../testing.ts';

/**
 * Shared by the backend, as its identity services, and by takeOver, which gets its ID token here.
 */
const desk = new SignInDesk();
let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend({ services: desk })));
afterAll(() => backend.close());

const tokenOf = async (client: SupabaseClient) => (await client.auth.getSession()).data.session!.access_token;

const THIEF = senderAt('192.0.2.66');

/** A client that has nothing but a stolen access token. */
const thiefWith = (token: string) => clientOf((request) => backend.service.handle(request, THIEF), token);

/**
 * The path starts with the account's id, and the random name keeps parallel uploads from
 * colliding.
 */
const picture = (client: SupabaseClient, id: string) =>
  client.storage
    .from('avatars')
    .upload(`${id}/${crypto.randomUUID()}.png`, photo(), { contentType: 'image/png' });

/** The ways to the account for good: another address, another password, and an account elsewhere that opens it. */
async function takeOver(token: string) {
  const call = async (method: string, path: string, body: object) => {
    const headers = { apikey: KEY, authorization: `Bearer ${token}` };
    const request = new Request(`http://backend.test/auth/v1/${path}`, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    return (await backend.service.handle(request, THIEF)).status;
  };
  // Made out to the audience that the backend expects of Google, so that a refusal is due to the
  // ended session and not to the ID token.
  const { idToken } = desk.signIn('google', 'thief@cards.example', GOOGLE_WEB_CLIENT_ID, '');
  // Promise.all keeps this order whichever call ends first: address, password, linked account.
  return Promise.all([
    call('PUT', 'user', { email: 'thief@cards.example' }),
    call('PUT', 'user', { password: 'the thief has it now' }),
    call('POST', 'token?grant_type=id_token', { provider: 'google', id_token: idToken, link_identity: true }),
  ]);
}

/**
 * Asks through a new client that hasn't signed in, so the widget token alone has to open the data.
 */
const askForWidget = async (widgetToken: string) =>
  callFunction(backend.client(), 'get-widget-data', {
    widgetToken,
    type: 'portfolio',
    listId: null,
    display: { symbol: '$', rate: 1, numberLocale: 'en' },
  });

test.each<[string, (client: SupabaseClient) => Promise<unknown>]>([
  ['a new password', (client) => client.auth.updateUser({ password: 'a new leaf' })],
  ['signing out everywhere', (client) => client.auth.signOut({ scope: 'global' })],
])('%s ends stolen tokens and the widgets’ own', async (how, end) => {
  // Both rows run on the same backend, so each needs an account of its own: 'a new password'
  // becomes 'a-new-password', in the address as well.
  const name = how.replaceAll(' ', '-');
  const { client: stolen, id } = await backend.signedIn(name);
  // A second session of the same account. It is the one that calls `end`, while the stolen token
  // belongs to the first, so the test shows that ending reaches other sessions too.
  const client = backend.client();
  await client.auth.signInWithPassword({ email: `${name}@cards.example`, password: PASSWORD });
  const token = await tokenOf(stolen);
  const thief = thiefWith(token);
  // The stolen token has to work first, for the widget token, an insert and the widget's data.
  // Otherwise the refusals below would prove nothing about the end of the session.
  const widgetToken: string = (await thief.rpc('get_or_create_widget_token')).data;
  expect((await thief.from('collections').insert({ name: 'Binder' })).status).toBe(201);
  expect(await askForWidget(widgetToken)).toMatchObject({ success: true });

  await end(client);
  const ended = { status: 401, error: { code: 'PGRST303' } };
  expect(await thief.from('users').select('id').retry(false)).toMatchObject(ended);
  expect(await thief.from('collections').insert({ name: 'Mine' })).toMatchObject(ended);
  expect(await thief.rpc('get_or_create_widget_token')).toMatchObject(ended);
  expect((await picture(thief, id)).error).toMatchObject({ statusCode: '401' });
  expect(await callFunction(thief, 'set-username', { username: 'the-thief' })).toEqual({
    error: 'invalid_token',
  });
  expect(await callFunction(thief, 'delete-account')).toEqual({ error: 'invalid_token' });
  expect(await takeOver(token)).toEqual([403, 403, 403]);
  expect(await askForWidget(widgetToken)).toMatchObject({ state: 'signed_out' });

  // Only the first row changes the password; after signing out everywhere the former one still
  // holds.
  const password = how === 'a new password' ? 'a new leaf' : PASSWORD;
  const again = await client.auth.signInWithPassword({ email: `${name}@cards.example`, password });
  // The same id shows that the thief's delete-account call removed nothing.
  expect(again.data.user?.id).toBe(id);
  // 'Binder' was added before the end and stays; 'Mine' was refused and must have left no row.
  expect((await client.from('collections').select('name')).data).toEqual([{ name: 'Binder' }]);
  // The account gets a new widget token, so signing in again doesn't revive the one that the thief
  // has seen.
  expect((await client.rpc('get_or_create_widget_token')).data).not.toBe(widgetToken);
});

test('no picture outlives the account that it belongs to, however close they come', async () => {
  const { client, id } = await backend.signedIn('gone');
  const thief = thiefWith(await tokenOf(client));
  // Started but not awaited, so that the deletion runs while uploads are under way. Each may
  // succeed or fail, which is why their results aren't checked.
  const uploads = Array.from({ length: 20 }, () => picture(thief, id));
  await callFunction(client, 'delete-account');
  // Rows are counted only once every upload has settled, as a late one could still add something
  // after an earlier count.
  await Promise.all(uploads);
  expect((await picture(thief, id)).error).toMatchObject({ statusCode: '401' });
  expect(await backend.rowsNaming(id)).toEqual([0]);
});
