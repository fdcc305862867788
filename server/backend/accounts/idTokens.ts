// ID tokens, by which Google, Apple and the app's older generation tell who somebody is.
import { createHash, verify, type KeyObject } from 'node:crypto';
import { APPLE_SERVICES_ID, GOOGLE_WEB_CLIENT_ID, OLDER_GENERATION_ID } from '@formats/signInClients';
import { Refusal } from './refusal.ts';

export const ISSUERS = {
  google: 'https://accounts.google.com',
  apple: 'https://appleid.apple.com',
  /** The issuer of tokens for accounts of the app's older generation. */
  older: `https://securetoken.google.com/${OLDER_GENERATION_ID}`,
} as const;

export type IdentityService = keyof typeof ISSUERS;

const AUDIENCES: Record<IdentityService, string> = {
  google: GOOGLE_WEB_CLIENT_ID,
  apple: APPLE_SERVICES_ID,
  older: OLDER_GENERATION_ID,
};

/** The functions that are needed of the services that issue ID tokens. */
export interface IdentityServices {
  publicKey(service: IdentityService): KeyObject;
  /** Exchanges an authorization code, which works only once, for the id of the user that it was issued to. */
  redeemCode(code: string): string | undefined;
}

/** Refuses every sign-in, for a server that no such service is connected to. */
export const NO_SERVICES: IdentityServices = {
  publicKey() {
    throw new Refusal(400, 'provider_disabled', 'Provider is not enabled');
  },
  redeemCode: () => undefined,
};

export interface Identity {
  sub: string;
  email: string;
  email_verified: boolean;
}

interface Claims extends Identity {
  iss: string;
  aud: string;
  exp: number;
  nonce?: string;
}

const read = <Part>(part: string): Part => JSON.parse(Buffer.from(part, 'base64url').toString()) as Part;

/** Checks an ID token and returns its claims. `nonce` is the app's own value, of which the token contains the hash. */
export function readIdToken(
  services: IdentityServices,
  service: IdentityService,
  token: string,
  { nonce = '', now }: { nonce?: string; now: number },
): Identity {
  const refuse = (reason: string) => new Refusal(400, 'bad_jwt', `Bad ID token: ${reason}`);
  const [header = '', payload = '', signature = '', ...more] = token.split('.');
  let claims: Claims;
  try {
    if (more.length || read<{ alg?: string }>(header).alg !== 'ES256') throw refuse('unknown form');
    claims = read(payload);
  } catch {
    throw refuse('unknown form');
  }
  const key = { key: services.publicKey(service), dsaEncoding: 'ieee-p1363' } as const;
  const isSigned = verify(
    'sha256',
    Buffer.from(`${header}.${payload}`),
    key,
    Buffer.from(signature, 'base64url'),
  );
  if (!isSigned || claims.iss !== ISSUERS[service]) throw refuse('not from the service');
  if (claims.aud !== AUDIENCES[service]) throw refuse('made out to another app');
  if (claims.exp * 1000 <= now) throw refuse('expired');
  const expected = nonce && createHash('sha256').update(nonce).digest('hex');
  if ((claims.nonce ?? '') !== expected) throw refuse('nonces differ');
  return claims;
}
