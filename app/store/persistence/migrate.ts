/** Brings what any earlier version stored to the form of this one. */
import { TABS } from '@app/actions/loginActions';
import { isRegion, toChangeWindow } from '@app/lib/catalog/regions';
import { mapV3VariantSetting } from '@app/lib/catalog/variantTypes';
import { currencyEntry, isSupportedCurrency } from '@app/lib/currency';
import { defaultSettings } from '@app/config/scannerSettings';
import { initialStates, type Slices } from '../reducers';

export const VERSION = 28;

type Fields = Readonly<Record<string, unknown>>;
type Stored = Readonly<Record<string, Fields>>;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value);

/** Code that expects a list or a record would fail on anything else. Null may stand for any plain value. */
const fits = (value: unknown, initial: unknown) =>
  initial == null || (value === null ? typeof initial !== 'object' : kindOf(value) === kindOf(initial));

/** The stored fields over the initial ones, so that those that came with a later version are there too. */
function laidOver(initial: object, stored: unknown): Fields {
  if (!isRecord(stored)) return { ...initial };
  const usable = Object.entries(stored).filter(([field, value]) => fits(value, (initial as Fields)[field]));
  return { ...initial, ...Object.fromEntries(usable) };
}

const without = (fields: Fields, ...gone: string[]): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([field]) => !gone.includes(field)));

/** What changed in a slice with a version, oldest first. */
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
  [26, 'loginReducer', withOfferedCurrency],
];

/** Some currencies are no longer offered, and others are written otherwise. */
function withOfferedCurrency(fields: Fields): Fields {
  const { code, rate } = fields.currency as Fields;
  if (!isSupportedCurrency(code)) {
    return { ...fields, currency: { ...currencyEntry('USD'), rate: 1 }, currencyResetNotice: true };
  }
  const known = typeof rate === 'string' ? parseFloat(rate) : rate;
  const usable = typeof known === 'number' && Number.isFinite(known) && known > 0;
  return { ...fields, currency: { ...currencyEntry(code), ...(usable && { rate: known }) } };
}

/** A later version may have offered more than this one can show. */
function withKnownChoices({ loginReducer, listReducer, ...others }: Slices): Slices {
  const { initialRouteName: tab } = loginReducer;
  const { region, changeWindow } = listReducer;
  return {
    ...others,
    loginReducer: { ...loginReducer, initialRouteName: TABS.includes(tab) ? tab : TABS[0] },
    listReducer: {
      ...listReducer,
      region: isRegion(region) ? region : initialStates.listReducer.region,
      changeWindow: toChangeWindow(changeWindow),
    },
  };
}

/** Never fails: what can't be used takes its initial value. Slices that no longer exist are left out. */
export function migrate(stored: unknown): Slices {
  const slices: Stored = isRecord(stored) ? (stored as Stored) : {};
  const version = Number(slices._persist?.version ?? VERSION);
  const state: Record<string, Fields> = {};
  for (const [name, initial] of Object.entries(initialStates)) state[name] = laidOver(initial, slices[name]);
  for (const [since, slice, change] of STEPS) if (version < since) state[slice] = change(state[slice]!);
  return withKnownChoices(state as unknown as Slices);
}
