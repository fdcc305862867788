/**
 * One tab at a time owns what is stored on this device: two would each keep their own idea of it and overwrite the
 * other's. The browser gives the lock back when the owner's page is gone, however it ended.
 */
import { StorageRefusedError } from '@platform/storage';

const LOCK = 'varnelle.data';

/** The broadcast channel on which a tab asks the owner to hand the data over. */
const CHANNEL = 'varnelle.data';

let isLeft = false;

/**
 * The page has been left: the browser ends its requests, which says nothing about the network or the server, and nobody
 * sees any more what it shows.
 */
export const isPageLeft = (): boolean => isLeft;

/**
 * Resolves once this page owns the data. While another tab has it, `onElsewhere` is told and the wait goes on; it
 * receives a function that takes the data over. The other tab then starts anew and waits in its turn: whatever was
 * saved there is on the disk, as when a tab is closed.
 */
export async function ownData(onElsewhere: (takeOver: () => void) => void): Promise<void> {
  const { locks } = navigator;
  if (!locks) throw new StorageRefusedError('The browser gives this address no locks');

  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  // A page that the browser keeps for its back button is no longer open to the user, so others may go on. When it is
  // shown again, what it has in memory may be out of date.
  addEventListener('pagehide', ({ persisted }) => {
    isLeft = true;
    if (persisted) release();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });

  const own = (options: LockOptions) =>
    new Promise<boolean>((resolve, reject) => {
      const taken = (lock: Lock | null) => {
        resolve(lock !== null);
        return lock ? held : undefined;
      };
      locks.request(LOCK, options, taken).catch(reject);
    });

  const channel = new BroadcastChannel(CHANNEL);
  if (!(await own({ ifAvailable: true }))) {
    onElsewhere(() => channel.postMessage('take over'));
    for (let isOwner = false; !isOwner;) {
      // If several tabs wait, the one that asked to take over gets the lock first: the others abort their request and
      // queue again behind it.
      const turn = new AbortController();
      channel.onmessage = () => turn.abort();
      isOwner = await own({ signal: turn.signal }).catch((error) => {
        if (turn.signal.aborted) return false;
        throw error;
      });
    }
  }
  channel.onmessage = () => location.reload();
}

/** Browsers that decide by themselves do so at once. */
const OWN_DECISION_MS = 1000;

/**
 * Asks the browser not to clear the data when the device runs short. Where it refuses, all works the same. Tells who
 * decides, which is known before the user has answered.
 */
export async function askToKeepData(): Promise<'browser' | 'user'> {
  if (await navigator.storage.persisted()) return 'browser';
  return Promise.race([
    navigator.storage.persist().then(() => 'browser' as const),
    new Promise<'user'>((resolve) => setTimeout(resolve, OWN_DECISION_MS, 'user')),
  ]);
}
