/**
 * Answers for the app's own files, so that it starts without a network. The core of a build is one cache, filled before
 * this worker may serve it: a page gets all its files from one build, never some old and some new. Languages and large
 * libraries are stored when they are first wanted. The worker also keeps the pictures that users have stored.
 */

/** The build inserts these lists. Each core file has a hash of its content. */
declare const CORE: Record<string, string>;
declare const BUILD: string;
declare const WHEN_WANTED: string[];

const worker = globalThis as unknown as ServiceWorkerGlobalScope;

const CORE_CACHE = `app ${BUILD}`;
/** This cache is kept when a new build is installed: unchanged files aren't downloaded again. */
const WANTED_CACHE = 'wanted files';

/** Pages that the server draws itself; every other page address is one of the app's own. */
const SERVER_PAGES = /^\/(desk|stravo|auth|rest|storage|functions)(\/|$)/;

/** These names end in a hash of the content: the same name is the same file. */
const NAMED_BY_CONTENT = /^(\/assets\/.+)-[\w-]{8}(\.\w+)$/;

/** Stores all files of the core or none. Files that are unchanged since an older build are taken from its cache. */
async function fillCore(): Promise<void> {
  const cache = await caches.open(CORE_CACHE);
  const missing: Request[] = [];
  for (const [path, integrity] of Object.entries(CORE)) {
    const kept = NAMED_BY_CONTENT.test(path) ? await caches.match(path) : undefined;
    if (kept) await cache.put(path, kept);
    // The hash refuses a file of a build that is just being put in place of this one.
    else missing.push(new Request(path, { integrity }));
  }
  await cache.addAll(missing);
}

/** Stores those of the files that are wanted and not here yet. */
async function keepWanted(isWanted: (path: string, kept: readonly string[]) => boolean): Promise<void> {
  const cache = await caches.open(WANTED_CACHE);
  const kept = (await cache.keys()).map(({ url }) => new URL(url).pathname);
  await cache.addAll(WHEN_WANTED.filter((path) => !kept.includes(path) && isWanted(path, kept)));
}

const nameOf = (path: string) => path.replace(NAMED_BY_CONTENT, '$1$2');

/**
 * After an update, caches the new versions of the languages and libraries that were in use, so that these keep working
 * offline.
 */
const renewWanted = () => keepWanted((path, kept) => kept.some((old) => nameOf(old) === nameOf(path)));

worker.addEventListener('install', (event) =>
  // A failure here doesn't prevent the installation: missing files are cached when they are next used.
  event.waitUntil(fillCore().then(() => renewWanted().catch(() => {}))),
);

worker.addEventListener('activate', (event) => {
  const clear = async () => {
    for (const name of await caches.keys())
      if (name.startsWith('app ') && name !== CORE_CACHE) await caches.delete(name);
    const wanted = await caches.open(WANTED_CACHE);
    for (const { url } of await wanted.keys())
      if (!WHEN_WANTED.includes(new URL(url).pathname)) await wanted.delete(url);
    await worker.clients.claim();
  };
  event.waitUntil(clear());
});

worker.addEventListener('message', (event) => {
  const { fetched } = event.data as { fetched?: string[] };
  if (event.data === 'take over') event.waitUntil(worker.skipWaiting());
  // Caches files that the page fetched before this worker served it.
  else if (fetched) event.waitUntil(keepWanted((path) => fetched.includes(path)));
});

const fileFor = ({ method, mode, url }: Request): string | undefined => {
  const { origin, pathname } = new URL(url);
  if (method !== 'GET' || origin !== worker.location.origin) return undefined;
  if (mode !== 'navigate') return pathname in CORE ? pathname : undefined;
  if (SERVER_PAGES.test(pathname)) return undefined;
  const page = [pathname, `${pathname.replace(/\/$/, '')}/index.html`].find((path) => path in CORE);
  return page ?? '/index.html';
};

const isStoredPicture = ({ destination, url }: Request): boolean =>
  destination === 'image' && new URL(url).pathname.includes('/storage/v1/object/public/');

const isWhenWanted = ({ url }: Request): boolean => {
  const { origin, pathname } = new URL(url);
  return origin === worker.location.origin && WHEN_WANTED.includes(pathname);
};

/**
 * Serves files that never change from a cache (cache first). Photos and covers bypass the browser's HTTP cache, which
 * would keep them for an hour only, and from which they couldn't be deleted when their user signs out.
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
  if (isWhenWanted(event.request)) return event.respondWith(keptFrom(WANTED_CACHE, event));
  const file = fileFor(event.request);
  if (!file) return;
  const answer = async () => {
    const cache = await caches.open(CORE_CACHE);
    const kept = await cache.match(file);
    if (kept) return kept;
    // The browser has cleared the cache: the network serves until the files are back. Without one, or when it has a
    // newer build by now, the next run of this worker tries again.
    refilling ??= fillCore().catch(() => {});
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
