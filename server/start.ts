// One process, one port, one data folder: the app's pages, the two services behind them, and the desk.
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
import { failure, type Handler } from './http/handler.ts';
import { listen, type Certificate } from './http/listen.ts';
import { servePages } from './http/pages.ts';
import { openMail, type MailSettings } from './mail.ts';
import type { Service } from './service.ts';
import { SETTINGS } from './settings.js';
import { bodyLimit, CARDS, openSite } from './site.ts';

export interface ServerOptions {
  /** Where everything that the server stores is kept. */
  data: string;
  /** The folder of the built pages. */
  pages: string;
  /** 0, the default, takes any free one. */
  port?: number;
  /** Of the desk, on this machine alone. */
  deskPort?: number;
  host?: string;
  certificate?: Certificate;
  /** Of a PostgreSQL database, in place of one in the data folder. */
  databaseUrl?: string;
  /** Takes the mails out; without it they stay on the desk. */
  mail?: MailSettings;
  /** The catalogue's first day, such as 2026-12-24; the real one unless it is given. */
  today?: string;
  /** Where users' messages go. */
  supportEmail?: string;
  backendKey?: string;
  cardsKey?: string;
  /** Told each step of the start that takes a while. */
  say?(progress: string): void;
}

export interface RunningServer {
  /** Where the app's pages stand, without a slash at the end. */
  address: string;
  /** The same for whoever sits beside the phone: with the desk. */
  deskAddress: string;
  /** Spoils the answers of services and pages. */
  faults: Faults;
  /** The catalogue's clock. */
  clock: MovableClock;
  /** The mails that the backend sent. */
  outbox: Outbox;
  /** Ends the services once their data is complete. */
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
    // Nobody is let in any more by the time that the services end.
    for (const part of opened) await part.close();
    await release();
  };
  const starting: Handler = async () => failure(503, 'The server is still starting.', { 'retry-after': '1' });
  let site = { open: starting, withDesk: starting };

  const clock = new MovableClock(today);
  const outbox = new Outbox();
  const signIns = new SignInDesk();
  const faults = new Faults();
  const journal = new Journal(join(data, 'desk'));
  let ready = false;

  try {
    // Before the services, since the first start makes a whole catalogue: a taken port should be told at once.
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
      // Nobody is answered before both are there.
      worthByDay: (...asked) => cards.worthByDay(...asked),
      appraise: (copies) => cards.appraise(copies),
      collectibles: () => cards.collectibles(),
      placesOf: (ids) => cards.placesOf(ids),
      portrait: (species, drawing) => cards.portrait(species, drawing),
      quotes: (versions) => cards.quotes(versions),
      movers: (...asked) => cards.movers(...asked),
      // Made-up collectors are company for whoever tries the app, not for real ones.
      isPopulated: !databaseUrl,
      services: signIns,
    });
    opened.push(backend);
    const cards = await openCards({
      data: join(data, 'catalog'),
      clock,
      key: cardsKey,
      base: CARDS,
      // It goes on with files that nobody waits for: the reason why it comes last, too.
      say: (progress) => ready || say(progress),
    });
    opened.push(cards);
    site = openSite({
      cards,
      backend,
      journal,
      faults,
      pages: servePages(pages),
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
