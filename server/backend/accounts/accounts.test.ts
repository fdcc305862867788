/*
 * Plays owners, strangers and lost phones against the account service, mostly through the Supabase
 * client, and compares the error codes that come back. The tests share one backend, so they keep
 * apart by using their own mail addresses and, where limits per sender matter, their own network
 * addresses. Codes are read from the mails that the backend has collected, and time passes by
 * changing backend.ahead. Such a shift stays for the tests that follow unless a test takes it
 * back, so their order matters to the clock.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { KEY, openTestBackend, PASSWORD, type TestBackend } from '../testing.ts';

let backend: TestBackend;
// Vitest takes a function returned by this hook for a cleanup, so void drops the value of the
// assignment.
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

/**
 * In milliseconds, as backend.ahead is: 11 * MINUTE moves the clock by 660,000.
 */
const MINUTE = 60_000;
/**
 * Gives undefined when there is no error, which is how the tests below recognise success. An error
 * that has no code would give undefined too.
 */
const codeOf = ({ error }: { error: { code?: string } | null }) => error?.code;

test('a sign-up waits for the mailed code, then the password opens the account', async () => {
  const client = backend.client();
  const email = 'ada@cards.example';
  // The spaces and capitals are deliberate: the account must come out under the trimmed address in
  // small letters, which the rest of the test uses.
  const signUp = await client.auth.signUp({ email: ' Ada@Cards.Example ', password: PASSWORD });
  expect(signUp.data).toMatchObject({ session: null, user: { email, identities: [{ provider: 'email' }] } });
  // The password is right here, so the refusal can only come from the address not being confirmed
  // yet.
  expect(codeOf(await client.auth.signInWithPassword({ email, password: PASSWORD }))).toBe(
    'email_not_confirmed',
  );

  const token = backend.codeFor(email);
  // A code counts only for the purpose it was mailed for. This failed try must not use it up,
  // since the same code has to work in the next step.
  expect(codeOf(await client.auth.verifyOtp({ email, token, type: 'recovery' }))).toBe('otp_expired');
  const verified = await client.auth.verifyOtp({ email, token, type: 'signup' });
  expect(verified.data.session?.user).toMatchObject({
    email,
    identities: [{ identity_data: { email_verified: true } }],
  });
  // A code works once; the second time it gets the same answer as an expired one.
  expect(codeOf(await client.auth.verifyOtp({ email, token, type: 'signup' }))).toBe('otp_expired');

  expect(codeOf(await client.auth.signInWithPassword({ email, password: 'a card in the bush' }))).toBe(
    'invalid_credentials',
  );
  expect((await client.auth.signInWithPassword({ email, password: PASSWORD })).data.user?.id).toBe(
    verified.data.user?.id,
  );
});

test('the mail with the code is in the language of the app', async () => {
  const mailFor = async (languages: string) => {
    const email = `${languages.replace(/\W/g, '').toLowerCase()}@cards.example`;
    await backend.service.handle(
      new Request('http://varnelle.example/auth/v1/signup', {
        method: 'POST',
        headers: { apikey: KEY, 'accept-language': languages },
        body: JSON.stringify({ email, password: PASSWORD }),
      }),
    );
    return backend.mails.findLast(({ to }) => to === email);
  };
  expect(await mailFor('de')).toMatchObject({
    subject: 'Dein Varnelle-Code',
    text: expect.stringMatching(/^\d{8} ist dein Code\.\n\nEr gilt 10 Minuten/),
  });
  expect(await mailFor('zh-TW')).toMatchObject({ subject: '您的 Varnelle 驗證碼' });
  expect(await mailFor('pt-BR,en;q=0.5')).toMatchObject({ subject: 'Seu código do Varnelle' });
  // A language that the app doesn't know falls back to English.
  expect(await mailFor('xx')).toMatchObject({ subject: 'Your Varnelle code' });
});

