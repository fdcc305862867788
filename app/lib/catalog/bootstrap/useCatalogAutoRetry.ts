import { useEffect, useEffectEvent } from 'react';
import { subscribeNetworkOnline } from '@app/lib/network';
import type { CategoryId } from '@formats/cardData';
import { appState } from '@platform/appState';
import { getCatalogStatus, subscribeCatalogStatus, type CategoryPhase } from '../status';

/** For how long after the user's return an install that ran meanwhile may still fail and be tried again. */
export const RETURN_RETRY_WINDOW_MS = 15_000;

const BUSY: readonly CategoryPhase[] = ['queued', 'downloading', 'waiting', 'installing'];

export const isBusyPhase = (phase: CategoryPhase): boolean => BUSY.includes(phase);

const phaseOf = (category: CategoryId) => getCatalogStatus().category[category].status;
const hasFailed = (category: CategoryId) => phaseOf(category) === 'error';

/** Calls `retry` with the categories that failed when the user or the network comes back. */
export function useCatalogAutoRetry(
  categories: readonly CategoryId[],
  retry: (failed: CategoryId[]) => void,
): void {
  const retryAll = useEffectEvent((failed: CategoryId[]) => {
    if (failed.length > 0) retry(failed);
  });
  const key = categories.join();
  useEffect(() => {
    const watched = key ? (key.split(',').map(Number) as CategoryId[]) : [];
    return watched.length > 0 ? retryOnReturn(watched, retryAll) : undefined;
  }, [key]);
}

function retryOnReturn(categories: readonly CategoryId[], retry: (failed: CategoryId[]) => void): () => void {
  let left = appState.current === 'background';
  let busy: CategoryId[] = [];
  let stopWatching = () => {};

  const unwatchState = appState.watch(() => {
    if (appState.current === 'background') {
      stopWatching();
      left = true;
      busy = categories.filter((category) => isBusyPhase(phaseOf(category)));
    } else if (appState.current === 'active' && left) {
      left = false;
      const failed = categories.filter(hasFailed);
      retry(failed);
      stopWatching = retryWhenFailing(
        busy.filter((category) => !failed.includes(category)),
        retry,
      );
    }
  });
  const network = subscribeNetworkOnline((online) => {
    if (online) retry(categories.filter(hasFailed));
  });
  return () => {
    stopWatching();
    unwatchState();
    network.remove();
  };
}

/**
 * Retries installs that fail soon after the user's return: a download that was cut off in the background may notice
 * only then.
 */
function retryWhenFailing(categories: CategoryId[], retry: (failed: CategoryId[]) => void): () => void {
  const waiting = new Set(categories);
  if (waiting.size === 0) return () => {};
  const stop = () => {
    clearTimeout(timer);
    unsubscribe();
  };
  const unsubscribe = subscribeCatalogStatus(() => {
    const failed = [...waiting].filter(hasFailed);
    for (const category of failed) waiting.delete(category);
    if (waiting.size === 0) stop();
    // Last, since it changes the status again.
    if (failed.length > 0) retry(failed);
  });
  const timer = setTimeout(stop, RETURN_RETRY_WINDOW_MS);
  return stop;
}
