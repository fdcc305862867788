import type { SignedIn } from '../caller.ts';

/** Why a function refuses a call, with an error code that the app knows. */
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

/** Returns the user, and refuses callers who aren't signed in. */
export function signedIn(user: SignedIn | undefined): SignedIn {
  if (!user) throw new Refused('invalid_token', 401);
  return user;
}
