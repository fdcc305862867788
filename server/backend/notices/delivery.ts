// Brings notices to the devices that are listening. There is no service behind this server that could wake a phone, so
// a notice reaches those that have the app open, and nobody else.
import type { Database } from '../database.ts';

/** What a device is sent, in the form of a push message: its data are texts. */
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

const LOOK_EVERY = 2000;
/** What happens between people is looked for less often: it takes a few questions for each listener. */
const NEWS_EVERY = 30_000;
/** A notice that nobody was there for is no news later. */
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

  /** Hears of every notice to the token's user from now on; returns an unsubscribe function. */
  listen(token: string, listener: Listener): () => void {
    const ofToken = this.#listeners.get(token) ?? new Set();
    this.#listeners.set(token, ofToken.add(listener));
    this.#timer ??= setTimeout(() => void this.#look(), 0);
    return () => {
      ofToken.delete(listener);
      if (!ofToken.size && this.#listeners.get(token) === ofToken) this.#listeners.delete(token);
    };
  }

  /** Tells a user something, whatever they have heard of lately; false when nobody has the name. */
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

  async #look(): Promise<void> {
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
    this.#timer = goesOn ? setTimeout(() => void this.#look(), LOOK_EVERY) : undefined;
  }

  /** Notes for the listeners what has happened between people since a few minutes ago. */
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

/** Devices name their time zone themselves; one that nobody knows has no evening. */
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
