/*
 * Feeds stored states of several versions to `migrate` and compares the slices that come out with
 * the initial ones. The version decides which steps run: 14 passes through all of them, while 25
 * and above skip them and exercise only the merging with initial values and the final check of
 * choices. Expectations are built from `initialStates`, so a new field with a default needs no
 * change here.
 */
import '@app/testing/browser';
import { expect, test } from 'vitest';
import { defaultSettings } from '@app/config/scannerSettings';
import { currencyEntry } from '@app/lib/currency';
import { initialStates } from '../reducers';
import { migrate } from './migrate';

const stored = (version: number, slices: object) => ({ _persist: { version, rehydrated: true }, ...slices });

test('settings of an early version keep what still means something', () => {
  // Version 14 is below each step's, so all run in order: 17 adds `pauseForMultiMatch`, 22 turns
  // 'ho' into 'h' and empties `filterSet`, and 25 removes the collection. `friendReducer` is
  // dropped because no initial state bears its name.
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
  // Version 25 is not below 25, so no step runs and only the final currency check acts on the
  // rate. The text '0.92' becomes a number; 0 and 'soon' leave the rate out.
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
      listReducer: {
        region: 'kr',
        changeWindow: '1yr',
        sortOrderSets: 'hot',
        sortOrderLists: 'hot',
        sortOrderSealed: 'hot',
        sortFilterCards: { sortOrder: 'hot' },
      },
    }),
  ],
  [
    'nothing where something belongs',
    stored(28, {
      loginReducer: { username: null },
      listReducer: { selectedListId: null, sortFilterCards: {} },
    }),
  ],
  [
    'a scanner mode that is gone',
    stored(28, { cardScannerReducer: { settings: { ...defaultSettings, mode: 3 } } }),
  ],
])('stored: %s', (_, state) => {
  // This holds only if the final checks leave the initial values themselves unchanged, so a
  // default outside its list of choices fails here too.
  expect(migrate(state)).toEqual(initialStates);
});

test('a later version keeps what this one knows, and what it does not', () => {
  // `shelf` has no initial value to be compared with, so it passes whatever its kind.
  const state = migrate(stored(40, { listReducer: { selectedListId: '3', shelf: 'top' } }));
  expect(state.listReducer).toEqual({ ...initialStates.listReducer, selectedListId: '3', shelf: 'top' });
});

test('of lists, filters and currencies in a form that is unknown here, what can be shown stays', () => {
  const { listReducer, loginReducer } = migrate(
    stored(40, {
      loginReducer: { currency: { code: 'EUR' } },
      listReducer: {
        recentSearches: [{ term: 'owl' }, 'fox'],
        recentViewedCards: [null, '7'],
        stickyFilter: { types: null, rarity: { Rare: true } },
      },
    }),
  );
  expect(loginReducer.currency).toEqual(currencyEntry('EUR'));
  // Entries are judged one by one: the record and the null go, and the texts beside them stay.
  expect([listReducer.recentSearches, listReducer.recentViewedCards]).toEqual([['fox'], ['7']]);
  // A filter whose value is no record is removed alone, so `types` doesn't take `rarity` with it.
  expect(listReducer.stickyFilter).toEqual({ rarity: { Rare: true } });
});
