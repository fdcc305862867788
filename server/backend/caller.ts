// Tells who sends a request: the app's key lets anyone in as "anon", a user's access token as that user.
import type { Secrets } from './secrets.ts';

export type Caller = Anyone | SignedIn;

interface Anyone {
  role: 'anon';
  claims: { role: 'anon' };
}

export interface SignedIn {
  role: 'authenticated';
  claims: UserClaims;
}

/** The claims in an access token. */
export interface UserClaims {
  aud: 'authenticated';
  role: 'authenticated';
  /** The user's id. */
  sub: string;
  email: string;
  /** Empty when the user was identified without a session, for example by a widget token. */
  session_id: string;
  /** Seconds since the epoch. */
  iat: number;
  exp: number;
}

/** A user who was identified without a session, for example by a widget token, and has the same rights. */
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
    // Accepts only the exact header that write() puts first, so that a token can't choose the algorithm that checks it.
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

/**
 * The access token of a request. Clients without one send the app's publishable key in its place, which doesn't count.
 */
export function bearerToken(request: Request, key: string): string | undefined {
  const token = /^Bearer +(\S+)$/i.exec(request.headers.get('authorization') ?? '')?.[1];
  return token === key ? undefined : token;
}

/**
 * The caller of a request. Throws TokenRefused for an access token that is expired or forged. Whether the token's
 * session has ended only the database knows, which refuses to work for it then.
 */
export function callerOf(request: Request, key: string, tokens: AccessTokens): Caller {
  const token = bearerToken(request, key);
  return token
    ? { role: 'authenticated', claims: tokens.read(token) }
    : { role: 'anon', claims: { role: 'anon' } };
}
