// Starts one process with one data folder: the app's pages, the card-data service, the backend, and the desk, a
// developer console with its own local port.
import { join } from 'node:path';
import { openBackend } from './backend/index.ts';
import { openCardService } from './catalog/index.ts';
import { MovableClock } from './clock.ts';
import { claimDataFolder } from './data.ts';
import { cardsPage } from './desk/cards.ts';
import { communityPage } from './desk/community.ts';
import { faultsPage } from './desk/faults.ts';
import { Journal } from './desk/journal.ts';
import { mailPage, Outbox } from './desk/mail.ts';
import { noticesPage } from './desk/notices.ts';
import { olderAccountsPage } from './desk/olderAccounts.ts';
import { overviewPage } from './desk/overview.ts';
import { reportsPage } from './desk/reports.ts';
import { SignInDesk, signInPage } from './desk/signIns.ts';
import { todayPage } from './desk/today.ts';
import { Faults } from './http/faults.ts';
import { listen, type Certificate } from './http/listen.ts';
import { servePages } from './http/pages.ts';
import { whileStarting } from './http/starting.ts';
import { openMail, type MailSettings } from './mail.ts';
import type { Service } from './service.ts';
import { SETTINGS } from './settings.js';
import { bodyLimit, CARDS, openSite } from './site.ts';

export interface ServerOptions {
  /** Where everything that the server stores is kept. */
  data: string;
  /** The folder with the app's built files. */
  pages: string;
  /** The port of the app; 0, the default, takes any free one. */
  port?: number;
  /** The port of the desk, which only this machine can reach. */
  deskPort?: number;
  host?: string;
  certificate?: Certificate;
  /** The address of a PostgreSQL database, which is used instead of one in the data folder. */
  databaseUrl?: string;
  /** The mail server. Without one, mails are only shown on the desk. */
  mail?: MailSettings;
  /** The day on which the catalogue's clock starts, such as 2026-12-24; today by default. */
  today?: string;
  /** The address that users' messages are mailed to. */
  supportEmail?: string;
  backendKey?: string;
  cardsKey?: string;
  /** Called with a description of each slow step of the start. */
  say?(progress: string): void;
}

export interface RunningServer {
  /** The address of the app, without a slash at the end. */
  address: string;
  /** The address that also has the desk, for the developer. */
  deskAddress: string;
  /** Injects faults into answers. */
  faults: Faults;
  /** The catalogue's clock, which can be moved. */
  clock: MovableClock;
  /** The mails that the backend has sent. */
  outbox: Outbox;
  /** Stops the services after they have stored their data. */
  close(): Promise<void>;
}

export async function startServer(
  {
    data,
    pages,
    port = 0,
    deskPort = 0,
    host = '127.0.0.1',
    certificate,
    databaseUrl,
    mail,
    today,
    supportEmail,
    backendKey = SETTINGS.VARNELLE_BACKEND_KEY.default,
    cardsKey = SETTINGS.VARNELLE_CARDS_KEY.default,
    say = () => {},
  }: ServerOptions,
  { openCards = openCardService, openAccounts = openBackend } = {},
): Promise<RunningServer> {
  const release = await claimDataFolder(data);
  const opened: Pick<Service, 'close'>[] = [];
  const close = async () => {
    // The ports were opened first and are closed first, so no request arrives while the services stop.
    for (const part of opened) await part.close();
    await release();
  };
  const answerPages = servePages(pages);
  const starting = whileStarting(answerPages);
  let site = { open: starting, withDesk: starting };

  const clock = new MovableClock(today);
  const outbox = new Outbox();
  const signIns = new SignInDesk();
  const faults = new Faults();
  const journal = new Journal(join(data, 'desk'));
  let ready = false;

  try {
    // Opens the port first, since the first start builds a catalogue for a while: a port that is taken should be
    // reported at once.
    const listener = await listen({
      port,
      host,
      certificate,
      bodyLimit,
      handler: (request, sender) => site.open(request, sender),
    });
    opened.push(listener);
    const deskListener = await listen({
      port: deskPort,
      portSetting: 'DESK_PORT',
      host: '127.0.0.1',
      bodyLimit,
      handler: (request, sender) => site.withDesk(request, sender),
    });
    opened.push(deskListener);
    const { reachMail, sendMail } = mail ? await openMail(mail) : outbox;
    const backend = await openAccounts({
      data: join(data, 'backend'),
      databaseUrl,
      key: backendKey,
      say,
      reachMail,
      sendMail,
      supportEmail,
      // Requests are only answered after both services have started, so `cards` is set by then.
      worthByDay: (...asked) => cards.worthByDay(...asked),
      appraise: (copies) => cards.appraise(copies),
      collectibles: () => cards.collectibles(),
      placesOf: (ids) => cards.placesOf(ids),
      portrait: (species, drawing) => cards.portrait(species, drawing),
      quotes: (versions) => cards.quotes(versions),
      movers: (...asked) => cards.movers(...asked),
      // Made-up collectors are for trying the app. A shared database has real users.
      isPopulated: !databaseUrl,
      services: signIns,
    });
    opened.push(backend);
    const cards = await openCards({
      data: join(data, 'catalog'),
      clock,
      key: cardsKey,
      base: CARDS,
      publishedSince: (edition, known) => backend.publishedSince(edition, known),
      // Messages end when the server is ready: the service goes on building files in the background, which nobody waits
      // for.
      say: (progress) => ready || say(progress),
    });
    opened.push(cards);
    site = openSite({
      cards,
      backend,
      journal,
      faults,
      pages: answerPages,
      appAddress: listener.address,
      deskAddress: deskListener.address,
      desk: {
        '/desk/': overviewPage({ outbox, journal, faults, clock }),
        '/desk/mail': mailPage(outbox),
        '/desk/reports': reportsPage(journal),
        '/desk/cards': cardsPage(cards),
        '/desk/community': communityPage(backend.community.moderation),
        '/desk/today': todayPage(clock),
        '/desk/sign-in': signInPage(signIns),
        '/desk/older-accounts': olderAccountsPage(backend, cards),
        '/desk/notices': noticesPage(backend),
        '/desk/faults': faultsPage(faults),
      },
    });
    ready = true;
    backend.start?.();
    let closed: Promise<void> | undefined;
    return {
      address: listener.address,
      deskAddress: deskListener.address,
      faults,
      clock,
      outbox,
      close: () => (closed ??= close()),
    };
  } catch (error) {
    await close();
    throw error;
  }
}
