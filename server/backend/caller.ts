// Who sends a request: the app's key lets anyone in as "anon", a user's access token as that user.
import type { Secrets } from './secrets.ts';

export type Caller = Anyone | SignedIn;

export interface Anyone {
  role: 'anon';
  claims: { role: 'anon' };
}

export interface SignedIn {
  role: 'authenticated';
  claims: UserClaims;
}

/** What an access token says of the signed-in user. */
export interface UserClaims {
  aud: 'authenticated';
  role: 'authenticated';
  /** The user's id. */
  sub: string;
  email: string;
  /** Empty for a user who is known by something else. */
  session_id: string;
  /** Seconds since the epoch. */
  iat: number;
  exp: number;
}

/** A user who is known by something else than a session, with the same rights. */
export const onBehalfOf = (userId: string): SignedIn => ({
  role: 'authenticated',
  claims: {
    aud: 'authenticated',
    role: 'authenticated',
    sub: userId,
    email: '',
    session_id: '',
    iat: 0,
    exp: 0,
  },
});

export class TokenRefused extends Error {
  override name = 'TokenRefused';
  constructor(readonly reason: keyof typeof REFUSALS) {
    super(REFUSALS[reason]);
  }
}

const REFUSALS = {
  malformed: 'JWT is malformed or has a wrong signature',
  expired: 'JWT expired',
  ended: 'JWT belongs to a session that has ended',
};

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

export class AccessTokens {
  readonly #secrets: Secrets;
  readonly #now: () => number;

  constructor(secrets: Secrets, now: () => number) {
    this.#secrets = secrets;
    this.#now = now;
  }

  write(claims: UserClaims): string {
    const text = `${HEADER}.${encode(claims)}`;
    return `${text}.${this.#secrets.sign('access token', text)}`;
  }

  read(token: string): UserClaims {
    const [header, payload, signature, ...more] = token.split('.');
    // Only the very header that write() puts first, so that no token chooses how it is checked.
    const isOurs = header === HEADER && payload && signature && !more.length;
    if (!isOurs || !this.#secrets.isSigned('access token', `${header}.${payload}`, signature)) {
      throw new TokenRefused('malformed');
    }
    const claims: UserClaims = JSON.parse(Buffer.from(payload, 'base64url').toString());
    if (claims.exp * 1000 <= this.#now()) throw new TokenRefused('expired');
    return claims;
  }
}

function encode(value: object) {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

/** The token that a request carries beside the app's key, if it carries one. */
export function bearerToken(request: Request, key: string): string | undefined {
  const token = /^Bearer +(\S+)$/i.exec(request.headers.get('authorization') ?? '')?.[1];
  return token === key ? undefined : token;
}

/**
 * Whoever sends the request; throws TokenRefused for a token that doesn't hold. Whether its session still stands only the
 * database knows, which refuses to work for one that has ended.
 */
export function callerOf(request: Request, key: string, tokens: AccessTokens): Caller {
  const token = bearerToken(request, key);
  return token
    ? { role: 'authenticated', claims: tokens.read(token) }
    : { role: 'anon', claims: { role: 'anon' } };
}
