// Messages from users to the app's makers. They are mailed from the same account as sign-in codes, so their number is
// limited: messages beyond the limit wait in the database and are mailed together.
import type { Mail } from './accounts/accounts.ts';
import { named, type RateLimits } from './accounts/rateLimits.ts';
import type { Sender } from '../http/sender.ts';
import type { Database } from './database.ts';

export interface Message {
  subject: string;
  text: string;
}

const MAILS = { kind: 'mails to the makers', most: 20, minutes: 60 };
const IN_ONE_MAIL = 100;
const NEXT_TRY = 10 * 60_000;

interface Parts {
  database: Database;
  limits: RateLimits;
  sendMail(mail: Mail): Promise<void>;
  /** The address that the messages are mailed to. */
  supportEmail: string;
}

export class Messages {
  readonly #parts: Parts;
  #delivery: Promise<void> | undefined;
  #timer: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Stores the message and starts the delivery. */
  async add({ subject, text }: Message, sender: Sender): Promise<void> {
    await this.#parts.database.query(
      'insert into private.messages (subject, text, sender) values ($1, $2, $3)',
      [subject, text, named(sender.customer)],
    );
    this.deliver();
  }

  /** Mails all stored messages, including those from before a restart. */
  deliver(): void {
    if (this.#isClosed) return;
    clearTimeout(this.#timer);
    this.#delivery = (this.#delivery ?? Promise.resolve())
      .then(() => this.#mailAll())
      .catch((error: Error) => {
        console.error(error.message);
        return false;
      })
      .then((isDone) => {
        if (!isDone && !this.#isClosed) this.#timer = setTimeout(() => this.deliver(), NEXT_TRY).unref();
      });
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    clearTimeout(this.#timer);
    await this.#delivery;
  }

  /** Returns false when the rate limit leaves some messages for later. */
  async #mailAll(): Promise<boolean> {
    const { database, limits, sendMail, supportEmail } = this.#parts;
    while (!this.#isClosed) {
      const { rows: waiting } = await database.query(
        'select from private.messages where taken_until < clock_timestamp() limit 1',
      );
      if (!waiting.length) return true;
      if (!(await limits.take(MAILS, 'all'))) return false;
      const { rows } = await database.query<Message & { id: number }>(
        `update private.messages set taken_until = clock_timestamp() + interval '5 minutes'
         where id in (select id from private.messages where taken_until < clock_timestamp()
           order by id limit ${IN_ONE_MAIL} for update skip locked)
         returning id, subject, text`,
      );
      if (!rows.length) continue;
      await sendMail({ to: supportEmail, ...together(rows) });
      await database.query('delete from private.messages where id = any($1)', [rows.map(({ id }) => id)]);
    }
    return false;
  }
}

const together = (messages: readonly Message[]): Message =>
  messages.length === 1
    ? { subject: messages[0]!.subject, text: messages[0]!.text }
    : {
        subject: `${messages.length} messages from the app`,
        text: messages.map(({ subject, text }) => `${subject}\n\n${text}`).join('\n\n* * *\n\n'),
      };
