/** Installs categories one after another when nobody waits for them, with the one the user looks at first. */
import type { CategoryId } from '@formats/cardData';
import { bootstrapCategory, isBootstrapInflight } from '.';
import { getBootstrapBackoff } from './backoff';
import { clearManifestFailureCooldown, getManifest } from '../dataManifest';
import { getCatalogStatus, needsBootstrap, setBootstrapStatus } from '../status';

let queue: CategoryId[] = [];
let draining: Promise<void> | undefined;
/** Goes up when the queue is cleared, which ends the loop that works on it. */
let generation = 0;

export const getBootstrapQueue = (): CategoryId[] => [...queue];

export function clearBootstrapQueue(): void {
  queue = [];
  generation++;
}

export function enqueueBackgroundBootstraps(categories: readonly CategoryId[]): void {
  for (const category of categories) {
    if (!isWanted(category) || queue.includes(category) || isBackedOff(category)) continue;
    queue.push(category);
    showQueued(category);
  }
  drain();
}

/** Installs this category next, when it needs it and isn't waiting after a failure. */
export function prioritizeCategory(category: CategoryId): void {
  if (isWanted(category) && !isBackedOff(category)) putFirst(category);
}

/** Retries at the user's request, without waiting for the back-off. */
export function retryCategory(category: CategoryId): void {
  if (!getManifest()) clearManifestFailureCooldown();
  if (isBootstrapInflight(category)) return;
  if (needsBootstrap(category)) putFirst(category);
  // Installed, but a later install of newer content failed. The status tells how this one goes.
  else if (getCatalogStatus().category[category].status === 'error')
    bootstrapCategory(category, { force: true }).catch(() => {});
}

const isWanted = (category: CategoryId) => needsBootstrap(category) && !isBootstrapInflight(category);

function isBackedOff(category: CategoryId): boolean {
  const backoff = getBootstrapBackoff(category);
  if (backoff && getCatalogStatus().category[category].status !== 'error')
    setBootstrapStatus(category, { status: 'error', progress: 0, error: backoff.error });
  return backoff !== null;
}

const showQueued = (category: CategoryId) =>
  setBootstrapStatus(category, { status: 'queued', progress: 0, error: null });

function putFirst(category: CategoryId): void {
  if (queue[0] === category) return;
  queue = [category, ...queue.filter((other) => other !== category)];
  showQueued(category);
  drain();
}

function drain(): void {
  if (draining || queue.length === 0) return;
  draining = installQueued().finally(() => {
    draining = undefined;
    drain();
  });
}

async function installQueued(): Promise<void> {
  const started = generation;
  while (queue.length > 0 && generation === started) {
    // The status and the back-off tell of a failure already.
    await bootstrapCategory(queue.shift()!).catch(() => {});
  }
}