test('a sign-up with a taken address looks like any other, but has no identities and sends nothing', async () => {
  const { id } = await backend.signedIn('taken');
  // Counted after the owner's account exists, so that a mail sent for opening it doesn't matter.
  const sent = backend.mails.length;
  const { data, error } = await backend
    .client()
    .auth.signUp({ email: 'taken@cards.example', password: 'another one' });
  expect(error).toBeNull();
  expect(data.user).toMatchObject({ email: 'taken@cards.example', identities: [] });
  // The answer shows an id other than the owner's, so it doesn't give the real one away.
  expect(data.user?.id).not.toBe(id);
  expect(backend.mails).toHaveLength(sent);
});

// Each row gives the order of the sign-ups and the kind of code that ends the story. In the last
// row the owner never signs up, and comes in by the mail for a forgotten password.
test.each<[string, string[], 'signup' | 'recovery']>([
  ['after the owner', ['owner', 'stranger'], 'signup'],
  ['before the owner', ['stranger', 'owner'], 'signup'],
  ['in place of the owner, who then asks for a new password', ['stranger'], 'recovery'],
])('a stranger who signs up %s never gets into the account', async (_, signUps, type) => {
  const client = backend.client();
  // The rows run against the same backend, so each needs an address that nobody has signed up
  // with.
  const email = `${crypto.randomUUID()}@cards.example`;
  // Uses a new client each time, so that a sign-in can't replace the session that the owner's
  // client holds.
  const signIn = (whose: string) =>
    backend.client().auth.signInWithPassword({ email, password: `the ${whose}'s own` });
  const codes: string[] = [];
  for (const whose of signUps) {
    await client.auth.signUp({ email, password: `the ${whose}'s own` });
    codes.push(backend.codeFor(email));
  }
  if (type === 'recovery') await client.auth.resetPasswordForEmail(email);
  // A new code replaces the one before it.
  if (codes[1]) {
    expect(codeOf(await client.auth.verifyOtp({ email, token: codes[0]!, type }))).toBe('otp_expired');
  }
  const { error } = await client.auth.verifyOtp({ email, token: backend.codeFor(email), type });
  expect(error).toBeNull();
  // Whoever reads the mail has now confirmed the address, but a password that a stranger chose
  // before must not become valid by that, even if the stranger's sign-up was the last.
  expect(codeOf(await signIn('stranger'))).toBe('invalid_credentials');
  // Possible because verifying the code has signed this client in. The result isn't looked at
  // here; the owner's sign-in below shows that the password holds.
  await client.auth.updateUser({ password: "the owner's own" });
  expect(codeOf(await signIn('stranger'))).toBe('invalid_credentials');
  expect(codeOf(await signIn('owner'))).toBeUndefined();
});

// The password of 37 é has 74 bytes in UTF-8. The last two rows use a good password, so that only
// the address can be the reason for the refusal.
test.each([
  ['short@cards.example', '12345', 'weak_password'],
  ['leaked@cards.example', 'Pokemon', 'weak_password'],
  ['guessed@cards.example', 'password1', 'weak_password'],
  ['long@cards.example', 'é'.repeat(37), 'validation_failed'],
  ['no address', PASSWORD, 'email_address_invalid'],
  ['nobody@nowhere', PASSWORD, 'email_address_invalid'],
])('refuses to sign up %s with %s', async (email, password, code) => {
  expect(codeOf(await backend.client().auth.signUp({ email, password }))).toBe(code);
});

test('a code fails after five wrong tries, and after ten minutes', async () => {
  const client = backend.client();
  const email = 'guess@cards.example';
  const verify = (token: string) => client.auth.verifyOtp({ email, token, type: 'signup' });
  await client.auth.signUp({ email, password: PASSWORD });
  for (let tries = 0; tries < 5; tries++) expect(codeOf(await verify('wrong'))).toBe('otp_expired');
  // The right code comes as the sixth try and is refused like a wrong one.
  expect(codeOf(await verify(backend.codeFor(email)))).toBe('otp_expired');

  await client.auth.resend({ email, type: 'signup' });
  // One minute more than the ten that the mail promises.
  backend.ahead += 11 * MINUTE;
  expect(codeOf(await verify(backend.codeFor(email)))).toBe('otp_expired');

  // A new code works at once, so neither the wrong tries nor the expired code lock the address for
  // good.
  await client.auth.resend({ email, type: 'signup' });
  expect(codeOf(await verify(backend.codeFor(email)))).toBeUndefined();
});

