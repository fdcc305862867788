// The stand-in for the app's hosted backend: accounts, tables and procedures, stored files, functions. It answers what
// the hosted service's public client asks for the app, in the same forms; the app can't tell the two apart.
// A new table or procedure is a migration in sql/, a new function a module in functions/.
import { join } from 'node:path';
import { checkKey } from '../apiKey.ts';
import type { CardService } from '../catalog/index.ts';
import { completed } from '../http/body.ts';
import { failure } from '../http/handler.ts';
import type { Service } from '../service.ts';
import { Accounts, type Mail } from './accounts/accounts.ts';
import { Codes } from './accounts/codes.ts';
import { EmailChanges } from './accounts/emailChange.ts';
import { NO_SERVICES, type IdentityServices } from './accounts/idTokens.ts';
import { Limits } from './accounts/limits.ts';
import { KnownNetworks } from './accounts/networks.ts';
import { answerAccounts } from './accounts/requests.ts';
import { Sessions } from './accounts/sessions.ts';
import { SocialSignIn } from './accounts/socialSignIn.ts';
import { AccessTokens, bearerToken, TokenRefused } from './caller.ts';
import { Community } from './community/index.ts';
import { STATISTICS_PATH } from './community/statistics.ts';
import { openDatabase } from './database.ts';
import { answerFunctions } from './functions/index.ts';
import { Messages } from './messages.ts';
import { Delivery } from './notices/delivery.ts';
import { answerPush } from './notices/requests.ts';
import { OlderAccounts } from './older/index.ts';
import { OutOfReach } from './outOfReach.ts';
import { answerTables } from './rest/requests.ts';
import { readSchema } from './rest/schema.ts';
import { SETTINGS } from '../settings.js';
import { openSecrets } from './secrets.ts';
import { Shares } from './shares.ts';
import { openFiles } from './storage/files.ts';
import { answerStorage } from './storage/requests.ts';

export type { Mail };

export interface BackendOptions {
  /** The folder that keeps everything, for this backend alone. */
  data: string;
  /** Of a Postgres elsewhere, in place of the one that lies in the folder. */
  databaseUrl?: string;
  /** The publishable key that the app's requests carry. */
  key: string;
  say(progress: string): void;
  /** Both throw OutOfReach when the mail server is. */
  reachMail(): Promise<void>;
  sendMail(mail: Mail): Promise<void>;
  /** Where users' messages go. */
  supportEmail?: string;
  /** Asked of the card-data service, which prices everything. */
  worthByDay: CardService['worthByDay'];
  appraise: CardService['appraise'];
  collectibles: CardService['collectibles'];
  placesOf: CardService['placesOf'];
  portrait: CardService['portrait'];
  quotes: CardService['quotes'];
  movers: CardService['movers'];
  /** Whether made-up collectors keep the first real one company. */
  isPopulated?: boolean;
  /** Milliseconds since the epoch, for codes and sessions. */
  now?(): number;
  /** Elsewhere, where people have accounts that they sign in with. */
  services?: IdentityServices;
}

export interface Backend extends Service {
  olderAccounts: OlderAccounts;
  community: Community;
  notices: Delivery;
}

/** What the backend answers. */
export const BACKEND_PATH = /^\/(auth|rest|storage|functions|push)\/v1\/(.*)$/s;

/** What somebody without an account sends: a message, or how the camera tools were used. */
const MOST_FROM_STRANGERS = 256 << 10;
/** Requests of one user that are worked at at once. More of them wait, and not those of others. */
const ALL_REQUESTS = { each: 4 };
/**
 * Rows that phones fetch to catch up are most of what the server does when many use it. Read two at a time they come hardly
 * later, and what somebody has just entered passes by them.
 */
const READS = { each: 1, all: 2 };
/** Questions that compare or price whole collections. */
const DEAR_QUESTIONS = { each: 1, all: 3 };
const DEAR = /^(rpc\/get_(watchlist_overlap|trade_matches|trade_summary)|get-portfolio-history)$/;

type Answer = (request: Request, path: string, query: URLSearchParams, sender: string) => Promise<Response>;

