// Delivers notifications to devices that have the app open. There is no push service behind this server that could wake
// a phone, so nobody else gets them.
import type { Database } from '../database.ts';

/** A notification in the form of a push message, whose data are texts only. */
export interface Message {
  notification: { title: string; body: string };
  data: { type: string; screen: string; params: string };
}

export interface Notice {
  kind: string;
  title: string;
  body: string;
  screen: string;
}

type Listener = (message: Message) => void;

const POLL_EVERY = 2000;
/** How often news of friends are looked for: more seldom, since that takes several queries for every listener. */
const NEWS_EVERY = 30_000;
/** Notifications that nobody could receive expire after this time. */
const FRESH = '5 minutes';

interface Due {
  token: string;
  title: string;
  body: string;
  kind: string;
  screen: string;
  params: unknown;
}

export class Delivery {
  readonly #database: Database;
  readonly #listeners = new Map<string, Set<Listener>>();
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isClosed = false;
  #nextNews = 0;

  constructor(database: Database) {
    this.#database = database;
  }

  /** Calls the listener for every notification to the user of the push token; returns an unsubscribe function. */
  listen(token: string, listener: Listener): () => void {
    const ofToken = this.#listeners.get(token) ?? new Set();
    this.#listeners.set(token, ofToken.add(listener));
    this.#timer ??= setTimeout(() => void this.#poll(), 0);
    return () => {
      ofToken.delete(listener);
      if (!ofToken.size && this.#listeners.get(token) === ofToken) this.#listeners.delete(token);
    };
  }

  /** Sends a notification at once, however many the user has had lately; returns false when no user has that name. */
  async tell(username: string, { kind, title, body, screen }: Notice): Promise<boolean> {
    const { rows } = await this.#database.query(
      `insert into private.notices (user_id, kind, title, body, screen, params)
       select id, $2, $3, $4, $5, '{}' from public.users where lower(username) = lower($1) returning id`,
      [username, kind, title, body, screen],
    );
    return rows.length > 0;
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#timer);
    this.#listeners.clear();
  }

  async #poll(): Promise<void> {
    try {
      if (Date.now() >= this.#nextNews) {
        this.#nextNews = Date.now() + NEWS_EVERY;
        await this.noteNews();
      }
      for (const { token, title, body, kind, screen, params } of await this.#takeDue()) {
        const data = { type: kind, screen, params: JSON.stringify(params) };
        for (const listener of [...(this.#listeners.get(token) ?? [])])
          listener({ notification: { title, body }, data });
      }
    } catch (error) {
      if (!this.#isClosed) console.error((error as Error).stack);
    }
    const goesOn = !this.#isClosed && this.#listeners.size > 0;
    this.#timer = goesOn ? setTimeout(() => void this.#poll(), POLL_EVERY) : undefined;
  }

  /** Creates notifications about what friends have done lately, for the users of connected devices. */
  async noteNews(now = new Date()): Promise<void> {
    const tokens = [...this.#listeners.keys()];
    const { rows } = await this.#database.query<{ timezone: string | null }>(
      'select distinct timezone from public.push_tokens where token = any($1)',
      [tokens],
    );
    const evenings = rows
      .map(({ timezone }) => timezone)
      .filter((zone) => zone && isSundayEvening(now, zone));
    await this.#database.query('select private.tell_news($1, $2)', [tokens, evenings]);
  }

  async #takeDue(): Promise<Due[]> {
    const { rows } = await this.#database.query<Due>(
      `with due as (
         update private.notices set sent_at = clock_timestamp()
         where sent_at is null and created_at > clock_timestamp() - interval '${FRESH}'
           and user_id in (select user_id from public.push_tokens where token = any($1))
         returning *
       )
       select token, title, body, kind, screen, params from due join public.push_tokens using (user_id)
       where token = any($1) order by due.id`,
      [[...this.#listeners.keys()]],
    );
    return rows;
  }
}

/**
 * Whether it is Sunday evening in the device's time zone, when weekly summaries are sent. False for an unknown zone.
 */
function isSundayEvening(now: Date, timeZone: string): boolean {
  try {
    const parts = new Intl.DateTimeFormat('en-US', {
      timeZone,
      weekday: 'short',
      hour: '2-digit',
      hourCycle: 'h23',
    });
    const [day, hour] = parts.format(now).split(', ');
    return day === 'Sun' && Number(hour) >= 18;
  } catch {
    return false;
  }
}
