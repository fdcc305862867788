/** The window in which the values of sets are compared. */
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';

export const SET_VALUE_TIMEFRAME_KEY = 'market.setValueTimeframe';
export const SET_VALUE_TIMEFRAMES = ['7d', '30d', '3m', '6m'] as const;
/**
 * Derived from the list, so a window added there belongs to the type and passes the guard below
 * without further changes.
 */
type SetValueTimeframe = (typeof SET_VALUE_TIMEFRAMES)[number];
export const DEFAULT_SET_VALUE_TIMEFRAME: SetValueTimeframe = '7d';

/**
 * The cast only satisfies the type of `includes`; whether a value is accepted depends on the list
 * alone.
 */
const choice = storedChoice(
  SET_VALUE_TIMEFRAME_KEY,
  (value): value is SetValueTimeframe => SET_VALUE_TIMEFRAMES.includes(value as SetValueTimeframe),
  DEFAULT_SET_VALUE_TIMEFRAME,
);

export const readSetValueTimeframe = (): SetValueTimeframe => choice.value;

export const useSetValueTimeframe = () => [useLiveValue(choice), choice.set] as const;
