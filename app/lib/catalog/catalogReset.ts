/**
 * Decides between the tabs and the first download, and takes the app back to the download when the catalogue was lost.
 */
import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';
import { REQUIRED_CATEGORIES } from './regions';
import { clearBootstrapped, isCategoryReady, subscribeCatalogStatus } from './status';

const areAllReady = () => REQUIRED_CATEGORIES.every(isCategoryReady);

// Once everything was there, a category that is being installed anew must not throw the user out of the tabs.
let passed = false;
const latchChanged = createSignal();

function hasPassed(): boolean {
  return (passed ||= areAllReady());
}

function subscribe(listener: () => void): () => void {
  const stops = [latchChanged.subscribe(listener), subscribeCatalogStatus(listener)];
  return () => stops.forEach((stop) => stop());
}

/** Whether the catalogue was complete at any time since the app started or since its installs were forgotten. */
export const useCatalogReady = (): boolean => useSyncExternalStore(subscribe, hasPassed);

export function resetCatalogGateLatch(): void {
  passed = areAllReady();
  latchChanged.emit();
}

export function forgetCatalogImports(): void {
  clearBootstrapped();
  resetCatalogGateLatch();
}
