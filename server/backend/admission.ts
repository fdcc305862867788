// Decides when a request is answered, so that no caller can halt the server for the others. In this order:
//
// - With an account: signature, session, a place of the account's own, body. That place stays taken until the answer has
//   been read, so that one account never has more than a few large bodies and answers in the memory.
// - Without one: body, which is small, and a place of the sender's. A phone that never finishes its body takes no place,
//   and so doesn't block all others behind its address.
//
// Then whatever reads or changes tables waits for a place that everybody shares, and leaves it as soon as it is done.
import { FairQueue, type Who } from '../fairQueue.ts';
import { bufferBody } from '../http/body.ts';
import { failure } from '../http/handler.ts';
import { namesOf, type Sender } from '../http/sender.ts';
import { bearerToken, TokenRefused, type AccessTokens } from './caller.ts';
import type { Database } from './database.ts';

/** The largest body in bytes without a session. Only a message or a report of the camera tools is sent that way. */
const MOST_FROM_STRANGERS = 256 << 10;

/** What compares or prices whole collections. */
const EXPENSIVE = /^(rpc\/get_(watchlist_overlap|trade_matches|trade_summary)|get-portfolio-history)$/;

interface Asked {
  request: Request;
  /** The part of the backend that answers, such as "rest", and the path within it. */
  part: string;
  path: string;
  sender: Sender;
}

interface Parts {
  database: Database;
  tokens: AccessTokens;
  key: string;
}

export class Admission {
  readonly #parts: Parts;
  readonly #accounts = new FairQueue({ each: 4 });
  readonly #strangers = new FairQueue({ each: 32, waiting: 500 });
  /** Widgets may wait long for a large collection, and must not hold up who signs in behind the same address. */
  readonly #widgets = new FairQueue({ each: 32, waiting: 500 });
  /** The places for all callers. On PostgreSQL they leave three connections of 20 for sessions and sign-ins. */
  readonly #changes: FairQueue;
  /**
   * When many phones sync, most requests are reads. Two at a time are hardly slower than all at once, and leave room for
   * changes.
   */
  readonly #reads = new FairQueue({ each: 1, total: 2, slow: 1 });
  readonly expensive = new FairQueue({ each: 1, total: 3, slow: 2 });

  constructor(parts: Parts) {
    this.#parts = parts;
    // The embedded database does one thing at a time. Whatever waits within it no longer takes turns.
    this.#changes = new FairQueue(
      parts.database.isShared ? { each: 4, total: 12, slow: 6 } : { each: 1, total: 2, slow: 1 },
    );
  }

  /** Calls `answer` when it is the request's turn, with its whole body. */
  async admit({ request, part, path, sender }: Asked, answer: (request: Request) => Promise<Response>) {
    const { user, isRefused } = await this.#userOf(request);
    const who: Who = user ? [user] : namesOf(sender);
    const shared = this.#sharedBy(part, path, request.method);

    const readBody = () => bufferBody(request, user ? Infinity : MOST_FROM_STRANGERS);
    const work = async (whole: Request | undefined) => {
      // A token that no longer holds is reported before the size of the request, so that the app refreshes it.
      if (!whole && !isRefused) return failure(413, 'The request is too large.');
      // Nobody waits any more for the answer to a client that is gone.
      request.signal.throwIfAborted();
      const { url, method, headers } = request;
      const admitted = whole ?? new Request(url, { method, headers });
      return shared ? shared.run(who, () => answer(admitted)) : answer(admitted);
    };

    if (user) return this.#accounts.run(who, async () => work(await readBody()), sender.hasRead);
    const whole = await readBody();
    const own = path === 'get-widget-data' ? this.#widgets : this.#strangers;
    return own.run(who, () => work(whole));
  }

  #sharedBy(part: string, path: string, method: string): FairQueue | undefined {
    if (EXPENSIVE.test(path)) return this.expensive;
    const isRead = method === 'GET' || method === 'HEAD';
    if (part === 'rest') return isRead ? this.#reads : this.#changes;
    return part === 'storage' && !isRead ? this.#changes : undefined;
  }

  /** The user whose access token the request carries, unless the token or its session has ended. */
  async #userOf(request: Request): Promise<{ user?: string; isRefused?: boolean }> {
    const { database, tokens, key } = this.#parts;
    const token = bearerToken(request, key);
    if (!token) return {};
    try {
      const { sub, session_id } = tokens.read(token);
      const { rows } = await database.query('select from auth.sessions where id = $1 and user_id = $2', [
        session_id,
        sub,
      ]);
      return rows.length ? { user: sub } : { isRefused: true };
    } catch (error) {
      if (error instanceof TokenRefused) return { isRefused: true };
      throw error;
    }
  }
}
