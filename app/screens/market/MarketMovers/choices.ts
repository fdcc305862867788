/** What the user can narrow the movers down by. Each list begins with what is chosen at first. */
import { MOVER_TIMEFRAMES, type MoverTimeframe } from '@app/lib/catalog/market/movers';
import type { MoverDirection, MoveType, PriceBand } from '@app/lib/catalog/market/moves';
import type { MarketProduct } from '@app/lib/market/indexes';

export const DIRECTIONS: readonly MoverDirection[] = ['gainers', 'losers'];
export const PRODUCTS: readonly MarketProduct[] = ['cards', 'sealed', 'both'];
export const SORTS = ['pct', 'value'] as const;
export const MOVE_TYPES: readonly ('all' | MoveType)[] = ['all', 'sustained', 'sudden'];

interface Refinements {
  band: PriceBand;
  moveType: 'all' | MoveType;
  /** A rarity bucket. */
  rarity: string | null;
}

export const UNREFINED: Refinements = { band: 'any', moveType: 'all', rarity: null };

export interface Choices extends Refinements {
  direction: MoverDirection;
  product: MarketProduct;
  timeframe: MoverTimeframe;
  sort: (typeof SORTS)[number];
}

export const firstChoices = (timeframe: string | undefined): Choices => ({
  ...UNREFINED,
  direction: 'gainers',
  product: 'cards',
  timeframe: MOVER_TIMEFRAMES.find((known) => known === timeframe) ?? '7d',
  sort: 'pct',
});