export async function openBackend({
  data,
  databaseUrl,
  key,
  say,
  reachMail,
  sendMail,
  supportEmail = SETTINGS.VARNELLE_SUPPORT_EMAIL.default,
  worthByDay,
  appraise,
  collectibles,
  placesOf,
  portrait,
  quotes,
  movers,
  isPopulated = false,
  now = Date.now,
  services = NO_SERVICES,
}: BackendOptions): Promise<Backend> {
  const database = await openDatabase({ folder: data, url: databaseUrl }, say);
  const secrets = await openSecrets(data, database);
  const tokens = new AccessTokens(secrets, now);
  const sessions = new Sessions(secrets, tokens, now);
  const limits = new Limits(database, now);
  const networks = new KnownNetworks(database, secrets, now);
  const codes = new Codes({ database, secrets, limits, networks, now });
  const accounts = new Accounts({
    database,
    codes,
    limits,
    networks,
    sessions,
    now,
    reachMail,
    sendMail,
  });
  const emailChanges = new EmailChanges({ database, codes, limits, sessions, now, sendMail });
  const socialSignIn = new SocialSignIn({ database, sessions, services, now });
  const older = new OlderAccounts({ database, limits, networks, sessions, services, placesOf, now });
  const delivery = new Delivery(database);
  const messages = new Messages({ database, limits, sendMail, supportEmail });
  const community = new Community(database, { appraise, collectibles, placesOf, portrait }, { isPopulated });
  let mending: Promise<void> | undefined;
  const files = await openFiles(join(data, database.files), database);
  const parts: Record<string, Answer> = {
    auth: answerAccounts({ accounts, emailChanges, socialSignIn, tokens, key }),
    rest: answerTables({ database, schema: await readSchema(database), limits, tokens, key }),
    storage: answerStorage({ database, files, tokens, key }),
    functions: answerFunctions({
      database,
      accounts,
      limits,
      older,
      services,
      files,
      messages,
      worthByDay,
      quotes,
      movers,
      tokens,
      key,
    }),
    push: answerPush(delivery),
  };
  const shares = new Shares(ALL_REQUESTS);
  const reads = new Shares(READS);
  const dearQuestions = new Shares(DEAR_QUESTIONS);
  return {
    community,
    start() {
      community.start();
      messages.deliver();
      mending = older.translateEarlierCopies().catch((error: Error) => console.error(error.stack));
    },
    olderAccounts: older,
    notices: delivery,
    async handle(request, sender = '') {
      const { pathname, searchParams } = new URL(request.url);
      const [, part = '', path = ''] = BACKEND_PATH.exec(decode(pathname)) ?? [];
      const answer = parts[part];
      if (!answer) return Response.json({ message: 'Not found' }, { status: 404 });
      // Pictures are shown by their address alone.
      const isOpen = part === 'storage' && path.startsWith('object/public/');
      const refused = isOpen ? null : checkKey(request, key);
      if (refused) return refused;
      try {
        if (part === 'storage' && path.startsWith(STATISTICS_PATH))
          return await community.statistics.answer(path.slice(STATISTICS_PATH.length));
        const photo = part === 'storage' && (await community.portraits.answer(path));
        if (photo) return photo;
        const { user, isRefused } = userOf(request, key, tokens);
        return await shares.take(user, async () => {
          const whole = await completed(request, user === undefined ? MOST_FROM_STRANGERS : Infinity);
          // Whose token has expired is told that, whatever else may be wrong.
          if (!whole && !isRefused) return failure(413, 'The request is too large.');
          const work = () => answer(whole ?? withoutBody(request), path, searchParams, sender);
          const isRead = part === 'rest' && request.method === 'GET';
          const queue = isRead ? reads : DEAR.test(path) ? dearQuestions : undefined;
          const response = await (queue ? queue.take(user, work) : work());
          if (request.method !== 'GET') community.figures.heed();
          return response;
        });
      } catch (error) {
        if (request.signal.aborted) throw error;
        if (error instanceof OutOfReach) {
          console.error(error.message);
          return Response.json({ message: 'The service is out of order' }, { status: 503 });
        }
        if (isUnfit(error)) return failure(400, 'The request holds what nobody can store.');
        // Without the statement's values, which the database's errors carry along.
        console.error((error as Error).stack);
        return Response.json({ message: 'Internal server error' }, { status: 500 });
      }
    },
    async close() {
      delivery.close();
      await mending;
      await messages.close();
      await community.close();
      await database.close();
    },
  };
}

/** Texts with a zero character, which Postgres can't hold, and values that lie in one another without end. */
const isUnfit = (error: unknown) =>
  (error instanceof RangeError && error.message.includes('call stack')) ||
  ['22021', '22P05', '54001'].includes((error as { code?: string }).code ?? '');

/** A path that can't be decoded names nothing. */
function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}

/** The user by whose token a request comes. Whether the session still stands is asked later. */
function userOf(request: Request, key: string, tokens: AccessTokens): { user?: string; isRefused?: boolean } {
  const token = bearerToken(request, key);
  try {
    return { user: token && tokens.read(token).sub };
  } catch (error) {
    if (error instanceof TokenRefused) return { isRefused: true };
    throw error;
  }
}

const withoutBody = ({ url, method, headers }: Request) => new Request(url, { method, headers });
