// Requests under /functions/v1/. Each other module of this folder but refused.ts is one function: its file's name is the
// function's, and its default export answers the calls.
import type { FairQueue } from '../../fairQueue.ts';
import type { Sender } from '../../http/sender.ts';
import { TokenRefused, callerOf, type AccessTokens, type SignedIn } from '../caller.ts';
import type { Accounts } from '../accounts/accounts.ts';
import type { CardService } from '../../catalog/index.ts';
import type { IdentityServices } from '../accounts/idTokens.ts';
import type { RateLimits } from '../accounts/rateLimits.ts';
import type { Database } from '../database.ts';
import type { Messages } from '../messages.ts';
import type { OlderAccounts } from '../older/index.ts';
import type { Files } from '../storage/files.ts';
import { Refused } from './refused.ts';

export interface Call {
  /** The JSON body; an empty object if it can't be parsed. */
  body: Record<string, unknown>;
  /** For rate limits. */
  sender: Sender;
  /** The request's Accept-Language header. */
  languages: string | null;
  /** The signed-in caller; undefined without a valid access token. */
  user: SignedIn | undefined;
  database: Database;
  accounts: Accounts;
  limits: RateLimits;
  older: OlderAccounts;
  services: IdentityServices;
  files: Files;
  /** Sends messages to the app's makers. */
  messages: Messages;
  /** For what prices whole collections. */
  expensive: FairQueue;
  worthByDay: CardService['worthByDay'];
  quotes: CardService['quotes'];
  movers: CardService['movers'];
}

/** One function of the backend. It returns the JSON answer or throws Refused. */
export type BackendFunction = (call: Call) => Promise<object>;

interface Parts extends Omit<Call, 'body' | 'sender' | 'languages' | 'user'> {
  tokens: AccessTokens;
  key: string;
}

const FUNCTIONS = Object.fromEntries(
  Object.entries(
    import.meta.glob<BackendFunction>(['./*.ts', '!./index.ts', '!./refused.ts', '!./*.test.ts'], {
      import: 'default',
      eager: true,
    }),
  ).map(([path, answer]) => [path.slice('./'.length, -'.ts'.length), answer]),
);

export function answerFunctions(
  { tokens, key, ...parts }: Parts,
  functions: Record<string, BackendFunction> = FUNCTIONS,
) {
  const userOf = async (request: Request): Promise<SignedIn | undefined> => {
    try {
      const caller = callerOf(request, key, tokens);
      if (caller.role === 'anon') return undefined;
      // An empty transaction with the caller's rights, which fails if the session has ended: a function may work with
      // the owner's rights afterwards.
      await parts.database.as(caller, async () => {});
      return caller;
    } catch (error) {
      if (error instanceof TokenRefused) return undefined;
      throw error;
    }
  };

  return async (request: Request, path: string, _: unknown, sender: Sender): Promise<Response> => {
    const answer = Object.hasOwn(functions, path) ? functions[path] : undefined;
    if (!answer) {
      return Response.json(
        { code: 'NOT_FOUND', message: 'Requested function was not found' },
        { status: 404 },
      );
    }
    const user = await userOf(request);
    const languages = request.headers.get('accept-language');
    const body = ((await request.json().catch(() => null)) ?? {}) as Record<string, unknown>;
    try {
      return Response.json(await answer({ body, sender, languages, user, ...parts }));
    } catch (error) {
      const refused = error instanceof TokenRefused ? new Refused('invalid_token', 401) : error;
      if (!(refused instanceof Refused)) throw error;
      return Response.json({ error: refused.code, ...refused.details }, { status: refused.status });
    }
  };
}
