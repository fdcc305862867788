/**
 * Answers for the app's own files, so that it starts without a network. One build is one cache, filled before this
 * worker may serve it: a page gets all its files from one build, never some old and some new. The build writes the
 * list below.
 */

/** Each file of this build with the hash of what it must hold. */
declare const FILES: Record<string, string>;
declare const BUILD: string;

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const CACHE = `app ${BUILD}`;

/** Pages that the server draws itself; every other page address is one of the app's own. */
const SERVER_PAGES = /^\/(desk|stravo|auth|rest|storage|functions)(\/|$)/;

worker.addEventListener('install', (event) => {
  // The hash refuses a file of a build that is just being put in place of this one.
  const requests = Object.entries(FILES).map(([path, integrity]) => new Request(path, { integrity }));
  event.waitUntil(caches.open(CACHE).then((cache) => cache.addAll(requests)));
});

worker.addEventListener('activate', (event) => {
  const clear = async () => {
    for (const name of await caches.keys())
      if (name.startsWith('app ') && name !== CACHE) await caches.delete(name);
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

worker.addEventListener('fetch', (event) => {
  const file = fileFor(event.request);
  if (!file) return;
  const answer = async () => {
    const cache = await caches.open(CACHE);
    // The browser may have cleared the cache: then the network serves as it did before.
    return (await cache.match(file)) ?? fetch(event.request);
  };
  event.respondWith(answer());
});
