// The desk, a developer console in the browser: it shows the mails that the server would send and the app's reports,
// and can change cards, the date and the network. Its pages are rendered here and work without JavaScript.
import { failure, type Handler } from '../http/handler.ts';
import { isFromOwnPage, isOwnName } from '../http/sender.ts';
import { html } from './html.ts';
import { layout, Mistake, type DeskPage, type Fields } from './page.ts';
import { style } from './style.ts';

const HEADERS = {
  'cache-control': 'no-store',
  'content-security-policy':
    "default-src 'none'; style-src 'self'; img-src 'self'; form-action 'self'; base-uri 'none'; frame-ancestors 'self'",
  'cross-origin-resource-policy': 'same-origin',
  'referrer-policy': 'same-origin',
  'x-content-type-options': 'nosniff',
};

const elsewhere = () =>
  failure(403, 'The desk opens on the machine that the server runs on, at localhost or its number.');

/**
 * The desk shows mailed codes and changes data without a login, so it listens on a port that only this machine can
 * reach. On the app's port this handler merely redirects there: requests that a proxy on this machine forwards look
 * local even if they come from anywhere in the world.
 */
export function redirectToDesk(address: string): Handler {
  return async (request, { seemsLocal }) => {
    if (!seemsLocal || !isOwnName(request)) return elsewhere();
    const { pathname, search } = new URL(request.url);
    // Status 307 keeps the method and body, for forms and tests.
    return new Response(null, { status: 307, headers: { location: address + pathname + search } });
  };
}

/** Serves the given pages under /desk/, each by its path. */
export function openDesk(pages: Record<string, DeskPage>, appAddress: string): Handler {
  // The addresses by which the app is opened on this machine. Only pages from these may read the desk's answers (CORS).
  const appOrigins = ['localhost', '127.0.0.1', '[::1]'].map(
    (name) => Object.assign(new URL(appAddress), { hostname: name }).origin,
  );
  return async (request, { seemsLocal }) => {
    if (!seemsLocal || !isOwnName(request)) return elsewhere();
    const { pathname, searchParams } = new URL(request.url);
    if (pathname === '/desk/style.css') {
      return new Response(style, { headers: { ...HEADERS, 'content-type': 'text/css' } });
    }
    const path = pathname === '/desk' ? '/desk/' : pathname;
    const page = Object.hasOwn(pages, path) ? pages[path] : undefined;
    if (!page) return failure(404, 'The desk has no such page.');
    const draw = (body: Parameters<typeof layout>[3], status = 200) =>
      new Response(layout(page.title, path, pages, body).text, {
        status,
        headers: { ...HEADERS, 'content-type': 'text/html; charset=utf-8' },
      });

    if (request.method === 'GET' || request.method === 'HEAD') {
      const { data, body } = await page.show(searchParams);
      const wantsData = request.headers.get('accept')?.includes('application/json');
      if (!wantsData) return draw(body);
      const origin = page.isForApp && appOrigins.find((own) => own === request.headers.get('origin'));
      return Response.json(data, {
        headers: { ...HEADERS, ...(origin && { 'access-control-allow-origin': origin }) },
      });
    }
    if (request.method !== 'POST' || !page.change) return failure(405, 'This page takes nothing.');
    if (!isFromOwnPage(request)) return failure(403, 'Only the desk itself may change this.');
    const isForm = request.headers.get('content-type')?.startsWith('application/x-www-form-urlencoded');
    try {
      const query = await page.change(await readFields(request, isForm === true));
      if (!isForm) return new Response(null, { status: 204 });
      return new Response(null, { status: 303, headers: { location: path + (query ?? '') } });
    } catch (error) {
      if (!(error instanceof Mistake)) throw error;
      if (!isForm) return failure(400, error.message);
      return draw(
        html`<p role="alert">${error.message}</p>
          <p><a href="${path}">Back</a></p>`,
        400,
      );
    }
  };
}

async function readFields(request: Request, isForm: boolean): Promise<Fields> {
  const text = await request.text();
  if (isForm) return Object.fromEntries(new URLSearchParams(text));
  try {
    const fields = Object.entries(JSON.parse(text) as object);
    return Object.fromEntries(fields.map(([name, value]) => [name, String(value)]));
  } catch {
    throw new Mistake('This is no JSON object.');
  }
}
