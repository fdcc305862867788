// The networks from which users have signed in to their accounts before: rate limits tell owners from strangers by
// them.
import type { Sender } from '../../http/sender.ts';
import type { Database } from '../database.ts';
import type { Secrets } from '../secrets.ts';

/** Phones change networks often, so only the latest ones are kept for each account. */
const MOST_KEPT = 30;

export class KnownNetworks {
  readonly #database: Database;
  readonly #secrets: Secrets;
  readonly #now: () => number;

  constructor(database: Database, secrets: Secrets, now: () => number) {
    this.#database = database;
    this.#secrets = secrets;
    this.#now = now;
  }

  async isKnown(email: string, { network }: Sender): Promise<boolean> {
    const { rows } = await this.#database.query(
      `select from auth.known_networks join auth.users on id = user_id where email = $1 and network = $2`,
      [email, this.#secrets.sign('network', network)],
    );
    return rows.length > 0;
  }

  /** Remembers the network of a successful sign-in. */
  async note(userId: string, { network }: Sender): Promise<void> {
    const values = [userId, this.#secrets.sign('network', network), new Date(this.#now())];
    await this.#database.transaction(async (transaction) => {
      const { affectedRows } = await transaction.query(
        `insert into auth.known_networks as known select id, $2, $3 from auth.users where id = $1
         on conflict (user_id, network) do update set seen_at = excluded.seen_at
         where known.seen_at < excluded.seen_at - interval '1 day'`,
        values,
      );
      if (!affectedRows) return;
      await transaction.query(
        `delete from auth.known_networks where user_id = $1 and network in (
           select network from auth.known_networks where user_id = $1 order by seen_at desc offset ${MOST_KEPT})`,
        [userId],
      );
    });
  }
}
