/** Brings what any earlier version stored to the form of this one. */
import { TABS } from '@app/actions/loginActions';
import { isRegion, toChangeWindow } from '@app/lib/catalog/regions';
import { CARD_SORT_ORDERS, toSealedSortOrder } from '@app/lib/catalog/sortOrders';
import { mapV3VariantSetting } from '@app/lib/catalog/variantTypes';
import { currencyEntry, isSupportedCurrency, readRate } from '@app/lib/currency';
import { defaultSettings } from '@app/config/scannerSettings';
import { isObject, isText, type Fields } from '@app/utils/validation';
import { initialStates, type Slices } from '../reducers';
import { LIST_SORT_ORDERS, SET_SORT_ORDERS, type ListState } from '../slices/list';
import type { LoginState } from '../slices/login';

export const VERSION = 28;

type Stored = Readonly<Record<string, Fields>>;

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value);

/** Code that expects a text, a list or a record would fail on anything else. */
function fits(field: string, value: unknown, initial: unknown): boolean {
  // `deviceLanguage` is a text on most devices, and null on those whose language the app doesn't speak.
  if (field === 'deviceLanguage') return value === null || typeof value === 'string';
  return initial == null || (value !== null && kindOf(value) === kindOf(initial));
}

/** The stored fields over the initial ones, so that those that came with a later version are there too. */
function withDefaults(initial: object, stored: unknown): Fields {
  if (!isObject(stored)) return { ...initial };
  const usable = Object.entries(stored).filter(([field, value]) =>
    fits(field, value, (initial as Fields)[field]),
  );
  return { ...initial, ...Object.fromEntries(usable) };
}

const without = (fields: Fields, ...gone: string[]): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([field]) => !gone.includes(field)));

/** The migrations, oldest first: each changes one slice of a state that is older than its version. */
const STEPS: readonly (readonly [
  version: number,
  slice: keyof Slices,
  change: (fields: Fields) => Fields,
])[] = [
  [16, 'reviewReducer', (fields) => without(fields, 'lastPurchaseAt', 'firstLaunchAt')],
  [
    17,
    'cardScannerReducer',
    (fields) => ({
      ...fields,
      settings: { pauseForMultiMatch: defaultSettings.pauseForMultiMatch, ...(fields.settings as Fields) },
    }),
  ],
  [
    21,
    'cardScannerReducer',
    (fields) => ({ ...fields, settings: without(fields.settings as Fields, 'centeringMode') }),
  ],
  // Cards, sets and printings got other ids.
  [
    22,
    'listReducer',
    (fields) => ({ ...without(fields, 'setsUpdatedv1', 'setsList'), recentViewedCards: [] }),
  ],
  [22, 'themeReducer', (fields) => without(fields, 'showLowHigh')],
  [
    22,
    'cardScannerReducer',
    (fields) => {
      const settings = fields.settings as Fields;
      const variant = settings.defaultVariant;
      return {
        ...fields,
        settings: {
          ...without(settings, 'filterSetNeedsV4Map'),
          defaultVariant: typeof variant === 'string' ? mapV3VariantSetting(variant) : 'primary',
          filterSet: '',
        },
      };
    },
  ],
  // The collection moved to a database of its own.
  [
    25,
    'listReducer',
    (fields) => ({
      ...without(
        fields,
        'defaultListId',
        'collectionUndo',
        'wishlist',
        'wishlistUndo',
        'wishlistAddedCount',
        'collectionHistory',
        'collection',
        'collectionRowIds',
        'watchlists',
        'watchlistItems',
        'cardTotals',
        'setTotals',
        'sync',
      ),
      selectedListId: '',
    }),
  ],
];

/**
 * Replaces a currency that this version doesn't offer by dollars, and gives the others their current name and symbol.
 */
function withOfferedCurrency(login: LoginState): LoginState {
  const { code, rate: stored } = login.currency;
  if (!isSupportedCurrency(code)) {
    return { ...login, currency: { ...currencyEntry('USD'), rate: 1 }, currencyResetNotice: true };
  }
  const rate = readRate(stored);
  return { ...login, currency: { ...currencyEntry(code), ...(rate !== null && { rate }) } };
}

const oneOf = <Choice>(choices: readonly Choice[], stored: Choice, initial: Choice) =>
  choices.includes(stored) ? stored : initial;

const textsIn = (list: readonly unknown[]) => list.filter(isText);

function withKnownListChoices(list: ListState): ListState {
  const initial = initialStates.listReducer;
  const cards = { ...initial.sortFilterCards, ...list.sortFilterCards };
  return {
    ...list,
    recentViewedCards: textsIn(list.recentViewedCards),
    recentSearches: textsIn(list.recentSearches),
    sortOrderLists: oneOf(LIST_SORT_ORDERS, list.sortOrderLists, initial.sortOrderLists),
    sortOrderSets: oneOf(SET_SORT_ORDERS, list.sortOrderSets, initial.sortOrderSets),
    sortOrderSealed: toSealedSortOrder(list.sortOrderSealed),
    sortFilterCards: {
      ...cards,
      sortOrder: oneOf(CARD_SORT_ORDERS, cards.sortOrder, initial.sortFilterCards.sortOrder),
    },
    changeWindow: toChangeWindow(list.changeWindow),
    region: isRegion(list.region) ? list.region : initial.region,
    stickyFilter: Object.fromEntries(
      Object.entries(list.stickyFilter).filter(([, values]) => isObject(values)),
    ),
  };
}

/** The scanner had a third mode once. */
const RETIRED_SCANNER_MODE = 3;

/**
 * Resets choices that this version doesn't know, such as those stored by a newer one: a screen that failed on one would
 * fail at every start.
 */
function withKnownChoices({ loginReducer, listReducer, cardScannerReducer, ...others }: Slices): Slices {
  const { settings } = cardScannerReducer;
  return {
    ...others,
    loginReducer: {
      ...withOfferedCurrency(loginReducer),
      initialRouteName: oneOf(TABS, loginReducer.initialRouteName, TABS[0]),
    },
    listReducer: withKnownListChoices(listReducer),
    cardScannerReducer: {
      ...cardScannerReducer,
      settings:
        settings.mode === RETIRED_SCANNER_MODE ? { ...settings, mode: defaultSettings.mode } : settings,
    },
  };
}

/** Never fails: what can't be used takes its initial value. Slices that no longer exist are left out. */
export function migrate(stored: unknown): Slices {
  const slices: Stored = isObject(stored) ? (stored as Stored) : {};
  const version = Number(slices._persist?.version ?? VERSION);
  const state: Record<string, Fields> = {};
  for (const [name, initial] of Object.entries(initialStates))
    state[name] = withDefaults(initial, slices[name]);
  for (const [since, slice, change] of STEPS) if (version < since) state[slice] = change(state[slice]!);
  return withKnownChoices(state as unknown as Slices);
}
