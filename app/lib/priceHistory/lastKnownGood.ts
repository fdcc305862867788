/**
 * The last-known-good answers (LKG), for when there is no new one. Those asked for longest ago make room for new ones.
 */
import { keyValueStore } from '@platform/keyValue';
import { whenIdle } from '@platform/idle';
import type { PriceHistoryPoint } from '@app/lib/market/chart';
import { readStoredJson } from '@app/utils/storedJson';
import { listOf, nullable, object, optional, text, validOf } from '@app/utils/validation';
import { historyPoint } from './request';

export const LKG_KEY_PREFIX = 'priceHistory.lkg.';
export const LKG_INDEX_KEY = 'priceHistory.lkgIndex';
const MOST = 60;
const WRITTEN_WITHIN_MS = 2000;

export interface LkgRecord {
  points: readonly PriceHistoryPoint[];
  fetchedAt: string;
  /** The time of the oldest price. Absent when the service didn't say; null when there is no history. */
  oldestTime?: string | null;
}

/** Answers that are still to be written to the disk, which happens at an idle moment. */
const pending = new Map<string, LkgRecord>();
let isScheduled = false;
let index: string[] | undefined;

export function lkgSet(key: string, history: LkgRecord): void {
  pending.delete(key);
  pending.set(key, history);
  if (isScheduled) return;
  isScheduled = true;
  whenIdle(flushLkg, WRITTEN_WITHIN_MS);
}

export function flushLkg(): void {
  isScheduled = false;
  for (const [key, history] of pending) lkgWrite(key, history);
  pending.clear();
}

export function forgetIndex(): void {
  index = undefined;
}

function lkgWrite(key: string, history: LkgRecord) {
  const store = keyValueStore();
  store.set(LKG_KEY_PREFIX + key, JSON.stringify(history));
  const known = index ?? readStoredJson(LKG_INDEX_KEY, validOf(text)) ?? [];
  const keys = [...known.filter((other) => other !== key), key];
  for (const old of keys.splice(0, keys.length - MOST)) store.remove(LKG_KEY_PREFIX + old);
  index = keys;
  store.set(LKG_INDEX_KEY, JSON.stringify(keys));
}

const record = object<LkgRecord>({
  points: listOf(historyPoint),
  fetchedAt: text,
  oldestTime: optional(nullable(text)),
});

export const lkgGet = (key: string): LkgRecord | undefined =>
  pending.get(key) ?? readStoredJson(LKG_KEY_PREFIX + key, record) ?? undefined;
