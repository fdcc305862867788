/*
 * Runs real actions through all reducers and checks the slices that come out. The cases cover
 * signing out and in, actions that must leave every slice identical, the order and limits of the
 * histories, following the device's language, and resetting scanner settings. The bare import
 * stands first so that it runs before the slices, which read the device's language and currency as
 * they load.
 */
import '@app/testing/browser';
import { describe, expect, test } from 'vitest';
import * as collection from '@app/actions/collectionActions';
import { setLanguage, syncDeviceLanguage } from '@app/actions/languageActions';
import * as login from '@app/actions/loginActions';
import { resetDefaultSettings, updateSetting } from '@app/actions/scannerActions';
import * as temp from '@app/actions/tempActions';
import { currencyEntry } from '@app/lib/currency';
import type { AppAction } from '../handle';
import { initialStates, rootReducers, type Slices } from '../reducers';

/** The slices after the actions. */
function after(actions: AppAction[], start: Partial<Slices> = {}): Slices {
  // Hands every action to every reducer, since one action such as signing out can concern several
  // slices.
  const reduceAll = (state: Slices, action: AppAction) =>
    Object.fromEntries(
      Object.entries(rootReducers).map(([name, reduce]) => [
        name,
        (reduce as (slice: unknown, action: AppAction) => unknown)(state[name as keyof Slices], action),
      ]),
    ) as Slices;
  // A slice in `start` replaces the initial one whole, so it has to be complete.
  return actions.reduce(reduceAll, { ...initialStates, ...start });
}

const ANNA = { uid: 'anna', username: 'anna', email: 'anna@cards.example', photoURL: 'photo' };

test('what belongs to the device outlives the account', () => {
  const euro = { ...currencyEntry('EUR'), rate: 0.92 };
  const filter = { rarity: { Rare: true } };
  // Moves many fields away from their initial values, so that the checks below can tell what was
  // kept from what was reset.
  const signedIn = after([
    login.requestLogin({ ...ANNA, v3MigratedAt: '2024-05-01' }),
    login.recordLastLoginMethod('apple'),
    login.incrementStartup(),
    login.initialRouteName({ initialRouteName: 'ScanTab' }),
    login.setCurrency(euro),
    collection.setRegion('jp'),
    collection.saveSortOrderSets('datedesc'),
    collection.setFilterSticky(true, filter),
    collection.setSelectedListId('7'),
    collection.addRecentSearch('pika'),
    collection.replaceListId('-1', '7', 0, 0),
    temp.setOffline(true),
  ]);
  const { loginReducer, listReducer, tempReducer, ...others } = after([login.logOut()], signedIn);

  // The account's fields are back to their initial values, while the currency keeps its rate of
  // 0.92. `toEqual` passes over undefined properties, so `reviewHasOptedOut` needn't be listed.
  expect(loginReducer).toEqual({
    ...initialStates.loginReducer,
    lastLoginMethod: 'apple',
    startupCount: 1,
    initialRouteName: 'ScanTab',
    currency: euro,
  });
  // The selected list, the search and the rarity filter are gone; only the flag that makes filters
  // stick remains.
  expect(listReducer).toEqual({
    ...initialStates.listReducer,
    region: 'jp',
    sortOrderSets: 'datedesc',
    filterSticky: true,
  });
  // Being offline is a matter of the device, so it outlasts the account.
  expect(tempReducer).toEqual({ ...initialStates.tempReducer, offline: true });
  expect(others).toEqual({
    themeReducer: signedIn.themeReducer,
    cardScannerReducer: signedIn.cardScannerReducer,
    reviewReducer: signedIn.reviewReducer,
    i18nReducer: signedIn.i18nReducer,
  });
});

// The last column is the time expected after the second sign-in. A new time wins; without one the
// stored time stays only if the uid is the same. A missing uid counts as null, which differs from
// 'anna'.
test.each([
  ['the same account, without a time', { uid: 'anna' }, '2024-05-01'],
  ['the same account, with another time', { uid: 'anna', v3MigratedAt: '2025-01-01' }, '2025-01-01'],
  ['another account', { uid: 'ben' }, null],
  ['no account', {}, null],
])('%s signs in after a collection was brought over', (_, account, time) => {
  const { loginReducer } = after([
    login.requestLogin({ ...ANNA, v3MigratedAt: '2024-05-01' }),
    login.requestLogin({ username: 'x', email: null, ...account }),
  ]);
  expect(loginReducer.v3MigratedAt).toBe(time);
  expect(loginReducer.email).toBe(ANNA.email);
});

