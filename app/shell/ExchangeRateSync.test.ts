/*
 * Drives `keepRatesFresh` with the app's store while the rate service, the idle callback and the
 * error log are replaced. The single test moves the clock, the app state, the network and the
 * chosen currency, and after each step checks whether rates were fetched. Its steps build on each
 * other, so their order matters.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { setCurrency } from '@app/actions/loginActions';
import { currencyEntry, setQuotes } from '@app/lib/currency';
import { setNetworkOnline } from '@app/lib/network';
import { loadStravoExchangeRates } from '@app/services/stravoExchangeRates';
import { recordErrorOnce } from '@app/utils/logs';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
// The idle callback never runs, so the fetch at the start can't be mistaken for one that a step
// caused.
vi.mock('@platform/idle', () => ({ whenIdle: () => () => {} }));
vi.mock('@app/services/stravoExchangeRates', () => ({ loadStravoExchangeRates: vi.fn(async () => ({})) }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

const { store } = await import('@app/store');
const { keepRatesFresh } = await import('./ExchangeRateSync');

const MINUTE = 60_000;
/**
 * The rate starts at 0, so any other value was put there by the code under test.
 */
const choose = (code: string) => store.dispatch(setCurrency({ ...currencyEntry(code)!, rate: 0 }));
const rate = () => store.getState().loginReducer.currency.rate;

function comeBack() {
  device.change({ appState: 'background' });
  device.change({ appState: 'active' });
}

/** Whether new rates were fetched. */
async function hasAsked() {
  // The service is loaded by a dynamic import, so its call comes only after that has settled.
  // Clearing the mock makes each check count from the previous one.
  await vi.dynamicImportSettled();
  const asked = vi.mocked(loadStravoExchangeRates).mock.calls.length > 0;
  vi.mocked(loadStravoExchangeRates).mockClear();
  return asked;
}

beforeEach(() => {
  // Only `Date` is faked; real timers keep running for the imports awaited above.
  vi.useFakeTimers({ toFake: ['Date'] });
  return () => vi.useRealTimers();
});

test('rates are asked for when they are old, or when one is missing', async () => {
  setQuotes({ EUR: 0.9 });
  choose('EUR');
  const stop = keepRatesFresh();
  expect(rate()).toBe(0.9);

  vi.setSystemTime(Date.now() + 59 * MINUTE);
  comeBack();
  expect(await hasAsked()).toBe(false);
  // 59 + 2 = 61 minutes, just past the maximum age of 60.
  vi.setSystemTime(Date.now() + 2 * MINUTE);
  comeBack();
  expect(await hasAsked()).toBe(true);
  // Offline, rates that are merely old aren't fetched again.
  setNetworkOnline(false);
  setNetworkOnline(true);
  expect(await hasAsked()).toBe(false);

  vi.mocked(loadStravoExchangeRates).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  choose('GBP');
  expect(await hasAsked()).toBe(true);
  // A network failure leaves the rate at 0 and isn't recorded as an error.
  expect([rate(), vi.mocked(recordErrorOnce).mock.calls]).toEqual([0, []]);
  vi.mocked(loadStravoExchangeRates).mockResolvedValueOnce({ GBP: 0.8 });
  setNetworkOnline(false);
  setNetworkOnline(true);
  expect(await hasAsked()).toBe(true);
  expect(rate()).toBe(0.8);

  stop();
  choose('JPY');
  comeBack();
  expect(await hasAsked()).toBe(false);
});
