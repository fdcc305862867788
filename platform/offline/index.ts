/** The app's own files on the device: it starts without a network, and a new version replaces the old one whole. */
import { restart } from '@platform/restart';

const ADDRESS = '/service-worker.js';

/** The name of the service worker's cache for pictures. */
const STORED_PICTURES = 'stored pictures';

/** Milliseconds to wait for a new service worker. It usually takes less, and the start must not hang if it fails. */
const PATIENCE = 3000;

/**
 * Stores this version's files, or fetches a newer version for the next start. Rejects where the browser keeps no
 * files for a page; the app works all the same, as long as there is a network.
 */
export async function keepAppOffline(): Promise<void> {
  // While it is developed the app changes with every edit, and no build has made a worker.
  if (import.meta.env.DEV) return;
  const container = navigator.serviceWorker;
  await container.register(ADDRESS, { updateViaCache: 'none' });
  await container.ready;
  if (!container.controller)
    await new Promise((resolve) => container.addEventListener('controllerchange', resolve, { once: true }));
  // Tells the worker which files were fetched before it took over, such as the first start's language, so that it
  // caches them too.
  const fetched = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname);
  container.controller!.postMessage({ fetched });
}

/**
 * Puts a fetched newer version in place. True when it now serves: the page must load again to be part of it. Call it
 * only at the start, while no other page of the app runs, since files that a running page has yet to load go away.
 */
export async function takeNewVersion(): Promise<boolean> {
  const container = navigator.serviceWorker as ServiceWorkerContainer | undefined;
  const waiting = (await container?.getRegistration())?.waiting;
  if (!container?.controller || !waiting) return false;
  const taken = new Promise<boolean>((resolve) => {
    container.addEventListener('controllerchange', () => resolve(true), { once: true });
    setTimeout(() => resolve(false), PATIENCE);
  });
  waiting.postMessage('take over');
  if (await taken) return true;
  // When it takes over after all, it removes the files that this page has yet to load.
  container.addEventListener('controllerchange', restart, { once: true });
  return false;
}

/** Takes the profile photos and list covers that were shown here from the device. */
export async function forgetStoredPictures(): Promise<void> {
  if (!globalThis.caches) return;
  const pictures = await caches.open(STORED_PICTURES);
  // Deletes the cache first, so that a picture which is still being downloaded can't be added to it.
  await caches.delete(STORED_PICTURES);
  // The worker still has the cache open, which would keep its files on the disk.
  for (const picture of await pictures.keys()) await pictures.delete(picture);
}
