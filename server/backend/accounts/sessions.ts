// Sessions. Each has access tokens, which are valid for an hour, and refresh tokens, each of which works once and is
// replaced by the next (refresh token rotation).
import type { AccessTokens, UserClaims } from '../caller.ts';
import type { Transaction } from '../database.ts';
import type { Secrets } from '../secrets.ts';
import { Refusal } from './refusal.ts';
import { readUser, type User } from './users.ts';

const ACCESS_SECONDS = 3600;
/** How long a used refresh token still works. Two requests that refresh at the same moment are a race, not a theft. */
const GRACE = 10_000;

export interface Session {
  access_token: string;
  token_type: 'bearer';
  /**
   * Seconds from now, not a time of day: on a phone whose clock is wrong, that would refresh too late or all the time.
   */
  expires_in: number;
  refresh_token: string;
  user: User;
}

interface SessionRow {
  id: string;
  user_id: string;
  refresh_token_counter: number;
  refreshed_at: Date;
}

export class Sessions {
  readonly #secrets: Secrets;
  readonly #tokens: AccessTokens;
  readonly #now: () => number;

  constructor(secrets: Secrets, tokens: AccessTokens, now: () => number) {
    this.#secrets = secrets;
    this.#tokens = tokens;
    this.#now = now;
  }

  /** Starts a session. `byRecovery` tells that it was opened with a code for a forgotten password. */
  async start(transaction: Transaction, userId: string, byRecovery = false): Promise<Session> {
    const now = new Date(this.#now());
    await transaction.query('update auth.users set last_sign_in_at = $2 where id = $1', [userId, now]);
    await transaction.query(
      `update auth.identities set last_sign_in_at = $2 where user_id = $1 and provider = 'email'`,
      [userId, now],
    );
    const { rows } = await transaction.query<SessionRow>(
      `insert into auth.sessions (user_id, refreshed_at, created_at, by_recovery) values ($1, $2, $2, $3)
       returning *`,
      [userId, now, byRecovery],
    );
    return this.#session(transaction, rows[0]!);
  }

  /**
   * Exchanges a refresh token for a new session. A token that was used before may be stolen: then the session ends and
   * this returns null.
   */
  async refresh(transaction: Transaction, refreshToken: string): Promise<Session | null> {
    const [id = '', counter = '', signature = ''] = refreshToken.split('.');
    const { rows } = this.#secrets.isSigned('refresh token', `${id}.${counter}`, signature)
      ? await transaction.query<SessionRow>('select * from auth.sessions where id = $1', [id])
      : { rows: [] };
    const session = rows[0];
    if (!session) {
      throw new Refusal(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    }
    const behind = session.refresh_token_counter - Number(counter);
    if (behind === 0) {
      const next = await transaction.query<SessionRow>(
        `update auth.sessions set refresh_token_counter = refresh_token_counter + 1, refreshed_at = $2
         where id = $1 returning *`,
        [id, new Date(this.#now())],
      );
      return this.#session(transaction, next.rows[0]!);
    }
    // When the token is just one step behind, the last answer may have been lost. The same new token is then sent
    // again.
    if (behind === 1 || this.#now() - session.refreshed_at.getTime() <= GRACE) {
      return this.#session(transaction, session);
    }
    await transaction.query('delete from auth.sessions where id = $1', [id]);
    return null;
  }

  /**
   * Ends sessions. Who signs out other devices too wants nobody else to see the account, so widgets lose their tokens
   * as well.
   */
  async end(transaction: Transaction, { sub, session_id }: UserClaims, scope: 'global' | 'local' | 'others') {
    if (scope !== 'local')
      await transaction.query('delete from public.widget_tokens where user_id = $1', [sub]);
    await transaction.query(
      `delete from auth.sessions where user_id = $1
       and case $3 when 'local' then id = $2 when 'others' then id <> $2 else true end`,
      [sub, session_id, scope],
    );
  }

  async #session(transaction: Transaction, row: SessionRow): Promise<Session> {
    const user = await readUser(transaction, row.user_id);
    const now = Math.floor(this.#now() / 1000);
    const claims: UserClaims = {
      aud: 'authenticated',
      role: 'authenticated',
      sub: user.id,
      email: user.email,
      session_id: row.id,
      iat: now,
      exp: now + ACCESS_SECONDS,
    };
    const numbered = `${row.id}.${row.refresh_token_counter}`;
    return {
      access_token: this.#tokens.write(claims),
      token_type: 'bearer',
      expires_in: ACCESS_SECONDS,
      refresh_token: `${numbered}.${this.#secrets.sign('refresh token', numbered)}`,
      user,
    };
  }
}
