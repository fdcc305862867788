// Requests under /functions/v1/. Each other module of this folder is one function: its file's name is the function's,
// and its default export answers the calls.
import { TokenRefused, callerOf, type AccessTokens, type SignedIn } from '../caller.ts';
import type { Accounts, Mail } from '../accounts/accounts.ts';
import type { CardService } from '../../catalog/index.ts';
import type { IdentityServices } from '../accounts/idTokens.ts';
import type { Database } from '../database.ts';
import type { OlderAccounts } from '../older/index.ts';
import type { Files } from '../storage/files.ts';

export interface Call {
  request: Request;
  /** The machine that it comes from, for what is limited by it. */
  sender: string;
  /** Who calls; nobody without a token that holds. */
  user: SignedIn | undefined;
  database: Database;
  accounts: Accounts;
  older: OlderAccounts;
  services: IdentityServices;
  files: Files;
  sendMail(mail: Mail): Promise<void>;
  /** Where messages to the makers go. */
  supportEmail: string;
  worthByDay: CardService['worthByDay'];
}

export type BackendFunction = (call: Call) => Promise<Response>;

interface Parts extends Omit<Call, 'request' | 'sender' | 'user'> {
  tokens: AccessTokens;
  key: string;
}

const FUNCTIONS = Object.fromEntries(
  Object.entries(
    import.meta.glob<BackendFunction>(['./*.ts', '!./index.ts', '!./*.test.ts'], {
      import: 'default',
      eager: true,
    }),
  ).map(([path, answer]) => [path.slice('./'.length, -'.ts'.length), answer]),
);

export function answerFunctions(
  { tokens, key, ...parts }: Parts,
  functions: Record<string, BackendFunction> = FUNCTIONS,
) {
  return async (request: Request, path: string, _: unknown, sender: string): Promise<Response> => {
    const answer = Object.hasOwn(functions, path) ? functions[path] : undefined;
    if (!answer) {
      return Response.json(
        { code: 'NOT_FOUND', message: 'Requested function was not found' },
        { status: 404 },
      );
    }
    return answer({ request, sender, user: userOf(request, key, tokens), ...parts });
  };
}

function userOf(request: Request, key: string, tokens: AccessTokens): SignedIn | undefined {
  try {
    const caller = callerOf(request, key, tokens);
    return caller.role === 'authenticated' ? caller : undefined;
  } catch (error) {
    if (error instanceof TokenRefused) return undefined;
    throw error;
  }
}
