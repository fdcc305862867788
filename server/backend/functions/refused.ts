import type { SignedIn } from '../caller.ts';

/** Why a function refuses, by the code that the app knows. */
export class Refused extends Error {
  override name = 'Refused';
  constructor(
    readonly code: string,
    readonly status: number,
    readonly details: object = {},
  ) {
    super(code);
  }
}

/** For a function that only users may call. */
export function signedIn(user: SignedIn | undefined): SignedIn {
  if (!user) throw new Refused('invalid_token', 401);
  return user;
}
