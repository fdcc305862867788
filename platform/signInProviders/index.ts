/**
 * Signing in with an account elsewhere. The real services only answer to apps that they know, so the server's desk
 * stands in for them: the user picks or types an address there, and gets a token signed for it. Where there is no desk,
 * every attempt fails.
 */
import { element, showDialog } from '@platform/dialog';
import { request } from '@platform/http';
import { keyValueStore } from '@platform/keyValue';
import styles from './signIn.css?inline';

export type Provider = 'google' | 'apple';

interface SignInToken {
  idToken: string;
  /** Proves once more, to the backend alone, that the user was there. */
  authorizationCode: string;
}

const DESK = '/desk/sign-in';
const NAMES: Record<Provider, string> = { google: 'Google', apple: 'Apple' };

export class ProviderUnavailableError extends Error {
  override name = 'ProviderUnavailableError';
}

async function ask(query: Record<string, string>): Promise<unknown> {
  const headers = { accept: 'application/json' };
  // The way to the desk leads nowhere from another machine.
  const answer = await request(`${DESK}?${new URLSearchParams(query)}`, { headers }).catch(() => undefined);
  if (!answer?.ok) throw new ProviderUnavailableError('There is nobody to sign in with');
  return answer.json();
}

const usedKey = (provider: Provider) => `signIn.${provider}`;

/** Nothing when the user changes their mind. The token bears the nonce, if one is given. */
export async function signInWith(
  provider: Provider,
  { clientId, nonce = '' }: { clientId: string; nonce?: string },
): Promise<SignInToken | undefined> {
  // Before anything is shown: nobody should type an address in vain.
  await ask({});
  const email = await chooseAccount(provider);
  if (!email) return undefined;
  const token = await ask({ provider, email, client: clientId, nonce });
  keyValueStore().set(usedKey(provider), email);
  return token as SignInToken;
}

async function chooseAccount(provider: Provider): Promise<string | undefined> {
  const title = `Sign in with ${NAMES[provider]}`;
  let chosen: string | undefined;
  await showDialog({
    label: title,
    styles,
    draw(close) {
      const field = element('input', {
        type: 'email',
        required: true,
        autocomplete: 'email',
        value: keyValueStore().getText(usedKey(provider)) ?? '',
      });
      const form = element(
        'form',
        {},
        element('h2', {}, title),
        element('p', {}, 'This stands in for the real service, and believes any address.'),
        element('label', {}, 'Email', field),
        element('button', { className: 'main' }, 'Continue'),
        element('button', { type: 'button', onclick: close }, 'Cancel'),
      );
      form.addEventListener('submit', (event) => {
        event.preventDefault();
        chosen = field.value.trim();
        close();
      });
      return [form];
    },
  });
  return chosen;
}

/** The next attempt begins without the account that was used here. */
export const forgetAccount = (provider: Provider): void => keyValueStore().remove(usedKey(provider));
