// The app's backend: accounts, tables and procedures, stored files, functions. It speaks the protocol of a hosted
// service's public client, so that service could take its place (ARCHITECTURE.md tells how). A new table or procedure is
// a migration in sql/, a new function a module in functions/.
import { join } from 'node:path';
import { checkKey } from '../apiKey.ts';
import type { CardService } from '../catalog/index.ts';
import { Crowded } from '../fairQueue.ts';
import { crowded, failure } from '../http/handler.ts';
import { senderAt, type Sender } from '../http/sender.ts';
import type { Service } from '../service.ts';
import { Accounts, type Mail } from './accounts/accounts.ts';
import { Codes } from './accounts/codes.ts';
import { EmailChanges } from './accounts/emailChange.ts';
import { NO_SERVICES, type IdentityServices } from './accounts/idTokens.ts';
import { RateLimits } from './accounts/rateLimits.ts';
import { KnownNetworks } from './accounts/networks.ts';
import { answerAccounts } from './accounts/requests.ts';
import { Sessions } from './accounts/sessions.ts';
import { SocialSignIn } from './accounts/socialSignIn.ts';
import { Admission } from './admission.ts';
import { AccessTokens } from './caller.ts';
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
import { openFiles } from './storage/files.ts';
import { answerStorage } from './storage/requests.ts';

export type { Mail };

export interface BackendOptions {
  /** The folder that keeps everything. Only one backend may use it. */
  data: string;
  /** The address of a PostgreSQL server, which is used instead of the embedded database in the folder. */
  databaseUrl?: string;
  /** The publishable key that the app's requests carry. */
  key: string;
  say(progress: string): void;
  /** Both throw OutOfReach while the mail server can't be reached. */
  reachMail(): Promise<void>;
  sendMail(mail: Mail): Promise<void>;
  /** The address that users' messages are mailed to. */
  supportEmail?: string;
  /** Functions of the card-data service, which knows all cards and prices. */
  worthByDay: CardService['worthByDay'];
  appraise: CardService['appraise'];
  collectibles: CardService['collectibles'];
  placesOf: CardService['placesOf'];
  portrait: CardService['portrait'];
  quotes: CardService['quotes'];
  movers: CardService['movers'];
  /** Whether a new database is filled with made-up collectors. */
  isPopulated?: boolean;
  /** The clock for codes, sessions and rate limits, in milliseconds since the epoch. Tests replace it. */
  now?(): number;
  /** The services behind signing in with Google, Apple and the older generation's accounts. */
  services?: IdentityServices;
}

export interface Backend extends Service {
  olderAccounts: OlderAccounts;
  community: Community;
  notices: Delivery;
  /** Keeps since when an edition of the catalogue is out, for all servers of the same database and those to come. */
  publishedSince(edition: number, known: number): Promise<number>;
}

/** Matches all paths that the backend answers. */
export const BACKEND_PATH = /^\/(auth|rest|storage|functions|push)\/v1\/(.*)$/s;

type Answer = (request: Request, path: string, query: URLSearchParams, sender: Sender) => Promise<Response>;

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
  const limits = new RateLimits(database, now);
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
  let translating: Promise<void> | undefined;
  const files = await openFiles(join(data, database.files), database);
  const admission = new Admission({ database, tokens, key });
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
      expensive: admission.expensive,
      worthByDay,
      quotes,
      movers,
      tokens,
      key,
    }),
    push: answerPush(delivery),
  };
  return {
    community,
    start() {
      community.start();
      messages.deliver();
      translating = older.translateEarlierCopies().catch((error: Error) => console.error(error.stack));
    },
    olderAccounts: older,
    notices: delivery,
    async publishedSince(edition, known) {
      const { rows } = await database.query<{ since: number }>(
        `insert into private.catalogue_editions as present values ($1, $2)
         on conflict (edition) do update set since = present.since returning since`,
        [edition, known],
      );
      return rows[0]!.since;
    },
    async handle(request, sender = senderAt('')) {
      const { pathname, searchParams } = new URL(request.url);
      const [, part = '', path = ''] = BACKEND_PATH.exec(decode(pathname)) ?? [];
      const answer = parts[part];
      if (!answer) return Response.json({ message: 'Not found' }, { status: 404 });
      // Stored pictures are public: browsers load them by their address, without a key.
      const isOpen = part === 'storage' && path.startsWith('object/public/');
      const refused = isOpen ? null : checkKey(request, key);
      if (refused) return refused;
      try {
        if (part === 'storage' && path.startsWith(STATISTICS_PATH))
          return await community.statistics.answer(path.slice(STATISTICS_PATH.length));
        const photo = part === 'storage' && (await community.portraits.answer(path));
        if (photo) return photo;
        const response = await admission.admit({ request, part, path, sender }, (admitted) =>
          answer(admitted, path, searchParams, sender),
        );
        if (request.method !== 'GET') community.figures.refreshSoon();
        return response;
      } catch (error) {
        if (request.signal.aborted) throw error;
        if (error instanceof OutOfReach) {
          console.error(error.message);
          return Response.json({ message: 'The service is out of order' }, { status: 503 });
        }
        if (error instanceof Crowded) return crowded();
        if (isUnstorable(error)) return failure(400, 'The request holds what nobody can store.');
        // Logs only the stack: the error object also contains the statement's values, which may be personal data.
        console.error((error as Error).stack);
        return Response.json({ message: 'Internal server error' }, { status: 500 });
      }
    },
    async close() {
      delivery.close();
      await translating;
      await messages.close();
      await community.close();
      await database.close();
    },
  };
}

/** Recognises what Postgres can't store: texts with a zero character, and JSON that is nested too deeply. */
const isUnstorable = (error: unknown) =>
  (error instanceof RangeError && error.message.includes('call stack')) ||
  ['22021', '22P05', '54001'].includes((error as { code?: string }).code ?? '');

/** Returns an empty path, which matches nothing, when the text can't be decoded. */
function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}
