/**
 * Answers for the app's own files, so that it starts without a network. One build is one cache, filled before this
 * worker may serve it: a page gets all its files from one build, never some old and some new. The build writes the
 * list below. It also keeps the pictures that users have stored.
 */

/** Each file of this build with the hash of what it must hold. */
declare const FILES: Record<string, string>;
declare const BUILD: string;
/** What else belongs to this build, kept once it was wanted. The names change with the content. */
declare const LARGE: string[];

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const CACHE = `app ${BUILD}`;
const LARGE_CACHE = 'large files';

/** Pages that the server draws itself; every other page address is one of the app's own. */
const SERVER_PAGES = /^\/(desk|stravo|auth|rest|storage|functions)(\/|$)/;

/** All files or none. */
const fill = async () => {
  // The hash refuses a file of a build that is just being put in place of this one.
  const requests = Object.entries(FILES).map(([path, integrity]) => new Request(path, { integrity }));
  await (await caches.open(CACHE)).addAll(requests);
};

worker.addEventListener('install', (event) => event.waitUntil(fill()));

worker.addEventListener('activate', (event) => {
  const clear = async () => {
    for (const name of await caches.keys())
      if (name.startsWith('app ') && name !== CACHE) await caches.delete(name);
    const large = await caches.open(LARGE_CACHE);
    for (const { url } of await large.keys())
      if (!LARGE.includes(new URL(url).pathname)) await large.delete(url);
    await worker.clients.claim();
  };
  event.waitUntil(clear());
});

worker.addEventListener('message', (event) => {
  if (event.data === 'take over') event.waitUntil(worker.skipWaiting());
});

const fileFor = ({ method, mode, url }: Request): string | undefined => {
  const { origin, pathname } = new URL(url);
  if (method !== 'GET' || origin !== worker.location.origin) return undefined;
  if (mode !== 'navigate') return pathname in FILES ? pathname : undefined;
  if (SERVER_PAGES.test(pathname)) return undefined;
  const page = pathname.endsWith('/') ? `${pathname}index.html` : pathname;
  return page in FILES ? page : '/index.html';
};

const isStoredPicture = ({ destination, url }: Request): boolean =>
  destination === 'image' && new URL(url).pathname.includes('/storage/v1/object/public/');

const isLarge = ({ url }: Request): boolean => {
  const { origin, pathname } = new URL(url);
  return origin === worker.location.origin && LARGE.includes(pathname);
};

/**
 * For what never changes under its address. Photos and covers are kept past the browser's own cache, which would have
 * them for an hour without a network, and from which nobody could take them when their user signs out.
 */
async function keptFrom(name: string, event: FetchEvent): Promise<Response> {
  const { url } = event.request;
  const cache = await caches.open(name);
  const kept = await cache.match(url);
  if (kept) return kept;
  const answer = await fetch(url, { cache: 'no-store' });
  if (answer.ok) event.waitUntil(cache.put(url, answer.clone()));
  return answer;
}

let refilling: Promise<void> | undefined;

worker.addEventListener('fetch', (event) => {
  if (isStoredPicture(event.request)) return event.respondWith(keptFrom('stored pictures', event));
  if (isLarge(event.request)) return event.respondWith(keptFrom(LARGE_CACHE, event));
  const file = fileFor(event.request);
  if (!file) return;
  const answer = async () => {
    const cache = await caches.open(CACHE);
    const kept = await cache.match(file);
    if (kept) return kept;
    // The browser has cleared the cache: the network serves until the files are back. Without one, or when it has a
    // newer build by now, the next run of this worker tries again.
    refilling ??= fill().catch(() => {});
    event.waitUntil(refilling);
    return fetch(event.request);
  };
  event.respondWith(answer());
});

/** A tap leads to the app where it is open, and opens it where it isn't. */
worker.addEventListener('notificationclick', (event) => {
  const { notification } = event;
  notification.close();
  const tapped = { id: notification.tag, data: notification.data };
  const open = async () => {
    const [page] = await worker.clients.matchAll({ type: 'window' });
    if (!page) {
      await worker.clients.openWindow(`/#notification=${encodeURIComponent(JSON.stringify(tapped))}`);
      return;
    }
    await page.focus();
    page.postMessage({ notification: tapped });
  };
  event.waitUntil(open());
});
