import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { keyValueStore } from '@platform/keyValue';
import { olderSignIn } from '@platform/olderSignIn';
import { logOut } from '@app/actions/loginActions';
import { markInteractiveSignIn } from '@app/lib/auth/interactiveSignIn';
import { setPendingIdentity, takePendingIdentity } from '@app/lib/auth/pendingIdentity';
import { unregisterPushToken } from '@app/lib/push/registration';
import { endDeviceSession } from './deleteAccountFlow';
import { performLogout } from './logout';

const backend = vi.hoisted(() => ({
  session: null as object | null,
  failure: null as { name: string } | null,
  /** Is told of each step that takes a while. */
  onStep: (() => {}) as (step: string) => void,
}));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/push/registration', () => ({ unregisterPushToken: vi.fn() }));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
vi.mock('@app/lib/supabase', async (original) => ({
  ...(await original<typeof import('@app/lib/supabase')>()),
  forgetSession: async () => {
    backend.session = null;
    backend.onStep('forget');
  },
  supabase: async () => ({
    auth: {
      getSession: async () => ({ data: { session: backend.session }, error: null }),
      async signOut() {
        if (!backend.failure) backend.session = null;
        backend.onStep('sign out');
        return { error: backend.failure };
      },
    },
  }),
}));

beforeEach(() => {
  backend.session = {};
  backend.onStep = () => {};
});

test.each<[string, string | null, boolean]>([
  ['ends the session on both sides', null, true],
  ['changes nothing while the backend is out of reach', 'AuthRetryableFetchError', false],
  ['ends the session on the device when the backend fails to', 'AuthApiError', true],
])('%s', async (_, name, isSignedOut) => {
  backend.failure = name ? { name } : null;
  const dispatch = vi.fn();
  expect(await performLogout(dispatch)).toBe(isSignedOut);
  expect(dispatch.mock.calls).toEqual(isSignedOut ? [[logOut()]] : []);
  expect(backend.session === null).toBe(isSignedOut);
});

test('whoever signs in next finds nothing of the former user', async () => {
  backend.failure = null;
  const values = keyValueStore();
  values.set('signIn.google', 'ann@example.com');
  device.change({ olderSignIn: 'ann@example.com' });
  setPendingIdentity({ provider: 'google', idToken: 'of Ann' });
  await performLogout(vi.fn());
  expect(unregisterPushToken).toHaveBeenCalled();
  expect(takePendingIdentity()).toBeUndefined();
  expect(olderSignIn.email).toBeUndefined();
  await expect.poll(() => values.getText('signIn.google')).toBeNull();
});

test.each([
  ['at once', ''],
  ['while the backend ends the session', 'sign out'],
  ['while the device forgets a session that the backend could not end', 'forget'],
])('leaves a new sign-in alone that began %s', async (_, moment) => {
  backend.failure = moment === 'forget' ? { name: 'AuthApiError' } : null;
  backend.onStep = (step) => step === moment && markInteractiveSignIn();
  const dispatch = vi.fn();
  const leaving = performLogout(dispatch);
  if (!moment) markInteractiveSignIn();
  expect(await leaving).toBe(true);
  expect(dispatch).not.toHaveBeenCalled();
  // The session may already be the new user's.
  if (!moment) expect(backend.session).not.toBeNull();
});

test('after a deletion the app signs out by itself when the backend is silent', async () => {
  const logOutLocally = vi.fn();
  const parts = { logout: () => new Promise<boolean>(() => {}), logOutLocally, recordError: vi.fn() };
  const ending = endDeviceSession(parts, 1);
  markInteractiveSignIn();
  await ending;
  expect(logOutLocally).not.toHaveBeenCalled();
  await endDeviceSession(parts, 1);
  expect(logOutLocally).toHaveBeenCalledOnce();
});
