/**
 * What the app's older generation left on the device: somebody who is still signed in there. A browser has none; the
 * drawn phone can have one, and the server's desk vouches for it.
 */
import { device } from '@platform/device';
import { request } from '@platform/http';

export const olderSignIn = {
  /** The address of whoever is signed in. */
  get email(): string | undefined {
    return device.facts.olderSignIn || undefined;
  },

  /** Proves it to the backend. */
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
