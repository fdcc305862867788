/** Decides between the tabs and the first download, and takes the app back there when the catalogue was lost. */
import { useSyncExternalStore } from 'react';
import { REQUIRED_CATEGORIES } from './regions';
import { clearBootstrapped, isCategoryReady, subscribeCatalogStatus } from './status';

const areAllReady = () => REQUIRED_CATEGORIES.every(isCategoryReady);

// Once everything was there, a category that is being installed anew must not throw the user out of the tabs.
let passed = false;
const listeners = new Set<() => void>();

function hasPassed(): boolean {
  return (passed ||= areAllReady());
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  const unsubscribe = subscribeCatalogStatus(listener);
  return () => {
    listeners.delete(listener);
    unsubscribe();
  };
}

/** Whether the catalogue was complete at any time since the app started or since its installs were forgotten. */
export const useCatalogReady = (): boolean => useSyncExternalStore(subscribe, hasPassed);

export function resetCatalogGateLatch(): void {
  passed = areAllReady();
  for (const listener of [...listeners]) listener();
}

export function forgetCatalogImports(): void {
  clearBootstrapped();
  resetCatalogGateLatch();
}
