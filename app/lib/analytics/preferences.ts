/** The choices that the analyses store between visits, and the tabs and dimensions that they offer. */
import { keyValueStore } from '@platform/keyValue';
import { storedChoice } from '@app/utils/storedChoice';
import { readStoredJson } from '@app/utils/storedJson';
import { isText, object, where } from '@app/utils/validation';
import { DIMENSIONS } from './allocation';
import { GRADE_TARGETS } from './grading';
import { GRADING_FILTERS, PRODUCT_FILTERS } from './scope';

/**
 * The order here is the order in which offeredTabs returns them, and the type follows from the
 * list.
 */
export const ANALYTICS_TABS = ['overview', 'allocation', 'completion', 'selling', 'grading', 'sold'] as const;
export type AnalyticsTab = (typeof ANALYTICS_TABS)[number];

export const SET_ANALYTICS_TABS = ['overview', 'market', 'completion', 'selling', 'grading'] as const;
export type SetAnalyticsTab = (typeof SET_ANALYTICS_TABS)[number];

export const WATCHLIST_ANALYTICS_TABS = ['overview', 'breakdown'] as const;
export type WatchlistAnalyticsTab = (typeof WATCHLIST_ANALYTICS_TABS)[number];

export const SET_DIMENSIONS = ['rarity', 'printing', 'condition', 'grading', 'grade'] as const;
export type SetDimension = (typeof SET_DIMENSIONS)[number];

/**
 * Derived from DIMENSIONS, so a dimension added there shows up here as well unless it is excluded
 * by name.
 */
export const WATCHLIST_DIMENSIONS = DIMENSIONS.filter(
  (dimension) => dimension !== 'condition' && dimension !== 'list',
);

export const WATCHLIST_LIST_SORTS = ['value', 'toBuy', 'complete', 'cards', 'name'] as const;
export type WatchlistListSort = (typeof WATCHLIST_LIST_SORTS)[number];

/**
 * Each condition can only remove its own tab; the others stay whatever the flags say. Without
 * sales but with grading, the result is the whole list except 'sold'.
 */
export const offeredTabs = (withSold: boolean, withGrading: boolean): AnalyticsTab[] =>
  ANALYTICS_TABS.filter((tab) => (tab !== 'sold' || withSold) && (tab !== 'grading' || withGrading));

export const offeredSetTabs = (withGrading: boolean): SetAnalyticsTab[] =>
  SET_ANALYTICS_TABS.filter((tab) => tab !== 'grading' || withGrading);

/**
 * Choices are stored under these names, so after a change to one of them the choice saved before
 * is no longer found.
 */
export const ANALYTICS_DIMENSION_KEY = 'analytics.dimension';
export const ANALYTICS_PRODUCT_KEY = 'analytics.product';
export const ANALYTICS_GRADING_KEY = 'analytics.grading';
export const ANALYTICS_GRADE_TARGET_KEY = 'analytics.gradeTarget';
export const ANALYTICS_GRADING_COST_KEY = 'analytics.gradingCost';
export const SET_ANALYTICS_DIMENSION_KEY = 'setAnalytics.dimension';
export const WATCHLIST_LIST_SORT_KEY = 'watchlistAnalytics.listSort';

/** A view reads its choice when it opens and keeps it: another one's later choice doesn't move it. */
function storedPreference<Choice extends string>(key: string, choices: readonly Choice[], fallback: Choice) {
  // The cast only satisfies the parameter type of includes; at run time a value of any kind can be
  // tested, and what isn't in the list is refused.
  const isChoice = (value: unknown): value is Choice => choices.includes(value as Choice);
  const stored = storedChoice(key, isChoice, fallback);
  // A reader and a writer around the same stored choice. The tuple type lets callers take them
  // apart under their own names without mixing up their types.
  return [() => stored.value, (choice: Choice) => stored.set(choice)] as const;
}

/**
 * Each pair is created once, when the module loads, and shared by all who import it. The last
 * argument is the fallback and has to be one of the choices.
 */
export const [readDimension, writeDimension] = storedPreference(ANALYTICS_DIMENSION_KEY, DIMENSIONS, 'set');
export const [readProduct, writeProduct] = storedPreference(ANALYTICS_PRODUCT_KEY, PRODUCT_FILTERS, 'all');
export const [readGrading, writeGrading] = storedPreference(ANALYTICS_GRADING_KEY, GRADING_FILTERS, 'all');
export const [readGradeTarget, writeGradeTarget] = storedPreference(
  ANALYTICS_GRADE_TARGET_KEY,
  GRADE_TARGETS,
  'psa10',
);
export const [readSetDimension, writeSetDimension] = storedPreference(
  SET_ANALYTICS_DIMENSION_KEY,
  SET_DIMENSIONS,
  'rarity',
);
export const [readWatchlistListSort, writeWatchlistListSort] = storedPreference(
  WATCHLIST_LIST_SORT_KEY,
  WATCHLIST_LIST_SORTS,
  'value',
);

/** What it costs the user to have one card graded. */
export interface GradingCost {
  /**
   * In units of the currency below, not in US dollars unless that is the currency.
   */
  amount: number;
  /** The code of the currency in which it was typed. */
  currency: string;
}

export const GRADING_COST_MAX = 100_000;

/**
 * Zero is not a valid amount, while the maximum itself is. NaN fails both comparisons, and
 * Infinity exceeds the maximum.
 */
export const isGradingCostAmount = (value: unknown): value is number =>
  typeof value === 'number' && value > 0 && value <= GRADING_COST_MAX;

/**
 * What is read from storage must have this shape. The currency is tested for its form alone, three
 * capital letters: 'EUR' passes and 'eur' doesn't.
 */
const gradingCost = object<GradingCost>({
  amount: where(isGradingCostAmount),
  currency: where((value) => isText(value) && /^[A-Z]{3}$/.test(value)),
});

/** Null when no valid cost is stored. */
export function readGradingCost(): GradingCost | null {
  const stored = readStoredJson(ANALYTICS_GRADING_COST_KEY, gradingCost);
  // Passes null on, and otherwise builds a new object with just the two known fields.
  return stored && { amount: stored.amount, currency: stored.currency };
}

export function writeGradingCost(cost: GradingCost | null): void {
  // Null clears the stored cost, so that the next read finds none.
  if (cost === null) return keyValueStore().remove(ANALYTICS_GRADING_COST_KEY);
  const { amount, currency } = cost;
  // Picks out the two fields so that anything else the object carries isn't stored.
  keyValueStore().set(ANALYTICS_GRADING_COST_KEY, JSON.stringify({ amount, currency }));
}
