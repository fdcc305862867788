import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import {
  chooseCurrency,
  logOut,
  requestLogin,
  retryCurrencyUpload,
  setCurrency,
  syncAccountCurrency,
} from '@app/actions/loginActions';
import {
  currencyChangeSeq,
  currencyEntry,
  getPendingUpload,
  peekPendingCurrency,
  setQuotes,
} from '@app/lib/currency';
import { notify } from '@app/lib/notices';
import { CurrencyWriteError, updateUserCurrency } from '@app/services/profile';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@app/lib/notices', async (original) => ({
  ...(await original<typeof import('@app/lib/notices')>()),
  notify: vi.fn(),
}));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
vi.mock('@app/services/stravoExchangeRates', () => ({
  loadStravoExchangeRates: async () => Promise.reject(new TypeError('Failed to fetch')),
}));
vi.mock('@app/services/profile', async (original) => ({
  ...(await original<typeof import('@app/services/profile')>()),
  sessionUserId: async () => store.getState().loginReducer.uid,
  updateUserCurrency: vi.fn(async () => {}),
}));
vi.mock('@app/services/userData', async (original) => ({
  ...(await original<typeof import('@app/services/userData')>()),
  // This request never ends, so that no sync does.
  fetchContainers: () => new Promise(() => {}),
}));

const { startWorkers, store } = await import('../index');
await startWorkers();

const settled = () => vi.dynamicImportSettled().then(() => new Promise((resolve) => setTimeout(resolve)));
const shown = () => store.getState().loginReducer.currency.code;
const written = () =>
  vi
    .mocked(updateUserCurrency)
    .mock.calls.splice(0)
    .map(([, code]) => code);
const told = () =>
  vi
    .mocked(notify)
    .mock.calls.splice(0)
    .map(([message]) => Object.values(message)[0]);
const signIn = (serverCode: string | null, mark = currencyChangeSeq()) => {
  store.dispatch(syncAccountCurrency('ann', serverCode, mark));
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  return settled();
};
const choose = (code: string) => {
  store.dispatch(chooseCurrency(code));
  return settled();
};

const refusal = (status: number) => new CurrencyWriteError('response', status, { message: 'refused' });

beforeEach(async () => {
  store.dispatch(logOut());
  for (const key of keyValueStore().keys('currency.')) keyValueStore().remove(key);
  setQuotes({ EUR: 0.9, GBP: 0.8 });
  store.dispatch(setCurrency({ ...currencyEntry('USD'), rate: 1 }));
  await settled();
  vi.clearAllMocks();
});

test("the account's currency comes with its user, and the device's goes to an account without one", async () => {
  await signIn('EUR');
  expect([shown(), written()]).toEqual(['EUR', []]);
  store.dispatch(logOut());
  await signIn(null);
  expect([shown(), written()]).toEqual(['EUR', ['EUR']]);
});

test('a choice made while the account was being asked counts more', async () => {
  const mark = currencyChangeSeq();
  await choose('GBP');
  await signIn('EUR', mark);
  expect([shown(), written()]).toEqual(['GBP', ['GBP']]);
});

test('without a network a choice waits on the device, and is told of once', async () => {
  await signIn('USD');
  vi.mocked(updateUserCurrency).mockRejectedValueOnce(refusal(503)).mockRejectedValueOnce(refusal(0));
  await choose('EUR');
  await choose('GBP');
  expect([shown(), getPendingUpload('ann'), written()]).toEqual(['GBP', 'GBP', ['EUR', 'GBP']]);
  expect(told()).toEqual(['toasts:currency.willSync']);
  store.dispatch(retryCurrencyUpload());
  await settled();
  expect([written(), getPendingUpload('ann')]).toEqual([['GBP'], null]);
});

test('a currency that the account refuses is taken back', async () => {
  await signIn('EUR');
  vi.mocked(updateUserCurrency).mockRejectedValueOnce(refusal(403));
  await choose('GBP');
  expect([shown(), getPendingUpload('ann'), told()]).toEqual(['EUR', null, ['toasts:currency.notSaved']]);
});

test('what nobody can convert is not shown, and waits if it is the account’s', async () => {
  await choose('SEK');
  expect([shown(), told()]).toEqual(['USD', ['toasts:currency.rateUnavailable']]);
  await signIn('SEK');
  expect([shown(), peekPendingCurrency()]).toEqual(['USD', { userId: 'ann', code: 'SEK' }]);
  store.dispatch(logOut());
  expect(peekPendingCurrency()).toBeUndefined();
});