describe('what changes nothing renders nothing', () => {
  // One object for both the start and the action below, because the reducer compares filters by
  // identity; a second `{}` would count as a change.
  const filter = {};
  // Prepared so that the actions below repeat what is already there, such as 'jp' and 'pika', or
  // carry something a reducer must ignore, such as an unknown region, another user's uid or a type
  // named like an inherited method.
  const start = after([
    login.requestLogin(ANNA),
    collection.setRegion('jp'),
    collection.addRecentSearch('pika'),
    collection.setFilterSticky(true, filter),
    temp.setV3Import({ phase: 'running' }),
  ]);
  test.each<AppAction>([
    { type: 'toString' } as never,
    login.clearCurrencyResetNotice(),
    login.updateUserInfo('photoURL', 'other'),
    login.setV3MigratedAt('ben', '2025'),
    collection.setRegion('fr' as never),
    collection.setRegion('jp'),
    collection.addRecentSearch('  pika '),
    collection.addRecentSearch('  '),
    collection.applyListFilter(filter),
    syncDeviceLanguage('en'),
    temp.setOffline(false),
    temp.setSyncing(false),
    temp.setFirstListPending(false, 'anna'),
    temp.hideWatchlistPicker(),
    temp.setV3Import({ phase: 'running' }),
    updateSetting('centeringMode' as never, 1 as never),
  ])('$type', (action) => {
    const end = after([action], start);
    // `toBe` asks for the very same object, so an equal copy fails. Saving also goes by identity,
    // and a needless copy would cause a write.
    for (const slice of Object.keys(start) as (keyof Slices)[]) expect(end[slice]).toBe(start[slice]);
  });
});

test('the newest searches and cards stand first, once each', () => {
  // Ids '1' to '31', one more than the limit of 30, so '1' falls out.
  const viewed = Array.from({ length: 31 }, (_, index) => collection.addRecentViewedCard(String(index + 1)));
  // 'set 0' to 'set 20', one more than the limit of 20, so 'set 0' falls out.
  const searched = Array.from({ length: 21 }, (_, index) => collection.addRecentSearch(`set ${index}`));
  const { listReducer } = after([
    ...viewed,
    collection.addRecentViewedCard('5'),
    ...searched,
    collection.addRecentSearch(' SET 9 '),
    collection.removeRecentSearch('Set 20'),
  ]);
  expect(listReducer.recentViewedCards).toHaveLength(30);
  // Viewing '5' again moves it ahead of '31', which had been the newest.
  expect(listReducer.recentViewedCards.slice(0, 2)).toEqual(['5', '31']);
  expect(listReducer.recentViewedCards).not.toContain('1');
  // ' SET 9 ' takes the place of 'set 9', which leaves 20 searches; removing 'Set 20' leaves 19.
  expect(listReducer.recentSearches).toHaveLength(19);
  // The new spelling is kept, trimmed. 'set 19' comes second because 'set 20' was removed.
  expect(listReducer.recentSearches.slice(0, 2)).toEqual(['SET 9', 'set 19']);
});

test.each([
  ['stays as it was', 'de', { language: 'fr', deviceLanguage: 'de' }],
  ['gets another language', 'es', { language: 'es', deviceLanguage: 'es' }],
  ['gets one that the app does not speak', null, { language: 'fr', deviceLanguage: null }],
])('the device %s after its user chose French here', (_, code, expected) => {
  // The device was last seen in German. Seeing 'de' again changes nothing, 'es' overrides the
  // French chosen in the app, and null is only remembered.
  const start = { i18nReducer: { language: 'de', hasSelectedLanguage: true, deviceLanguage: 'de' } };
  const { i18nReducer } = after([setLanguage('fr'), syncDeviceLanguage(code)], start);
  expect(i18nReducer).toEqual({ hasSelectedLanguage: true, ...expected });
});

test('scanner settings go back one by one or all at once', () => {
  const changed = after([updateSetting('mode', 4), updateSetting('torchStrength', 0.5)]);
  // Each call starts from `changed`, so the first reset can't influence the second.
  const settingsAfter = (action: AppAction) => after([action], changed).cardScannerReducer.settings;
  // Only `mode` returns from 4 to its default of 1; the torch keeps its 0.5.
  expect(settingsAfter(resetDefaultSettings(['mode']))).toMatchObject({ mode: 1, torchStrength: 0.5 });
  expect(settingsAfter(resetDefaultSettings())).toEqual(initialStates.cardScannerReducer.settings);
});
