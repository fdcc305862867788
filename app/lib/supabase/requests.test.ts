/*
 * Runs the wrappers around the backend's fetch one at a time, each over a fake inner fetch that
 * records what it gets or answers with a set status. No request leaves the test. The last test
 * feeds `isNetworkFailure` with errors as the browser and the client libraries shape them.
 */
import { expect, test, vi } from 'vitest';
import { createLanguageFetch } from './languageFetch';
import { isNetworkFailure } from './networkFailure';
import { createRegionPinnedFetch } from './regionPinnedFetch';
import { createSessionGuardFetch } from './sessionGuardFetch';
import { createTimedFetch, type Fetch } from './timedFetch';

// `timedFetch` imports its default inner fetch from this module. The tests pass their own, so the
// platform's code needn't load.
vi.mock('@platform/http', () => ({ request: vi.fn() }));

const BACKEND = 'https://backend.example';

// Limits go by the exact path, so a slash at the end brings the long one back to the default of 30
// seconds.
test.each([
  ['/rest/v1/users', 30_000],
  ['/functions/v1/migrate-legacy-data', 75_000],
  ['/functions/v1/migrate-legacy-data/', 30_000],
  ['/storage/v1/object/list-images/a.jpg', undefined],
])('%s may be silent for %s ms', async (path, limit) => {
  const inner = vi.fn<Fetch>(async () => new Response());
  const timed = createTimedFetch(inner);
  await timed(BACKEND + path, { method: 'POST' });
  // For storage the limit is undefined, so the spread adds nothing and the options are expected as
  // they were passed.
  expect(inner.mock.calls[0]![1]).toEqual({ method: 'POST', ...(limit && { timeLimit: limit }) });
});

test('the backend learns the language that the app speaks now', async () => {
  const inner = vi.fn<Fetch>(async () => new Response());
  let language = 'de';
  // The language is read through a function at each request, so a change reaches the next one
  // without a new wrapper.
  const speaking = createLanguageFetch(inner, () => language);
  const sent = async () => {
    await speaking(`${BACKEND}/auth/v1/signup`, { method: 'POST', headers: { apikey: 'key' } });
    return Object.fromEntries(new Headers(inner.mock.lastCall![1]!.headers));
  };
  expect(await sent()).toEqual({ apikey: 'key', 'accept-language': 'de' });
  language = 'zh-TW';
  expect(await sent()).toEqual({ apikey: 'key', 'accept-language': 'zh-TW' });
});

test('functions near the database go there first, and only those that change nothing go elsewhere', async () => {
  // The default array is made anew for each call, which matters because `shift` empties it.
  const regionsAsked = async (path: string, options?: RequestInit, statuses = [503, 503]) => {
    const regions: (string | null)[] = [];
    const pinned = createRegionPinnedFetch(async (_, options) => {
      regions.push(new Headers(options?.headers).get('x-region'));
      return new Response(null, { status: statuses.shift()! });
    });
    await pinned(`${BACKEND}/functions/v1/${path}`, options);
    return regions;
  };
  const home = 'us-west-2';
  // The pinned region answers 503, so the request goes out again without the header, which is
  // recorded as null.
  expect(await regionsAsked('get-portfolio-history', { body: '{}' })).toEqual([home, null]);
  expect(await regionsAsked('get%2Dportfolio-history')).toEqual([home, null]);
  // A 500 is not among 502, 503 and 504, so there is no second request.
  expect(await regionsAsked('get-portfolio-history', {}, [500])).toEqual([home]);
  // Only a missing or string body is sent twice; a Blob is not.
  expect(await regionsAsked('get-portfolio-history', { body: new Blob() })).toEqual([home]);
  expect(await regionsAsked('set-username')).toEqual([home]);
  expect(await regionsAsked('get-portfolio-history/more')).toEqual([null]);
  // A region set by the caller stays, and its 503 is returned without another try.
  expect(await regionsAsked('get-portfolio-history', { headers: { 'X-Region': 'eu' } })).toEqual(['eu']);
});

test('a refusal without the user’s token counts as cut off while a session is kept', async () => {
  const answered = async (path: string, token: string, hasSession: boolean) => {
    const guarded = createSessionGuardFetch(
      async () => new Response(null, { status: 401 }),
      'key',
      () => hasSession,
    );
    const answer = guarded(BACKEND + path, { headers: { Authorization: `Bearer ${token}` } });
    return answer.then(
      ({ status }) => status,
      (error: Error) => error.name,
    );
  };
  // The app's key as bearer means that no user's token was sent. With a session kept, the 401
  // becomes an error.
  expect(await answered('/rest/v1/users', 'key', true)).toBe('AbortError');
  expect(await answered('/rest/v1/users', 'key', false)).toBe(401);
  expect(await answered('/rest/v1/users', 'token', true)).toBe(401);
  expect(await answered('/auth/v1/user', 'key', true)).toBe(401);
});

test('a failure of the network is told from an answer', () => {
  const named = (name: string, message = '', more = {}) =>
    Object.assign(new Error(message), { name, ...more });
  // The last one is a plain object: its error name is read from the start of the message.
  for (const failure of [
    new TypeError('Failed to fetch'),
    new TypeError('Error in input stream'),
    new DOMException('', 'AbortError'),
    named('FunctionsFetchError'),
    named('UserDataError', '', { kind: 'timeout' }),
    named('AuthRetryableFetchError', '', { status: 0 }),
    { message: 'AbortError: Nothing received', code: '' },
  ]) {
    expect(isNetworkFailure(failure)).toBe(true);
  }
  // A bare string is no object, so it is false whatever it says. Status 503 is an answer, unlike
  // 0.
  for (const other of [
    new TypeError('x is not a function'),
    named('UserDataError', '', { kind: 'server' }),
    named('AuthRetryableFetchError', '', { status: 503 }),
    { message: 'permission denied', code: '42501' },
    null,
    'Failed to fetch',
  ]) {
    expect(isNetworkFailure(other)).toBe(false);
  }
});
