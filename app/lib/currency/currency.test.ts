/*
 * Checks how exchange rates are read, stored, converted and fetched, and which currency a device
 * starts with. Storage, locale, network and config are replaced by mocks. The rate code keeps its
 * state in module variables, so the tests reset the modules and import them again. Mocks needed
 * after a reset are imported after it too, to be those that the fresh code uses.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/locale', () => ({ deviceLocales: vi.fn() }));
vi.mock('@platform/http', () => ({ request: vi.fn() }));
vi.mock('@app/config/stravo', () => ({ STRAVO_SUPABASE_URL: 'https://cards', STRAVO_ANON_KEY: 'key' }));

const load = async (stored = '') => {
  vi.resetModules();
  (await import('@platform/keyValue')).keyValueStore().set('fx.quotes', stored);
  return import('./index');
};
beforeEach(() => keyValueStore().remove('fx.quotes'));

test('amounts are converted with what is stored, as far as it can be used', async () => {
  // Only EUR passes: its leading number is read, while the lower-case code, the negative rate and
  // the zero are dropped, and "soon" is no time.
  const currency = await load('{"at":"soon","quotes":{"EUR":"0.5 or so","sek":9,"GBP":-1,"JPY":0}}');
  expect(currency.getQuotes()).toEqual({ EUR: 0.5 });
  expect(currency.getQuotesAt()).toBeNull();
  const { toUsd, displayRate } = currency;
  // 10 / 0.5 is 20; no currency means dollars, and a missing rate or an amount of NaN gives null.
  expect([toUsd(10, 'EUR'), toUsd(10, null), toUsd(10, 'SEK'), toUsd(NaN, 'EUR')]).toEqual([
    20,
    10,
    null,
    null,
  ]);
  expect([displayRate('USD'), displayRate('GBP')]).toEqual([1, undefined]);
});

test('new rates are kept, and only a changed one is told', async () => {
  const { setQuotes, subscribeFx, getQuotes, getQuotesAt, getFxVersion } = await load('{broken');
  const heard = vi.fn();
  subscribeFx(heard);
  // Holds nothing usable, so the call returns before a time is stored.
  setQuotes({ EUR: 'none' });
  expect(getQuotesAt()).toBeNull();
  setQuotes({ EUR: 0.9 });
  // The same rate again renews the time but tells nobody, so three usable calls make two changes.
  setQuotes({ EUR: 0.9 });
  setQuotes({ GBP: '0.8' });
  expect(getQuotes()).toEqual({ EUR: 0.9, GBP: 0.8 });
  expect([heard.mock.calls.length, getFxVersion()]).toEqual([2, 2]);
  const { keyValueStore } = await import('@platform/keyValue');
  expect(JSON.parse(keyValueStore().getText('fx.quotes')!)).toEqual({
    at: getQuotesAt(),
    quotes: getQuotes(),
  });
});

test('the first currency is that of the place', async () => {
  const { getLocaleCurrency } = await load();
  const { deviceLocales } = await import('@platform/locale');
  const currencyIn = (region?: string) => {
    vi.mocked(deviceLocales).mockReturnValue([{ tag: '', language: '', region }]);
    return getLocaleCurrency();
  };
  expect(currencyIn('DE')).toEqual({ code: 'EUR', symbol: '€', name: 'Euro', symbol_native: '€' });
  // A region without a currency in the table and a missing region both fall back to dollars, whose
  // rate is fixed at 1.
  expect([currencyIn('US'), currencyIn('AQ'), currencyIn()].map(({ code, rate }) => [code, rate])).toEqual(
    Array(3).fill(['USD', 1]),
  );
});

test('rates come once for all who ask, and an answer without any is a failure', async () => {
  vi.resetModules();
  const { request } = await import('@platform/http');
  const { fetchStravoExchangeRates, loadStravoExchangeRates } =
    await import('@app/services/stravoExchangeRates');
  const answer = (body: unknown, status = 200) =>
    vi.mocked(request).mockResolvedValueOnce(Response.json(body, { status }));
  answer([{ currency: 'EUR', rate_from_usd: '0.9' }, { currency: 'eur', rate_from_usd: 1 }, null]);
  // Both calls come before the answer, so they share one promise and one request.
  const [one, two] = [loadStravoExchangeRates(), loadStravoExchangeRates()];
  expect(await one).toEqual({ EUR: 0.9 });
  expect(one).toBe(two);
  expect(request).toHaveBeenCalledTimes(1);
  answer([]);
  // The empty list arrives with HTTP status 200 and still fails, marked by status 0.
  await expect(loadStravoExchangeRates()).rejects.toMatchObject({ name: 'RatesHttpError', status: 0 });
  answer({}, 503);
  await expect(fetchStravoExchangeRates()).rejects.toMatchObject({ message: 'exchange_rates HTTP 503' });
});