test('too many mails or wrong passwords have to wait', async () => {
  const client = backend.client();
  const email = 'busy@cards.example';
  const resend = () => client.auth.resend({ email, type: 'signup' });
  const guess = () => client.auth.signInWithPassword({ email, password: 'guess' });
  // Starts the calls together, so the limits must also hold for requests that overlap. Which of
  // them is refused is open, so the callers sort the codes.
  const codes = async (times: number, act: () => Promise<Parameters<typeof codeOf>[0]>) =>
    (await Promise.all(Array.from({ length: times }, act))).map(codeOf);
  // Five mails pass and the sixth is refused. Sorting puts undefined last, so the refusal comes
  // first. Nobody has signed up with this address, yet the answers don't tell.
  expect((await codes(6, resend)).sort()).toEqual(['over_email_send_rate_limit', ...Array(5)]);
  expect((await codes(11, guess)).sort()).toEqual([
    ...Array(10).fill('invalid_credentials'),
    'over_request_rate_limit',
  ]);
  expect((await guess()).error?.status).toBe(429);
  backend.ahead += 11 * MINUTE;
  expect(await codes(1, resend)).toEqual([undefined]);
  expect(await codes(1, guess)).toEqual(['invalid_credentials']);

  // With the mail just asked for, these make six, so the limit is reached again. Then the clock is
  // set back an hour: mails counted at a later time than now must not block the address until that
  // time comes.
  await codes(5, resend);
  backend.ahead -= 60 * MINUTE;
  expect(await codes(1, resend)).toEqual([undefined]);
  // Restores the clock for the tests that follow.
  backend.ahead += 60 * MINUTE;
});

test('strangers with many machines use up neither the codes of an owner nor the tries', async () => {
  const { client: owner } = await backend.signedIn('besieged');
  const email = 'besieged@cards.example';
  const verify = (client: SupabaseClient, token: string) =>
    client.auth.verifyOtp({ email, token, type: 'recovery' });
  expect(codeOf(await owner.auth.resetPasswordForEmail(email))).toBeUndefined();
  const code = backend.codeFor(email);

  // Collects the different answers, since only their kinds matter: some requests pass, and others
  // meet the limit.
  const answers = new Set<string | undefined>();
  for (const machine of [1, 2, 3]) {
    const stranger = backend.client(`192.0.2.${machine}`);
    for (let times = 0; times < 5; times++) {
      answers.add(codeOf(await stranger.auth.resetPasswordForEmail(email)));
      await verify(stranger, 'wrong');
    }
  }
  expect(answers).toEqual(new Set([undefined, 'over_email_send_rate_limit']));
  // The strangers have made fifteen wrong tries, more than the ten that end a code in a test
  // below, so these can't all count against the owner's code.
  expect(codeOf(await verify(backend.client(), code))).toBeUndefined();
  expect(codeOf(await owner.auth.resetPasswordForEmail(email))).toBeUndefined();
});

test('a code that was used ends the other one that somebody had asked for', async () => {
  const { client: owner } = await backend.signedIn('asked-twice');
  const email = 'asked-twice@cards.example';
  const verify = (token: string) => owner.auth.verifyOtp({ email, token, type: 'recovery' });
  await owner.auth.resetPasswordForEmail(email);
  const own = backend.codeFor(email);
  // Another sender asks for the same address. Unlike a second request by the same client, this
  // leaves the first code valid until one of the two is used.
  await backend.client('192.0.2.77').auth.resetPasswordForEmail(email);
  const strangers = backend.codeFor(email);
  expect(strangers).not.toBe(own);
  expect(codeOf(await verify(own))).toBeUndefined();
  expect(codeOf(await verify(strangers))).toBe('otp_expired');
});

