import { useCallback, useEffect, useState } from 'react';
import { appState } from '@platform/appState';
import { isTimeframe, NO_HISTORY_MS, type Timeframe } from '@app/lib/market/chart';
import { useReloadableQuery } from '@app/lib/query';
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { fetchPortfolioHistory, peekPortfolioHistory, type PortfolioHistory } from './index';
import { dayToMs } from './series';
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

/** The history to draw, asked for again whenever the user comes back to the app; `now` is when that last was. */
export function usePortfolioHistory(uid: string, timeframe: Timeframe, listId: number | null) {
  const key = keyOf(uid, timeframe, listId);
  const [held, setHeld] = useState<HeldHistory>();
  const [now, setNow] = useState(Date.now);
  const [tries, setTries] = useState(0);

  if (held?.key !== key) {
    const known = peekPortfolioHistory(uid, timeframe, asked(listId));
    if (known) setHeld({ ...known, key, failed: false });
  }

  useEffect(() => appState.watch(() => appState.current === 'active' && setNow(Date.now())), []);
  useEffect(() => {
    let isWanted = true;
    fetchPortfolioHistory(uid, timeframe, asked(listId)).then(
      (history) => isWanted && setHeld({ ...history, key, failed: false }),
      () => isWanted && setHeld((shown) => afterFailure(shown, key)),
    );
    return () => void (isWanted = false);
  }, [uid, timeframe, listId, key, now, tries]);

  const retry = useCallback(() => {
    setHeld(undefined);
    setTries((count) => count + 1);
  }, []);
  return { history: held?.key === key ? held : undefined, now, retry };
}

/** After a failure the shown history stays, marked as stale. */
const afterFailure = (shown: HeldHistory | undefined, key: string): HeldHistory =>
  shown?.key === key && !shown.failed
    ? { ...shown, stale: true }
    : { key, points: [], fetchedAt: '', stale: false, failed: true };
