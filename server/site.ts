// The routes of the server's port.
import { BACKEND_PATH } from './backend/index.ts';
import { openDesk, redirectToDesk } from './desk/desk.ts';
import type { Journal } from './desk/journal.ts';
import type { DeskPage } from './desk/page.ts';
import { takeReports } from './desk/reports.ts';
import { allowAnyOrigin } from './http/cors.ts';
import type { Faults } from './http/faults.ts';
import type { Handler } from './http/handler.ts';
import type { Service } from './service.ts';

export const CARDS = '/stravo';

/** Headers for uploaded files. They share their origin with the app, so they must not run scripts or act as a page. */
const HARMLESS = {
  'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
  'x-content-type-options': 'nosniff',
};

interface Parts {
  cards: Service;
  backend: Service;
  desk: Record<string, DeskPage>;
  journal: Journal;
  faults: Faults;
  pages(request: Request): Promise<Response>;
  /** The addresses of the app's port and of the port with the desk. */
  appAddress: string;
  deskAddress: string;
}

interface Site {
  /** For everybody: the app and its services. */
  open: Handler;
  /** The same with the desk, the developer console, for an address that only this machine can reach. */
  withDesk: Handler;
}

export function openSite({
  cards,
  backend,
  desk,
  journal,
  faults,
  pages,
  appAddress,
  deskAddress,
}: Parts): Site {
  const withoutDesk: Handler = async (request, sender) => {
    const { pathname } = new URL(request.url);
    if (pathname === '/reports') return takeReports(request, journal);
    const service = pathname.startsWith(`${CARDS}/`)
      ? cards
      : BACKEND_PATH.test(pathname)
        ? backend
        : undefined;
    if (!service) return faults.spoil(request, () => pages(request));
    return allowAnyOrigin(request, async () => {
      const { body, status, headers } = await faults.spoil(request, () => service.handle(request, sender));
      const safe = new Headers(headers);
      for (const [name, value] of Object.entries(HARMLESS)) safe.set(name, value);
      return new Response(body, { status, headers: safe });
    });
  };
  const beside =
    (answerDesk: Handler): Handler =>
    (request, sender) =>
      /^\/desk(\/|$)/.test(new URL(request.url).pathname)
        ? answerDesk(request, sender)
        : withoutDesk(request, sender);
  return { open: beside(redirectToDesk(deskAddress)), withDesk: beside(openDesk(desk, appAddress)) };
}

/** The largest request body for each path: a picture, a long list with all its rows, or a short message. */
export function bodyLimit(path: string): number {
  if (path.startsWith('/storage/v1/')) return 6 << 20;
  if (path.startsWith('/rest/v1/')) return 4 << 20;
  if (path.startsWith('/auth/v1/')) return 16 << 10;
  return path === '/reports' ? 1 << 20 : 256 << 10;
}