test('a code can be guessed ten times, however many machines try', async () => {
  const email = 'surrounded@cards.example';
  await backend.client('198.51.100.1').auth.signUp({ email, password: PASSWORD });
  const verify = (machine: number, token: string) =>
    backend.client(`203.0.113.${machine}`).auth.verifyOtp({ email, token, type: 'signup' });
  // Each machine tries once, so no limit for a single sender is reached and only the count for the
  // code itself can end it.
  for (let machine = 1; machine <= 10; machine++)
    expect(codeOf(await verify(machine, 'wrong'))).toBe('otp_expired');
  expect(codeOf(await verify(11, backend.codeFor(email)))).toBe('otp_expired');
});

test('whoever tries codes of many accounts is soon refused, whichever of their networks they come by', async () => {
  const emails = Array.from({ length: 7 }, (_, index) => `target-${index}@cards.example`);
  for (const email of emails) await backend.client().auth.signUp({ email, password: PASSWORD });
  // The machines differ only in the last part of an IPv6 address and share the first four groups,
  // which is how one customer's network looks.
  const verify = (email: string, token: string, machine: number) =>
    backend.client(`2001:db8:1:1::${machine}`).auth.verifyOtp({ email, token, type: 'signup' });
  for (const [index, email] of emails.slice(0, 5).entries()) {
    // Four tries for each of five accounts stay below the five that end a code, but make twenty
    // for the network. Every try has its own machine: index 2 and times 3 give machine 11.
    for (let times = 0; times < 4; times++) {
      expect(codeOf(await verify(email, 'wrong', index * 4 + times))).toBe('otp_expired');
    }
  }
  const [, , , , , target, other] = emails;
  const code = backend.codeFor(target!);
  // Makes sure that a real code is tried next, so that the refusal is due to the sender and not to
  // the code.
  expect(code).toMatch(/^\d{8}$/);
  expect(codeOf(await verify(target!, code, 99))).toBe('over_request_rate_limit');
  // In a phone network, others who belong to the same customer have done nothing.
  const elsewhere = backend.client('2001:db8:1:2::1').auth;
  const right = await elsewhere.verifyOtp({ email: other!, token: backend.codeFor(other!), type: 'signup' });
  expect(codeOf(right)).toBeUndefined();
});

test('thirty people behind one address sign in at one moment, and others wait no longer for that', async () => {
  let answered = 0;
  const signIn = async (sender: string, name: string) => {
    const { auth } = backend.client(sender);
    const code = codeOf(await auth.signInWithPassword({ email: `${name}@cards.example`, password: 'guess' }));
    answered++;
    return code;
  };
  const crowd = Array.from({ length: 30 }, (_, index) => signIn('192.0.2.3', `${index}`));
  // Waits until the crowd is being served, so that the next sign-in really arrives behind it.
  await expect.poll(() => answered).toBeGreaterThan(0);
  expect(await signIn('192.0.2.4', 'nobody')).toBe('invalid_credentials');
  // Counts the latecomer too: at most 14 of 31 sign-ins are done, so it was answered before at
  // least 17 of the crowd. Serving strictly in order of arrival would fail here.
  expect(answered).toBeLessThan(15);
  // The set has one member only if none of the thirty was refused for coming from a busy address.
  expect(new Set(await Promise.all(crowd))).toEqual(new Set(['invalid_credentials']));
  // An overlong address is refused before anything is done with it.
  const email = `${'x'.repeat(100_000)}@cards.example`;
  expect(codeOf(await backend.client().auth.signInWithPassword({ email, password: 'guess' }))).toBe(
    'validation_failed',
  );
});

test('a mailed code lets a forgotten password be replaced, which ends the other sessions', async () => {
  const { client: elsewhere } = await backend.signedIn('forgetful');
  const client = backend.client();
  const email = 'forgetful@cards.example';
  await client.auth.resetPasswordForEmail(email);
  await client.auth.verifyOtp({ email, token: backend.codeFor(email), type: 'recovery' });
  // The refused passwords must leave the recovery session usable, since the third change is made
  // with it.
  expect(codeOf(await client.auth.updateUser({ password: PASSWORD }))).toBe('same_password');
  expect(codeOf(await client.auth.updateUser({ password: '12345' }))).toBe('weak_password');
  expect(codeOf(await client.auth.updateUser({ password: 'a new leaf' }))).toBeUndefined();
  expect(codeOf(await client.auth.signInWithPassword({ email, password: 'a new leaf' }))).toBeUndefined();
  // No time has passed for this device's token, so the error shows that its session itself was
  // ended.
  expect((await elsewhere.auth.getUser()).error?.name).toBe('AuthSessionMissingError');
});

