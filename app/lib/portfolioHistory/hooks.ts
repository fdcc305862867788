import { useCallback, useEffect, useMemo, useState } from 'react';
import { appState } from '@platform/appState';
import { syncUserData } from '@app/actions/collectionActions';
import { usePricedAt } from '@app/lib/catalog/hooks';
import { isTimeframe, NO_HISTORY_MS, type PricePoint, type Timeframe } from '@app/lib/market/chart';
import { useNow } from '@app/lib/market/hooks';
import { useReloadableQuery } from '@app/lib/query';
import { useSyncState } from '@app/lib/userData/hooks';
import { store } from '@app/store/handle';
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { comparableDays, lacks, untilNextDay, type Reach } from './days';
import { fetchPortfolioHistory, peekPortfolioHistory, type PortfolioHistory } from './index';
import { dayToMs, seriesOf, type PortfolioFilter } from './series';
import { PORTFOLIO_DEFAULT_TIMEFRAME, PORTFOLIO_TIMEFRAME_KEY } from './timeframes';

const choice = storedChoice(PORTFOLIO_TIMEFRAME_KEY, isTimeframe, PORTFOLIO_DEFAULT_TIMEFRAME);

/** One window for all charts of the collection. */
export const usePortfolioTimeframe = (): {
  timeframe: Timeframe;
  select: (timeframe: Timeframe) => void;
} => ({ timeframe: useLiveValue(choice), select: choice.set });

const keyOf = (uid: string, timeframe: Timeframe, listId: number | null) =>
  `${uid}|${timeframe}|${listId ?? 'all'}`;

const asked = (listId: number | null) => (listId === null ? null : String(listId));

function startOf({ points }: Pick<PortfolioHistory, 'points'>): number {
  const [first, ...others] = points.map(({ day }) => day);
  return first === undefined
    ? NO_HISTORY_MS
    : dayToMs(others.reduce((least, day) => (day < least ? day : least), first));
}

/** The history itself knows how long it lasts, and reports its failures. */
const CURRENT = { maxAge: 0, onError: () => {} };

/** When the history begins; null while that isn't known. */
export function usePortfolioHistoryStart(
  uid: string | null,
  listId: number | null,
  enabled: boolean,
  timeframe: Timeframe = 'max',
): number | null {
  const asker = enabled ? uid : null;
  const { data, loading } = useReloadableQuery(
    async () =>
      asker === null ? null : startOf(await fetchPortfolioHistory(asker, timeframe, asked(listId))),
    null,
    [asker, timeframe, listId],
    CURRENT,
  );
  if (asker === null || !loading) return data;
  const known = peekPortfolioHistory(asker, timeframe, asked(listId));
  return known ? startOf(known) : null;
}

export interface HeldHistory extends PortfolioHistory {
  key: string;
  /** The request failed, and there is no older answer either. */
  failed: boolean;
}

/** Not all open phones ask in the same minute. */
const DAY_SPREAD_MS = 900_000;

/** When the user last came to the screen, or another day's value was to be had while they stayed on it. */
function useVisitTime(): [now: number, renew: () => void] {
  const visited = useNow();
  const [woken, setWoken] = useState(0);
  const now = Math.max(visited, woken);
  const renew = useCallback(() => setWoken(Date.now()), []);
  useEffect(() => {
    const timer = setTimeout(renew, untilNextDay(now) + Math.random() * DAY_SPREAD_MS);
    const unwatch = appState.watch(() => appState.current === 'active' && renew());
    return () => {
      clearTimeout(timer);
      unwatch();
    };
  }, [now, renew]);
  return [now, renew];
}

/** The history to draw, asked for again at each visit; `now` is when that was. */
export function usePortfolioHistory(uid: string, timeframe: Timeframe, listId: number | null) {
  const key = keyOf(uid, timeframe, listId);
  const [held, setHeld] = useState<HeldHistory>();
  const [now, renew] = useVisitTime();

  if (held?.key !== key) {
    const known = peekPortfolioHistory(uid, timeframe, asked(listId));
    if (known) setHeld({ ...known, key, failed: false });
  }

  useEffect(() => {
    let isWanted = true;
    fetchPortfolioHistory(uid, timeframe, asked(listId)).then(
      (history) => isWanted && setHeld({ ...history, key, failed: false }),
      () => isWanted && setHeld((shown) => afterFailure(shown, key)),
    );
    return () => void (isWanted = false);
  }, [uid, timeframe, listId, key, now]);

  const retry = useCallback(() => {
    setHeld(undefined);
    renew();
  }, [renew]);
  return { history: held?.key === key ? held : undefined, now, retry };
}

/** After a failure the shown history stays, marked as stale. */
const afterFailure = (shown: HeldHistory | undefined, key: string): HeldHistory =>
  shown?.key === key && !shown.failed
    ? { ...shown, stale: true }
    : { key, points: [], fetchedAt: '', stale: false, failed: true };

const NO_HISTORY: Pick<PortfolioHistory, 'points' | 'fetchedAt'> = { points: [], fetchedAt: '' };

/** What the device itself says that the copies are worth. */
export interface Total {
  /** Null while that is still being worked out. */
  usd: number | null;
  /** It takes in all copies and prices that are on the device. */
  isSettled: boolean;
}

interface ComparableDays {
  days: readonly PricePoint[];
  /** The device is fetching what it lacks: there may be more days in a moment. */
  isCatchingUp: boolean;
  /** There is a history, but no day of it that the device has caught up with. */
  isBehind: boolean;
}

/** The days of the history that the total can be set against. What the device lacks for more of them is fetched. */
export function useComparableDays(
  history: PortfolioHistory | undefined,
  { categoryId, product }: PortfolioFilter,
  { usd, isSettled }: Total,
  now: number,
): ComparableDays {
  const prices = usePricedAt();
  const copies = useSyncState().lastSyncedAt;
  // A total that is being worked out anew still stands for what was there before.
  const [reach, setReach] = useState<Reach>({ prices: null, copies: null });
  if (isSettled && (reach.prices !== prices || reach.copies !== copies)) setReach({ prices, copies });

  const lacking = lacks({ prices, copies }, now);
  const isAsking = [
    useCatchUp(usd !== null && lacking.prices, fetchPrices, now),
    useCatchUp(usd !== null && lacking.copies, fetchCopies, now),
  ].includes(true);
  const { points, fetchedAt } = history ?? NO_HISTORY;
  const days = useMemo(
    () =>
      usd === null ? [] : comparableDays({ points, fetchedAt }, { categoryId, product }, reach, usd, now),
    [points, fetchedAt, categoryId, product, reach, usd, now],
  );
  const isBehind = days.length === 0 && seriesOf(points, { categoryId, product }).length > 0;
  return { days, isCatchingUp: isAsking || !isSettled, isBehind };
}

/** Fetches what is lacking once for each visit, so that a server that has nothing newer isn't asked again and again. */
const useCatchUp = (isLacking: boolean, fetch: () => Promise<unknown>, now: number): boolean =>
  useReloadableQuery(async () => isLacking && fetch(), null, [isLacking, now]).loading && isLacking;

const fetchPrices = async () => (await import('@app/lib/catalog/updates')).checkForUpdates();

let syncing: Promise<void> | undefined;

const fetchCopies = () =>
  (syncing ??= new Promise<void>((done) => store.dispatch(syncUserData('loading', done))).finally(
    () => (syncing = undefined),
  ));
