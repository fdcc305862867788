import type { CardFilter, ListKeys } from '@app/lib/cardFilter';
import type { CollectedStats } from './counts';

export interface StatsRaritiesProps {
  /** The list's items. */
  cardsArray?: readonly string[];
  listKeys?: ListKeys;
  keysReady?: boolean;
  /** Counted by the screen, where it has better means. */
  collectedStats?: CollectedStats | null;
  filter?: CardFilter;
  /** Without it nothing can be tapped. */
  setFilter?: (filter: CardFilter) => void;
  /** Shows how many cards there are, without how many of them are owned. */
  hideTotals?: boolean;
  /** Few printings are shown at once, without a button that opens them. */
  autoExpandVariants?: boolean;
  /** Under this name the header's height is remembered for its placeholder. */
  layoutKey?: string;
  /** The statistics are the first thing in the header. */
  leading?: boolean;
}

export interface StatsRaritiesSkeletonProps extends Pick<
  StatsRaritiesProps,
  'layoutKey' | 'autoExpandVariants' | 'leading'
> {
  withToggle?: boolean;
  /** Tells screen readers that it is loading; false inside a larger placeholder, which does that itself. */
  grouped?: boolean;
}
