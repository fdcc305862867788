import '@app/testing/browser';
import { expect, test, vi } from 'vitest';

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

const { keptRegistration, registerPushToken, unregisterPushToken } = await import('./registration');

test('a registration that is answered late does not outlive the sign-out', async () => {
  let answer = () => {};
  backend.answer = new Promise((resolve) => (answer = resolve));
  const registering = registerPushToken();
  await vi.waitFor(() => expect(backend.calls).toHaveLength(1));
  backend.user = null;
  const withdrawing = unregisterPushToken();
  answer();
  await Promise.all([registering, withdrawing]);
  expect(backend.calls).toEqual(['register_push_token', 'unregister_push_token']);
  expect(keptRegistration()).toBeUndefined();
});