test('an hour-old token is refused until it is refreshed', async () => {
  const { client, id } = await backend.signedIn('patient');
  // Without a filter, single() succeeds only if exactly one row comes back, so this also shows
  // that an account sees no user but itself. Repeated attempts are off, so that the refusal
  // arrives at once.
  const read = () => client.from('users').select('id').single().retry(false);
  // Only the backend's clock moves. The client still takes its token for valid and sends it
  // instead of refreshing it first.
  backend.ahead += 61 * MINUTE;
  expect(await read()).toMatchObject({ status: 401, error: { code: 'PGRST303' } });
  expect(codeOf(await client.auth.getUser())).toBe('bad_jwt');
  await client.auth.refreshSession();
  expect((await read()).data).toEqual({ id });
});

test('a phone counts by its own clock how long its token lasts', async () => {
  backend.ahead -= 60 * MINUTE;
  const { client } = await backend.signedIn('early');
  backend.ahead += 60 * MINUTE;
  const { expires_at } = (await client.auth.getSession()).data.session!;
  // expires_at is in seconds and Date.now() in milliseconds. Of an hour's 3600 seconds, more than
  // 3000 must be left.
  expect(expires_at! - Date.now() / 1000).toBeGreaterThan(3000);
});

test('a refresh can be repeated when its answer was lost, but an old token ends the session', async () => {
  const { client } = await backend.signedIn('thief');
  // Uses a new client each time, so that nothing but the given token decides the answer.
  const refresh = (refresh_token: string) => backend.client().auth.refreshSession({ refresh_token });
  const first = await tokenOf(client);
  const second = (await refresh(first)).data.session!.refresh_token;
  backend.ahead += MINUTE;
  // Repeating the refresh gives the same successor and not another one, so a phone that missed the
  // answer can go on.
  expect((await refresh(first)).data.session?.refresh_token).toBe(second);
  const third = (await refresh(second)).data.session!.refresh_token;
  // Two tabs may refresh the session at the same moment, so the token before the current one still works for a while.
  expect((await refresh(first)).data.session?.refresh_token).toBe(third);
  backend.ahead += MINUTE;
  expect(codeOf(await refresh(first))).toBe('refresh_token_already_used');
  // The third token was the current one, but using the first too late has ended the whole session.
  expect(codeOf(await refresh(third))).toBe('refresh_token_not_found');
  expect(codeOf(await refresh(`${third}x`))).toBe('refresh_token_not_found');
});

test('signing out ends this session or all of them', async () => {
  const email = 'leaving@cards.example';
  const { client: phone } = await backend.signedIn('leaving');
  const [tablet, laptop] = [backend.client(), backend.client()];
  for (const client of [tablet, laptop]) await client.auth.signInWithPassword({ email, password: PASSWORD });
  // Taken before anybody signs out, because signing out also removes the session from the client.
  const kept = await Promise.all([phone, tablet, laptop].map(tokenOf));
  // Checking refreshes the sessions that are alive, so the second check repeats tokens that are
  // already used. That works because a token stays repeatable for a while, and no time passes
  // here.
  const alive = () =>
    Promise.all(
      kept.map(
        async (refresh_token) => !codeOf(await backend.client().auth.refreshSession({ refresh_token })),
      ),
    );
  await phone.auth.signOut({ scope: 'local' });
  expect(await alive()).toEqual([false, true, true]);
  await tablet.auth.signOut({ scope: 'global' });
  expect(await alive()).toEqual([false, false, false]);
});

/**
 * Throws if the client isn't signed in. It may stand below the tests, which run only after the
 * whole module has been evaluated.
 */
const tokenOf = async (client: SupabaseClient) =>
  (await client.auth.getSession()).data.session!.refresh_token;
