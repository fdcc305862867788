/*
 * Runs the real registration queue against a fake backend that records the name of each call and
 * answers when the test lets it. The tests change `backend.user` to sign out at a chosen moment,
 * then check which calls went out and that no registration is kept on the device.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';

/**
 * Hoisted because `vi.mock` factories are moved to the top of the file and read this object.
 */
const backend = vi.hoisted(() => ({
  user: 'ann' as string | null,
  calls: [] as string[],
  answer: Promise.resolve(),
}));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/push', () => ({ pushToken: () => 'token' }));
vi.mock('@app/services/profile', () => ({ sessionUserId: async () => backend.user }));
vi.mock('@app/lib/supabase', () => ({
  supabase: async () => ({
    async rpc(name: string) {
      backend.calls.push(name);
      await backend.answer;
      return { data: '2026-01-01', error: null, status: 200 };
    },
  }),
}));

const { keptRegistration, registerPushToken, retryPendingUnregister, unregisterPushToken } =
  await import('./registration');

test.each([
  ['and withdrew it', true],
  ['in another way', false],
])('a registration does not outlive the session of a user who left meanwhile %s', async (_, isWithdrawn) => {
  backend.user = 'ann';
  backend.calls.length = 0;
  let answer = () => {};
  backend.answer = new Promise((resolve) => (answer = resolve));
  const registering = registerPushToken();
  // The sign-out must come after the call has gone out; earlier, `register` would find no user and
  // send nothing.
  await expect.poll(() => backend.calls).toHaveLength(1);
  backend.user = null;
  const withdrawing = isWithdrawn && unregisterPushToken();
  answer();
  await Promise.all([registering, withdrawing]);
  // One withdrawal in both cases: `register` notices the changed user and withdraws by itself, and
  // a queued `unregisterPushToken` then finds nothing kept.
  expect(backend.calls).toEqual(['register_push_token', 'unregister_push_token']);
  expect(keptRegistration()).toBeUndefined();
});

test('a device whose sign-out had no network is withdrawn at the next start', async () => {
  backend.answer = Promise.resolve();
  backend.user = 'ann';
  await registerPushToken();
  backend.user = null;
  backend.calls.length = 0;
  retryPendingUnregister(false);
  await expect.poll(() => keptRegistration()).toBeUndefined();
  expect(backend.calls).toEqual(['unregister_push_token']);
});
