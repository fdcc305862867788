/** Hooks for the market's files, and for the time from which a screen's figures are reckoned. */
import { useState, useSyncExternalStore } from 'react';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useBackOnline } from '@app/lib/network/useBackOnline';
import { useReloadableQuery } from '@app/lib/query';
import { storedChoice } from '@app/utils/storedChoice';
import { useLiveValue, type LiveValue } from '@app/utils/liveValue';
import { fallbackTimeframe, isTimeframe, type Timeframe } from './chart';
import type { IndexFileEntry, IndexFileStore } from './files/store';

export const useIndexEntry = <Payload>(
  store: IndexFileStore<Payload>,
  category: CategoryId | null,
): IndexFileEntry<Payload> | null =>
  useSyncExternalStore(store.subscribe, () => (category === null ? null : store.peek(category)));

interface IndexFile<Payload> {
  entry: IndexFileEntry<Payload> | null;
  payload: Payload | null;
  /** Nothing can be shown yet. */
  loading: boolean;
  /** Nothing can be shown, since it could not be fetched. It is tried again once there is a network. */
  error: boolean;
  retry: () => void;
}

/** The store reports what is worth it. */
const CURRENT = { maxAge: 0, onError: () => {} };

/** The category's file as it is here, made current whenever the screen comes to the front. */
export function useIndexFile<Payload>(
  store: IndexFileStore<Payload>,
  category: CategoryId | null,
): IndexFile<Payload> {
  const entry = useIndexEntry(store, category);
  const ensured = useReloadableQuery<unknown>(
    async () => category !== null && store.ensure(category),
    null,
    [store, category],
    CURRENT,
  );
  const error = !entry && ensured.error;
  useBackOnline(error, ensured.reload);
  return {
    entry,
    payload: entry && entry.payload,
    loading: category !== null && !entry && ensured.loading,
    error,
    retry: ensured.reload,
  };
}

const A_MINUTE = 60_000;

/** The time at which a component last subscribed, which a screen does whenever it comes to the front. */
function visitTime(): Pick<LiveValue<number>, 'value' | 'watch'> {
  let value = Date.now();
  return {
    get value() {
      return value;
    },
    watch(watcher) {
      if (Date.now() - value >= A_MINUTE) {
        value = Date.now();
        watcher();
      }
      return () => {};
    },
  };
}

/** One moment for all figures of a visit to a screen. */
export function useNow(): number {
  const [time] = useState(visitTime);
  return useLiveValue(time);
}

export const INDEX_TIMEFRAME_KEY = 'market.indexTimeframe';
export const DEFAULT_INDEX_TIMEFRAME: Timeframe = '30d';

const choice = storedChoice(INDEX_TIMEFRAME_KEY, isTimeframe, DEFAULT_INDEX_TIMEFRAME);

/** The chosen window, or the longest shorter one that the series fills. */
export const resolveIndexTimeframe = (timeframe: Timeframe, oldest: number | null, now: number): Timeframe =>
  fallbackTimeframe(timeframe, oldest, now) ?? timeframe;

/** One window for all market indexes. */
export const useIndexTimeframe = (oldest: number | null, now: number) => ({
  timeframe: resolveIndexTimeframe(useLiveValue(choice), oldest, now),
  select: choice.set,
});
