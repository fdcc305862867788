/**
 * A session that the app's older generation has left on the device. A browser never has one; the drawn phone can
 * simulate it. Its token comes from the server's desk, a developer console.
 */
import { device } from '@platform/device';
import { request } from '@platform/http';

export const olderSignIn = {
  /** The address of whoever is signed in. */
  get email(): string | undefined {
    return device.facts.olderSignIn || undefined;
  },

  /** Returns a token that proves this session to the backend. */
  async token(clientId: string): Promise<string> {
    const query = new URLSearchParams({ provider: 'older', email: this.email ?? '', client: clientId });
    const answer = await request(`/desk/sign-in?${query}`, {
      headers: { accept: 'application/json' },
      redirect: 'manual',
    });
    if (!answer.ok) throw new Error(`Nobody vouches for the older sign-in (${answer.status})`);
    return ((await answer.json()) as { idToken: string }).idToken;
  },

  forget(): void {
    device.change({ olderSignIn: undefined });
  },
};
