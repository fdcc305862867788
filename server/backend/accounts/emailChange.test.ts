/*
 * Drives a change of address through the Supabase client against one backend that all the tests
 * share, so each test signs in under names of its own. Codes are read back with backend.codeFor,
 * and backend.mails shows what was sent. Covered are the proof in two steps, an address that is
 * taken before or after the request, and the cap on mails to one address.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestBackend, PASSWORD, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

test('an account gets another address once both have been proved, in any order', async () => {
  const { client, id } = await backend.signedIn('moving');
  const [former, wanted] = ['moving@cards.example', 'moved@cards.example'];
  const verify = (email: string, token = backend.codeFor(email)) =>
    client.auth.verifyOtp({ email, token, type: 'email_change' });

  expect((await client.auth.updateUser({ email: ' Moved@Cards.Example ' })).data.user).toMatchObject({
    email: former,
    new_email: wanted,
  });
  // The signed text of a code includes its type, so the code for the present address doesn't match
  // as email_change_new, and both codes stay usable.
  expect((await verify(wanted, backend.codeFor(former))).error?.code).toBe('otp_expired');
  expect(await verify(former)).toEqual({ data: { session: null, user: null }, error: null });
  expect((await client.auth.getUser()).data.user?.email).toBe(former);
  const { data } = await verify(wanted);
  expect(data.user).toMatchObject({
    id,
    email: wanted,
    identities: [{ identity_data: { email: wanted, email_verified: true } }],
  });
  expect(data.user?.new_email).toBeFalsy();
  expect((await verify(wanted)).error?.code).toBe('otp_expired');
  expect(
    (await backend.client().auth.signInWithPassword({ email: former, password: PASSWORD })).error?.code,
  ).toBe('invalid_credentials');
});

test('nobody gets an address that is somebody else’s, or has become so meanwhile', async () => {
  const { client } = await backend.signedIn('late');
  await backend.signedIn('first');
  expect((await client.auth.updateUser({ email: 'first@cards.example' })).error?.code).toBe('email_exists');
  await client.auth.updateUser({ email: 'wanted@cards.example' });
  const codes = ['late@cards.example', 'wanted@cards.example'].map((email) => [
    email,
    backend.codeFor(email),
  ]);
  await backend.signedIn('wanted');
  const answers = [];
  for (const [email, token] of codes)
    answers.push(
      (await client.auth.verifyOtp({ email: email!, token: token!, type: 'email_change' })).error?.code,
    );
  // The first code is half of the proof. The second is right too, but #advance finds the address
  // taken, clears email_change and returns 'taken' instead of throwing, so that this update is
  // committed before verify refuses.
  expect(answers).toEqual([undefined, 'email_exists']);
  expect((await client.auth.getUser()).data.user).toMatchObject({ email: 'late@cards.example' });
});

test('many accounts together send a stranger no more than ten codes a day', async () => {
  const accounts = await Promise.all(['a', 'b', 'c'].map((name) => backend.signedIn(`pest-${name}`)));
  // 3 accounts with 5 requests each make 15. None exceeds its own 5 in ten minutes, so it is the
  // limit for the wanted address that stops the last 5.
  for (const { client } of accounts)
    for (let time = 0; time < 5; time++) await client.auth.updateUser({ email: 'stranger@cards.example' });
  expect(backend.mails.filter(({ to }) => to === 'stranger@cards.example')).toHaveLength(10);
});
