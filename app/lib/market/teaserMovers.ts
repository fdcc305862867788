/** The last movers that the start screen showed, so that they stand there again at once. */
import type { CategoryId } from '@app/lib/catalog/regions';
import { readStoredJson } from '@app/utils/storedJson';
import { listOf, number, object } from '@app/utils/validation';
import { keyValueStore } from '@platform/keyValue';
import type { Timeframe } from './chart';
import type { MoverItem } from './movers';

export interface TeaserMovers {
  items: readonly MoverItem[];
  ids: readonly string[];
  /** A stamp of the data that they were computed from; null for those of an earlier run. */
  stamp: string | null;
}

/**
 * A null entry records that nothing usable was stored, which differs from a key that hasn't been
 * looked up yet.
 */
const known = new Map<string, TeaserMovers | null>();

export const teaserMoversKey = (category: CategoryId, timeframe: Timeframe): string =>
  `market.teaserMovers.${category}.${timeframe}`;

/**
 * Versions 3 and 5 without an index label give "3|5|", so a label that arrives later changes the
 * stamp too.
 */
export const teaserMoversStamp = (
  catalogVersion: number,
  valuesVersion: number,
  indexLabel: string | null,
): string => [catalogVersion, valuesVersion, indexLabel ?? ''].join('|');

const storedMovers = listOf(
  object<MoverItem>({
    itemId: number,
    price: number,
    prevPrice: number,
    changePct: number,
    absChange: number,
  }),
);

const idsOf = (items: readonly MoverItem[]) => items.map(({ itemId }) => String(itemId));

function readStored(key: string): TeaserMovers | null {
  const items = readStoredJson(key, storedMovers);
  // With a null stamp, stored movers can't equal any stamp passed to a save, so the first save
  // after a start gets past the early return.
  return items && { items, ids: idsOf(items), stamp: null };
}

export function peekTeaserMovers(category: CategoryId, timeframe: Timeframe): TeaserMovers | null {
  const key = teaserMoversKey(category, timeframe);
  // Asks `has` instead of testing the value, so that a null answer isn't read from storage again
  // each time.
  if (!known.has(key)) known.set(key, readStored(key));
  return known.get(key)!;
}

export function saveTeaserMovers(
  category: CategoryId,
  timeframe: Timeframe,
  items: readonly MoverItem[],
  stamp: string,
): void {
  const key = teaserMoversKey(category, timeframe);
  // Has to come before the map is overwritten: it also loads what an earlier run stored, for the
  // comparison of texts below.
  const before = peekTeaserMovers(category, timeframe);
  if (before?.items === items && before.stamp === stamp) return;
  known.set(key, { items, ids: idsOf(items), stamp });
  const text = JSON.stringify(items);
  // Equal movers under a new stamp are renewed in memory only, which spares a write to storage.
  if (before && text === JSON.stringify(before.items)) return;
  keyValueStore().set(key, text);
}
