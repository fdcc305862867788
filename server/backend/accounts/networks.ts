// From where people sign in to their accounts.
import type { Database } from '../database.ts';
import type { Secrets } from '../secrets.ts';

/** Phones move about; the ones that were seen last count. */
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

  async isKnown(email: string, sender: string): Promise<boolean> {
    const { rows } = await this.#database.query(
      `select from auth.known_networks join auth.users on id = user_id where email = $1 and network = $2`,
      [email, this.#secrets.sign('network', sender)],
    );
    return rows.length > 0;
  }

  /** For whoever has just got a session. */
  async note(userId: string, sender: string): Promise<void> {
    const values = [userId, this.#secrets.sign('network', sender), new Date(this.#now())];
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

/**
 * What one customer of a provider may have to themselves: of the newer addresses that can be 65,536 networks, of which
 * `sender` names one.
 */
export const customerOf = (sender: string) =>
  sender.includes(':') ? sender.split(':', 3).join(':') : sender;
