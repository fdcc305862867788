/*
 * Runs sign-in with Google and Apple from the client down to the database, with a desk in place of
 * the real services. The desk issues ID tokens, `signIn` hands them to a new client, and the
 * backend checks them against the same desk, which it was given as its services. All tests share
 * one backend and its accounts, so nearly each uses addresses of its own.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { APPLE_SERVICES_ID, GOOGLE_WEB_CLIENT_ID } from '@formats/signInClients';
import { SignInDesk } from '../../desk/signIns.ts';
import { callFunction, openTestBackend, type TestBackend } from '../testing.ts';

const desk = new SignInDesk();
let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend({ services: desk })));
afterAll(() => backend.close());

const google = (email: string) => desk.signIn('google', email, GOOGLE_WEB_CLIENT_ID, '').idToken;

/**
 * Each call gets a client of its own, so sessions don't mix. A refusal comes back as `code` and
 * isn't thrown, so tests can compare it.
 */
async function signIn(token: string, provider = 'google', nonce?: string) {
  const client = backend.client();
  const { data, error } = await client.auth.signInWithIdToken({ provider, token, nonce });
  return { client, id: data.user?.id, code: error?.code };
}

test('an account elsewhere opens the same account each time, and the one that had its address before', async () => {
  const first = await signIn(google('new@cards.example'));
  expect(first.id).toBeTruthy();
  expect((await signIn(google('new@cards.example'))).id).toBe(first.id);

  const { id } = await backend.signedIn('known');
  // The address differs from that of the account in one capital letter and still has to find it.
  const known = await signIn(google('Known@cards.example'));
  expect(known.id).toBe(id);
  const { data } = await known.client.auth.getUser();
  // Identities are listed by the time they were added. Here the e-mail address came first; an
  // account that Google opened lists them the other way round.
  expect(data.user!.identities!.map(({ provider }) => provider)).toEqual(['email', 'google']);
});

test('an address that the service has not proved opens no account', async () => {
  const claim = (email: string) =>
    signIn(desk.signIn('google', email, GOOGLE_WEB_CLIENT_ID, '', false).idToken);
  await backend.signedIn('victim');
  // One address has an account and the other has none. Both get the same refusal, because it comes
  // before the account is looked up.
  for (const email of ['victim@cards.example', 'nobody-yet@cards.example'])
    expect(await claim(email)).toMatchObject({ id: undefined, code: 'provider_email_needs_verification' });
});

test('a password that somebody set before the address was proved opens nothing', async () => {
  const email = 'waited-for@cards.example';
  const password = 'set by somebody else';
  await backend.client().auth.signUp({ email, password });
  // This sign-in proves the address, which the sign-up above had left unconfirmed, and so drops
  // the password stored with it.
  expect((await signIn(google(email))).id).toBeTruthy();
  const { error } = await backend.client().auth.signInWithPassword({ email, password });
  expect(error?.code).toBe('invalid_credentials');
});

test('with a password the account has a way in of its own, whose address can change', async () => {
  const [email, wanted, password] = ['by-google@cards.example', 'by-mail@cards.example', 'my very first'];
  const { client, id } = await signIn(google(email));
  const { data } = await client.auth.updateUser({ password });
  expect(data.user!.identities!.map(({ provider }) => provider)).toEqual(['google', 'email']);
  await client.auth.updateUser({ email: wanted });
  // The change takes effect only after codes from both the old and the new address.
  for (const address of [email, wanted])
    await client.auth.verifyOtp({ email: address, token: backend.codeFor(address), type: 'email_change' });
  const moved = await backend.client().auth.signInWithPassword({ email: wanted, password });
  expect(moved.data.user?.id).toBe(id);
  // The account no longer has this address, but the Google identity is found by its subject, so it
  // still leads there.
  expect((await signIn(google(email))).id).toBe(id);
});

test('only tokens that the service made out to this app for this sign-in count', async () => {
  // The token carries just the hash of the nonce, while the app sends the nonce itself, "once".
  const hash = createHash('sha256').update('once').digest('hex');
  const apple = () => desk.signIn('apple', 'ann@cards.example', APPLE_SERVICES_ID, hash).idToken;
  expect((await signIn(apple(), 'apple', 'once')).id).toBeTruthy();
  // In turn: another nonce, no nonce, the wrong provider, a token for another app, one from a desk
  // that the backend doesn't know, and a text that is no token.
  const refused = [
    signIn(apple(), 'apple', 'twice'),
    signIn(apple(), 'apple'),
    signIn(apple(), 'google', 'once'),
    signIn(desk.signIn('google', 'ann@cards.example', 'another app', '').idToken),
    signIn(new SignInDesk().signIn('google', 'ann@cards.example', GOOGLE_WEB_CLIENT_ID, '').idToken),
    signIn('no.token.'),
  ];
  expect((await Promise.all(refused)).map(({ code }) => code)).toEqual(refused.map(() => 'bad_jwt'));
});

test('who signs in with Apple has to confirm there before the account is deleted', async () => {
  const email = 'leaving@cards.example';
  const { client } = await signIn(desk.signIn('apple', email, APPLE_SERVICES_ID, '').idToken, 'apple');
  // Each call signs in at the desk again and takes the authorization code, which `delete-account`
  // asks for as the confirmation.
  const codeOf = (email: string) => desk.signIn('apple', email, APPLE_SERVICES_ID, '').authorizationCode;
  const remove = async (authorizationCode?: string) => {
    const apple = authorizationCode && { authorizationCode };
    const answer = await callFunction(client, 'delete-account', { apple });
    return answer.error ?? answer;
  };
  // The order matters: the two refused attempts must leave the account in place, as the last one
  // really deletes it.
  expect(await remove()).toBe('apple_reauth_required');
  expect(await remove(codeOf('somebody@cards.example'))).toBe('apple_account_mismatch');
  expect(await remove(codeOf(email))).toEqual({ appleRevocation: 'revoked' });
});
