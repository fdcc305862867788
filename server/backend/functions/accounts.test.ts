/*
 * Exercises user names, the link to an older account and password resets from the outside, as a
 * client calling the backend's functions. One backend serves the whole file, so its users, its
 * mails and its counts of requests carry over from test to test. Each test therefore signs in
 * under names of its own, and counts mails from where it began.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { callFunction, openTestBackend, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

/**
 * Reduces a refusal to its bare code, so that an expectation compares either a string such as
 * 'bad_request' or the whole answer.
 */
async function call(client: SupabaseClient, name: string, body: object): Promise<unknown> {
  const answer = await callFunction(client, name, body);
  return answer.error ?? answer;
}

test('a name belongs to one user, however it is written', async () => {
  const [{ client: ann, id }, { client: ben }] = [
    await backend.signedIn('ann'),
    await backend.signedIn('ben'),
  ];
  const name = (client: SupabaseClient, username: unknown) => call(client, 'set-username', { username });
  expect(await name(ann, 'Card_Ann')).toEqual({ username: 'Card_Ann' });
  // Ann may respell her own name, so the check that ignores case has to leave out the caller's own
  // row. Ben gets no such exception.
  expect(await name(ann, 'card_ann')).toEqual({ username: 'card_ann' });
  expect(await name(ben, 'CARD_ANN')).toBe('username_taken');
  // Capitals, a hyphen inside the word or an ending after it don't get a reserved name through.
  for (const reserved of ['Varnelle', 'ad-min', 'support_team1']) {
    expect(await name(ben, reserved)).toBe('username_not_allowed');
  }
  for (const unfit of ['four', 'ben 🃏🃏🃏', 'a'.repeat(31), null])
    expect(await name(ben, unfit)).toBe('bad_request');
  expect(await name(backend.client(), 'somebody')).toBe('invalid_token');
  expect((await ann.from('users').select('id, username')).data).toEqual([{ id, username: 'card_ann' }]);
});

test('no account has an older one, whatever it claims, and each is looked up once', async () => {
  const { client } = await backend.signedIn('cleo');
  const checked = async () =>
    (await client.from('users').select('legacy_checked_at, firebase_uid').single()).data;
  expect(await checked()).toEqual({ legacy_checked_at: null, firebase_uid: null });
  expect(await call(client, 'link-legacy', { recoveryClaim: true })).toEqual({
    status: 'no_legacy_account',
    canLinkWithFirebaseSession: false,
    canLinkWithPassword: false,
  });
  // The lookup is recorded even though it found nothing, and no older account is noted.
  expect(await checked()).toEqual({ legacy_checked_at: expect.any(String), firebase_uid: null });
  expect(await call(backend.client(), 'link-legacy', {})).toBe('invalid_token');
});

test('a reset mails a code to those who have an account, and tells nobody who has', async () => {
  await backend.signedIn('dora');
  const anyone = backend.client();
  const reset = (email: unknown) => call(anyone, 'legacy-password-reset', { email });
  const sent = backend.mails.length;
  // Both answers have to be equal, while only the second address has an account. It is mailed in
  // lower case, however it was typed.
  expect(await reset('nobody@cards.example')).toEqual(await reset('Dora@cards.example'));
  expect(backend.mails.slice(sent).map(({ to }) => to)).toEqual(['dora@cards.example']);
  expect(await reset('dora')).toBe('bad_request');
  // The comparison above already asked once for this address. Four more make five, and the sixth
  // is refused, although not one of them sent a mail.
  for (let mails = 1; mails < 5; mails++) await reset('nobody@cards.example');
  expect(await reset('nobody@cards.example')).toBe('rate_limited');
});
