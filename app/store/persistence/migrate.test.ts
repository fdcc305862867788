import '@app/testing/browser';
import { expect, test } from 'vitest';
import { currencyEntry } from '@app/lib/currency';
import { initialStates } from '../reducers';
import { migrate } from './migrate';

const stored = (version: number, slices: object) => ({ _persist: { version, rehydrated: true }, ...slices });

test('settings of an early version keep what still means something', () => {
  const state = migrate(
    stored(14, {
      loginReducer: { username: 'anna', currency: { code: 'XAU', rate: 1 }, startupCount: 7 },
      themeReducer: { isDark: true, showLowHigh: true },
      listReducer: { defaultListId: '3', collection: { 3: {} }, recentViewedCards: ['1'], region: 'jp' },
      cardScannerReducer: { settings: { mode: 2, defaultVariant: 'ho', filterSet: 'set:Base:1' } },
      friendReducer: { friends: [] },
    }),
  );
  expect(state).toEqual({
    ...initialStates,
    loginReducer: {
      ...initialStates.loginReducer,
      username: 'anna',
      startupCount: 7,
      currency: { ...currencyEntry('USD'), rate: 1 },
      currencyResetNotice: true,
    },
    themeReducer: { ...initialStates.themeReducer, isDark: true },
    listReducer: { ...initialStates.listReducer, region: 'jp' },
    cardScannerReducer: {
      ...initialStates.cardScannerReducer,
      settings: { mode: 2, defaultVariant: 'h', filterSet: '', pauseForMultiMatch: true },
    },
  });
});

test.each([
  ['a number', 0.92, { rate: 0.92 }],
  ['a text', '0.92', { rate: 0.92 }],
  ['nothing', 0, {}],
  ['no number', 'soon', {}],
])('a currency whose rate was stored as %s', (_, rate, expected) => {
  const { loginReducer } = migrate(stored(25, { loginReducer: { currency: { code: 'EUR', rate } } }));
  expect(loginReducer.currency).toEqual({ ...currencyEntry('EUR'), ...expected });
  expect(loginReducer.currencyResetNotice).toBe(false);
});

test.each([
  ['nothing', undefined],
  ['no settings at all', [1, 2]],
  ['slices and fields of another kind', stored(28, { listReducer: null, themeReducer: 'dark' })],
  [
    'lists and records of another kind',
    stored(28, {
      listReducer: { recentSearches: null, stickyFilter: [], sortFilterCards: 'cardasc' },
      loginReducer: { currency: null },
    }),
  ],
  [
    'choices that only a later version has',
    stored(40, {
      loginReducer: { initialRouteName: 'ShopTab' },
      listReducer: { region: 'kr', changeWindow: '1yr' },
    }),
  ],
])('stored: %s', (_, state) => {
  expect(migrate(state)).toEqual(initialStates);
});

test('a later version keeps what this one knows, and what it does not', () => {
  const state = migrate(stored(40, { listReducer: { selectedListId: '3', shelf: 'top' } }));
  expect(state.listReducer).toEqual({ ...initialStates.listReducer, selectedListId: '3', shelf: 'top' });
});
