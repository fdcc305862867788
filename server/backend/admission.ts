// Decides when a request is answered, so that no caller can halt the server for the others:
//
// 1. Its body is read. A phone that never finishes a small one holds up nobody. Large ones are only taken from an account
//    whose session stands, and few at once.
// 2. It waits for a place of its account, or of its sender if it has none. An account's place stays taken until the
//    answer has been read, so that one account never has more than a few answers in the memory.
// 3. What reads or changes tables waits for a place that everybody shares, and leaves it as soon as it is done.
//
// Callers get these places in turn, and so do the sessions of an account: one that has ended can't keep out the owner.
import { FairQueue, type Who } from '../fairQueue.ts';
import { bufferBody } from '../http/body.ts';
import { failure } from '../http/handler.ts';
import { namesOf, type Sender } from '../http/sender.ts';
import { bearerToken, callerOf, TokenRefused, type AccessTokens, type UserClaims } from './caller.ts';
import type { Database } from './database.ts';

/** The largest body in bytes without an account. Only a message or a report of the camera tools is sent that way. */
const SMALL = 256 << 10;
/** How many requests with such bodies may wait for a place. Nobody but a flood comes near it, and it has to give way. */
const WAITING = 500;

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
  readonly #largeBodies = new FairQueue({ each: 2 });
  readonly #accounts = new FairQueue({ each: 4, waiting: WAITING });
  readonly #strangers = new FairQueue({ each: 32, waiting: WAITING });
  /** Widgets may wait long for a large collection, and must not hold up who signs in behind the same address. */
  readonly #widgets = new FairQueue({ each: 32, waiting: WAITING });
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
    const caller = this.#callerOf(request);
    const who: Who = caller ? [caller.sub, caller.session_id] : namesOf(sender);
    const shared = this.#sharedBy(part, path, request.method);
    const work = (admitted: Request) => async () => {
      // Nobody waits any more for the answer to a client that is gone.
      request.signal.throwIfAborted();
      return shared ? shared.run(who, () => answer(admitted)) : answer(admitted);
    };

    if (caller && !isSmall(request) && (await this.#stands(caller))) {
      return this.#largeBodies.run(who, async () => {
        const whole = await bufferBody(request, Infinity);
        return whole ? this.#accounts.run(who, work(whole), sender.hasRead) : tooLarge();
      });
    }
    const whole = await bufferBody(request, SMALL);
    // A token that no longer holds is reported before the size of the request, so that the app refreshes it.
    if (!whole && !bearerToken(request, this.#parts.key)) return tooLarge();
    const { url, method, headers } = request;
    const admitted = whole ?? new Request(url, { method, headers });
    if (caller) return this.#accounts.run(who, work(admitted), sender.hasRead);
    return (path === 'get-widget-data' ? this.#widgets : this.#strangers).run(who, work(admitted));
  }

  #sharedBy(part: string, path: string, method: string): FairQueue | undefined {
    if (EXPENSIVE.test(path)) return this.expensive;
    const isRead = method === 'GET' || method === 'HEAD';
    if (part === 'rest') return isRead ? this.#reads : this.#changes;
    return part === 'storage' && !isRead ? this.#changes : undefined;
  }

  /** Who has signed in, as far as the access token tells: its session may have ended. */
  #callerOf(request: Request): UserClaims | undefined {
    const { tokens, key } = this.#parts;
    try {
      const caller = callerOf(request, key, tokens);
      return caller.role === 'authenticated' ? caller.claims : undefined;
    } catch (error) {
      if (error instanceof TokenRefused) return undefined;
      throw error;
    }
  }

  async #stands({ session_id, sub }: UserClaims): Promise<boolean> {
    const { rows } = await this.#parts.database.query(
      'select from auth.sessions where id = $1 and user_id = $2',
      [session_id, sub],
    );
    return rows.length > 0;
  }
}

/** A body whose length isn't told may be of any size. */
const isSmall = ({ body, headers }: Request) =>
  !body || Number(headers.get('content-length') ?? Infinity) <= SMALL;

const tooLarge = () => failure(413, 'The request is too large.');
