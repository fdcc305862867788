import { useEffect } from 'react';
import { appState } from '@platform/appState';
import { whenIdle } from '@platform/idle';
import { retryCurrencyUpload, setCurrency, setExchangeRate } from '@app/actions/loginActions';
import {
  clearPendingCurrency,
  currencyEntry,
  displayRate,
  getQuotesAt,
  peekPendingCurrency,
  setQuotes,
  subscribeFx,
} from '@app/lib/currency';
import { subscribeNetworkOnline } from '@app/lib/network';
import { isNetworkFailure } from '@app/lib/supabase';
import { followChanges, followState } from '@app/store/follow';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

export const RATES_MAX_AGE_MS = 3_600_000;

/** Keeps the exchange rate of the user's currency fresh while it is mounted; draws nothing. */
export function ExchangeRateSync(): null {
  useEffect(keepRatesFresh, []);
  return null;
}

export function keepRatesFresh(): () => void {
  const stops = [
    whenIdle(() => void refresh(), 500),
    appState.watch(() => {
      if (appState.current !== 'active') return;
      if (isRateMissing() || areQuotesOld()) void refresh();
      store.dispatch(retryCurrencyUpload());
    }),
    subscribeNetworkOnline((online) => online && isRateMissing() && void refresh()).remove,
    subscribeFx(applyRate),
    followState(({ loginReducer }) => loginReducer.currency, applyRate),
    followChanges(currencyCode, () => displayRate(currencyCode()) === undefined && void refresh()),
  ];
  return () => stops.forEach((stop) => stop());
}

const currencyCode = () => store.getState().loginReducer.currency.code || 'USD';

const isRateMissing = () =>
  getQuotesAt() === null || displayRate(currencyCode()) === undefined || peekPendingCurrency() !== undefined;

/** Rates from the future count as old too: the clock was wrong when they were stored, or is now. */
function areQuotesOld() {
  const age = Date.now() - (getQuotesAt() ?? 0);
  return age < 0 || age > RATES_MAX_AGE_MS;
}

/** Without an answer the known rates stay until the next occasion, which comes soon. */
async function refresh(): Promise<void> {
  try {
    const { loadStravoExchangeRates } = await import('@app/services/stravoExchangeRates');
    setQuotes(await loadStravoExchangeRates());
  } catch (error) {
    if (!isNetworkFailure(error)) recordErrorOnce(error);
  }
}

function applyRate(): void {
  const rate = displayRate(currencyCode());
  if (rate !== undefined && rate !== store.getState().loginReducer.currency.rate)
    store.dispatch(setExchangeRate({ rate }));
  adoptPendingCurrency();
}

/** Switches to the currency of the user's account once its rate is known. */
function adoptPendingCurrency(): void {
  const pending = peekPendingCurrency();
  if (!pending || pending.userId !== store.getState().loginReducer.uid) return;
  const rate = displayRate(pending.code);
  if (rate === undefined) return;
  clearPendingCurrency();
  store.dispatch(setCurrency({ ...currencyEntry(pending.code), rate }));
}
