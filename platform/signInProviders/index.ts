/**
 * Signing in with an account of Google or Apple. The real services only work with registered apps, so the server's
 * desk, a developer console, stands in for them: the user picks or types any address and gets a signed token. Where the
 * desk can't be reached, every attempt fails.
 */
import { element, showDialog } from '@platform/dialog';
import { request } from '@platform/http';
import { keyValueStore } from '@platform/keyValue';
import styles from './signIn.css?inline';

type Provider = 'google' | 'apple';

interface SignInToken {
  idToken: string;
  /** Proves once more, to the backend alone, that the user was there. */
  authorizationCode: string;
}

const DESK = '/desk/sign-in';
const NAMES: Record<Provider, string> = { google: 'Google', apple: 'Apple' };

class ProviderUnavailableError extends Error {
  override name = 'ProviderUnavailableError';
}

async function ask(query: Record<string, string>): Promise<unknown> {
  const headers = { accept: 'application/json' };
  // The app's server redirects to the desk, which only answers on its own machine.
  const answer = await request(`${DESK}?${new URLSearchParams(query)}`, { headers }).catch(() => undefined);
  if (!answer?.ok) throw new ProviderUnavailableError('There is nobody to sign in with');
  return answer.json();
}

const usedKey = (provider: Provider) => `signIn.${provider}`;

/** Signs in and returns the token, which contains the nonce; undefined if the user cancels. */
export async function signInWith(
  provider: Provider,
  { clientId, nonce = '' }: { clientId: string; nonce?: string },
): Promise<SignInToken | undefined> {
  // Asks the desk before showing anything, so that nobody types an address in vain.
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
