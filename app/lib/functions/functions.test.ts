/*
 * Checks how answers and errors of backend functions become results with a code, a status and a
 * waiting time. The client's `invoke` is a mock, and a test queues one answer on it before each
 * call. What is recorded as an error is checked too, so that mock is cleared before each test.
 */
import { FunctionsFetchError, FunctionsHttpError, FunctionsRelayError } from '@supabase/supabase-js';
import { beforeEach, expect, test, vi } from 'vitest';
import { recordErrorOnce } from '@app/utils/logs';
import { object, text } from '@app/utils/validation';
import {
  accountExistsMessageKey,
  errorMessageKey,
  invokeFunction,
  queryFunction,
  showsSignInBadge,
} from './index';

/**
 * Hoisted because the lifted mock factory below refers to it.
 */
const invoke = vi.hoisted(() => vi.fn());
// The exports of networkFailure stay real, so the tests run through them. Only the client is
// replaced.
vi.mock('@app/lib/supabase', async () => ({
  ...(await import('../supabase/networkFailure')),
  supabase: async () => ({ functions: { invoke } }),
}));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
beforeEach(() => vi.mocked(recordErrorOnce).mockClear());

/**
 * The error carries a real Response, so status, headers and body are there to be read as from a
 * server.
 */
const refused = (status: number, body: string, headers = {}) =>
  new FunctionsHttpError(new Response(body, { status, headers }));

// A waiting time of 0 counts as none. A server that answers "network" itself is taken as internal,
// as is a body that isn't JSON. Without a complete answer the status is 0.
test.each([
  [refused(429, '{"error":"rate_limited"}', { 'retry-after': '30' }), 'rate_limited', 429, 30],
  [refused(429, '{"error":"rate_limited"}', { 'retry-after': '0' }), 'rate_limited', 429, null],
  [refused(503, '{"error":"network"}'), 'internal', 503, null],
  [refused(500, '<html>'), 'internal', 500, null],
  [new FunctionsFetchError(new TypeError('Failed to fetch')), 'network', 0, null],
  [new FunctionsRelayError(new Response()), 'network', 0, null],
  [new DOMException('cut off while reading', 'AbortError'), 'network', 0, null],
])('%s is told as %s', async (error, code, status, retryAfter) => {
  invoke.mockResolvedValueOnce({ data: null, error });
  expect(await invokeFunction('set-username', {})).toEqual({ ok: false, code, status, retryAfter });
  const reports = vi.mocked(recordErrorOnce).mock.calls.map(([report]) => (report as Error).message);
  // Only internal failures are recorded; refusals and lost connections are not.
  expect(reports).toEqual(code === 'internal' ? [`fn set-username internal (${status})`] : []);
});

test('an answer that can’t be read is a failure', async () => {
  const ask = (data: unknown) => {
    invoke.mockResolvedValueOnce({ data, error: null });
    return queryFunction('exchange-firebase-session', object({ session: text }), {});
  };
  expect(await ask({ session: 'a' })).toEqual({ ok: true, data: { session: 'a' } });
  // The call itself succeeded, hence status 200, but null doesn't fit the expected shape.
  expect(await ask(null)).toEqual({ ok: false, code: 'internal', status: 200, retryAfter: null });
  expect(recordErrorOnce).toHaveBeenCalledExactlyOnceWith(
    new Error('exchange-firebase-session: malformed answer'),
  );
});

test('an existing account tells how it is signed in to', async () => {
  const body = '{"error":"account_exists","methods":["email","google","telegraph"]}';
  invoke.mockResolvedValueOnce({ data: null, error: refused(409, body) });
  const result = await invokeFunction('link-legacy', {});
  // The unknown method "telegraph" is dropped, and Google comes before email whatever order the
  // server sent.
  expect(result).toMatchObject({ code: 'account_exists', methods: ['google', 'email'] });
  // An empty list leads to the reset message, but a list with only unknown methods is treated like
  // no list at all.
  expect([['google', 'email'], [], ['telegraph'], undefined].map(accountExistsMessageKey)).toEqual([
    'screens:login.accountExistsGoogleEmail',
    'screens:login.accountExistsReset',
    'screens:login.accountExistsV4',
    'screens:login.accountExistsV4',
  ]);
  expect(showsSignInBadge('apple', 'apple', ['google'])).toBe(false);
  expect(showsSignInBadge('apple', 'apple', [])).toBe(true);
  // An inherited property name must not pass for an error code.
  expect(errorMessageKey('toString')).toBeUndefined();
});
