// An access token is good for an hour, and may be in other hands. Once its session has ended, it opens nothing.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { senderAt } from '../../http/sender.ts';
import { callFunction, clientOf, openTestBackend, PASSWORD, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

/** A client that has nothing but a stolen access token. */
async function thiefOf(client: SupabaseClient) {
  const token = (await client.auth.getSession()).data.session!.access_token;
  return clientOf((request) => backend.service.handle(request, senderAt('192.0.2.66')), token);
}

const picture = (client: SupabaseClient, id: string) =>
  client.storage
    .from('avatars')
    .upload(`${id}/${crypto.randomUUID()}.png`, new Uint8Array(3), { contentType: 'image/png' });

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
  const name = how.replaceAll(' ', '-');
  const { client: stolen, id } = await backend.signedIn(name);
  const client = backend.client();
  await client.auth.signInWithPassword({ email: `${name}@cards.example`, password: PASSWORD });
  const thief = await thiefOf(stolen);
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
  expect(await askForWidget(widgetToken)).toMatchObject({ state: 'signed_out' });

  const password = how === 'a new password' ? 'a new leaf' : PASSWORD;
  const again = await client.auth.signInWithPassword({ email: `${name}@cards.example`, password });
  expect(again.data.user?.id).toBe(id);
  expect((await client.from('collections').select('name')).data).toEqual([{ name: 'Binder' }]);
  expect((await client.rpc('get_or_create_widget_token')).data).not.toBe(widgetToken);
});

test('no picture outlives the account that it belongs to, however close they come', async () => {
  const { client, id } = await backend.signedIn('gone');
  const thief = await thiefOf(client);
  const uploads = Array.from({ length: 20 }, () => picture(thief, id));
  await callFunction(client, 'delete-account');
  await Promise.all(uploads);
  expect((await picture(thief, id)).error).toMatchObject({ statusCode: '401' });
  expect(await backend.rowsNaming(id)).toEqual([0]);
});
