import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { logOut } from '@app/actions/loginActions';
import { markInteractiveSignIn } from '@app/lib/auth/interactiveSignIn';
import { endDeviceSession } from './deleteAccountFlow';
import { performLogout } from './logout';

const backend = vi.hoisted(() => ({
  session: null as object | null,
  failure: null as { name: string } | null,
}));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/push/registration', () => ({ unregisterPushToken: vi.fn() }));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
vi.mock('@app/lib/supabase', async (original) => ({
  ...(await original<typeof import('@app/lib/supabase')>()),
  forgetSession: async () => void (backend.session = null),
  supabase: async () => ({
    auth: {
      getSession: async () => ({ data: { session: backend.session }, error: null }),
      async signOut() {
        if (!backend.failure) backend.session = null;
        return { error: backend.failure };
      },
    },
  }),
}));

beforeEach(() => void (backend.session = {}));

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

test('whoever signs in next does not find the former user’s Google account', async () => {
  backend.failure = null;
  const values = keyValueStore();
  values.set('signIn.google', 'ann@example.com');
  await performLogout(vi.fn());
  await vi.waitFor(() => expect(values.getText('signIn.google')).toBeNull());
});

test('leaves a new sign-in alone that began meanwhile', async () => {
  const dispatch = vi.fn();
  const leaving = performLogout(dispatch);
  markInteractiveSignIn();
  expect(await leaving).toBe(true);
  expect(dispatch).not.toHaveBeenCalled();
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
