// Sessions: an access token for an hour, and a chain of refresh tokens, each of which is good for the next one.
import type { AccessTokens, UserClaims } from '../caller.ts';
import type { Transaction } from '../database.ts';
import type { Secrets } from '../secrets.ts';
import { Refusal } from './refusal.ts';
import { readUser, type User } from './users.ts';

const ACCESS_SECONDS = 3600;
/** Within this time an older refresh token is taken for a request that crossed another one, not for a theft. */
const GRACE = 10_000;

export interface Session {
  access_token: string;
  token_type: 'bearer';
  /**
   * Seconds from now. A time of day would be the server's, and a phone whose clock differs would refresh too late or all
   * the time.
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

  /** `byRecovery`: by a code for a forgotten password. */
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

  /** Answers null for a token that was used before; its session has then ended, since either copy may be stolen. */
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
    // One step behind, the answer to the last refresh never arrived: whoever asks gets the same token again.
    if (behind === 1 || this.#now() - session.refreshed_at.getTime() <= GRACE) {
      return this.#session(transaction, session);
    }
    await transaction.query('delete from auth.sessions where id = $1', [id]);
    return null;
  }

  /** Whoever ends more than this one wants nobody else to look any more, not even by a widget. */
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
