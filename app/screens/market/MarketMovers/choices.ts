/** The filters of the movers. The first option of each is its default. */
import { MOVER_TIMEFRAMES } from '@app/lib/catalog/market/movers';
import { UNREFINED, type MoversFilter } from '@app/lib/market/useMovers';

/**
 * The order of each list is also the order in which its options are shown.
 */
export const DIRECTIONS: readonly MoversFilter['direction'][] = ['gainers', 'losers'];
export const PRODUCTS: readonly MoversFilter['product'][] = ['cards', 'sealed', 'both'];
export const SORTS: readonly MoversFilter['sort'][] = ['pct', 'value'];
export const MOVE_TYPES: readonly MoversFilter['moveType'][] = ['all', 'sustained', 'sudden'];

/**
 * The fields named here override those of UNREFINED, which supplies the rest. Their values repeat
 * the first entries of the lists above and must be changed along with them. An unknown or missing
 * timeframe becomes '7d'.
 */
export const firstChoices = (timeframe: string | undefined): MoversFilter => ({
  ...UNREFINED,
  direction: 'gainers',
  product: 'cards',
  timeframe: MOVER_TIMEFRAMES.find((known) => known === timeframe) ?? '7d',
  sort: 'pct',
});
