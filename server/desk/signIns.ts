// Stands in for the sign-in services of Google and Apple, which only work with registered apps. It believes whatever
// address it is given, so it belongs to the desk, which nobody but the developer can reach.
import { createHash, generateKeyPairSync, randomBytes, sign, type KeyObject } from 'node:crypto';
import { ISSUERS, type IdentityService, type IdentityServices } from '../backend/accounts/idTokens.ts';
import { checkAddress } from '../backend/accounts/accounts.ts';
import { html } from './html.ts';
import { Mistake, type DeskPage } from './page.ts';

/**
 * In seconds, as the times in a token are, while `CODE_LASTS` is compared with `Date.now()` and so
 * is in milliseconds: five minutes.
 */
const TOKEN_SECONDS = 3600;
const CODE_LASTS = 300_000;

/**
 * Looks at own keys, so that inherited names such as `constructor` don't pass as services.
 */
const isService = (name: string): name is IdentityService => Object.hasOwn(ISSUERS, name);
const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');

/**
 * Plays both parts of a sign-in: `signIn` issues a token and a code, then `publicKey` and
 * `redeemCode` let the backend check them. Both have to be asked of the same instance, since keys
 * and codes live in its memory alone.
 */
export class SignInDesk implements IdentityServices {
  readonly #keys = new Map<IdentityService, { publicKey: KeyObject; privateKey: KeyObject }>();
  readonly #codes = new Map<string, { subject: string; at: number }>();

  publicKey(service: IdentityService): KeyObject {
    return this.#keysOf(service).publicKey;
  }

  redeemCode(code: string): string | undefined {
    const known = this.#codes.get(code);
    // Deleted before its age is checked, so a code works at most once, and an expired one is gone
    // after the first try.
    this.#codes.delete(code);
    return known && Date.now() - known.at < CODE_LASTS ? known.subject : undefined;
  }

  /** `isProved` tells whether the service has seen that the address is the user's. */
  signIn(service: IdentityService, email: string, client: string, nonce: string, isProved = true) {
    // Derived from service and address, so the same person gets the same subject at every sign-in
    // without any stored accounts, and a different one at the other service.
    const subject = createHash('sha256').update(`${service} ${email}`).digest('hex').slice(0, 28);
    const iat = Math.floor(Date.now() / 1000);
    const claims = { iss: ISSUERS[service], aud: client, sub: subject, iat, exp: iat + TOKEN_SECONDS, email };
    // The signature covers exactly this text, so it must not be encoded again later. An empty
    // nonce adds no claim, because spreading an empty string adds nothing.
    const text = `${encode({ alg: 'ES256', typ: 'JWT' })}.${encode({ ...claims, email_verified: isProved, ...(nonce && { nonce }) })}`;
    // ES256 wants the two numbers of the signature side by side, 64 bytes in all. Node would
    // otherwise write them in DER, which token libraries reject.
    const key = { key: this.#keysOf(service).privateKey, dsaEncoding: 'ieee-p1363' } as const;
    const idToken = `${text}.${sign('sha256', Buffer.from(text), key).toString('base64url')}`;
    const authorizationCode = randomBytes(24).toString('base64url');
    this.#codes.set(authorizationCode, { subject, at: Date.now() });
    return { idToken, authorizationCode };
  }

  #keysOf(service: IdentityService) {
    // A pair is made when a service is first needed and then kept: a new one would make tokens
    // signed earlier fail their check.
    const keys = this.#keys.get(service) ?? generateKeyPairSync('ec', { namedCurve: 'P-256' });
    this.#keys.set(service, keys);
    return keys;
  }
}

export const signInPage = (desk: SignInDesk): DeskPage => ({
  title: 'Sign-ins',
  isForApp: true,
  // Showing this page with a known provider also signs in: each such request makes a new token and
  // a new code.
  async show(query) {
    const service = query.get('provider') ?? '';
    const body = html`<p>
      Stands in for Google and Apple. The app asks here by itself when somebody signs in with one of them, as
      long as it is open on this machine.
    </p>`;
    // Without a known provider the page just explains itself, and its data is empty.
    if (!isService(service)) return { data: {}, body };
    const email = checkAddress(query.get('email') ?? '');
    const client = query.get('client') ?? '';
    // The client becomes the token's audience, so an empty one is refused. `isProved` is left at
    // its default below, so tokens from this page call the address verified.
    if (!client) throw new Mistake('Nobody is named who asks.');
    return { data: desk.signIn(service, email, client, query.get('nonce') ?? ''), body };
  },
});
