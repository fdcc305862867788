import type { ComponentType } from 'react';
import type { CardFilter, ListKeys } from '@app/lib/cardFilter';
import type { LiveValue } from '@app/utils/liveValue';

/** Another collector's copies of an item, with their worth in US dollars where that is known and shown. */
export interface ForeignHolding {
  quantity: number;
  valueUsd: number | null;
}

/** The props that a list passes to its header, besides those of the screen. */
export interface ListHeaderProps {
  listKeys: ListKeys;
  keysReady: boolean;
  /** The filter and its setter are only there if the screen's own props have a `setId` or a `cardsArray`. */
  filter?: CardFilter;
  setFilter?: (filter: CardFilter) => void;
}

export interface CardsFlatListProps {
  /** Item ids in the screen's order. Another array loads anew, so keep it while it lasts. */
  cardsArray: readonly string[];
  /**
   * The question that the cards answer, such as a searched text: another one is shown from its first card, while new
   * cards for the same one, such as after an update of the catalogue, leave the list where it is.
   */
  question?: unknown;
  /** The screen is still getting its ids. */
  loading?: boolean;
  /**
   * Scrolls with the cards, above the toolbar. It may change its height whenever it likes, in a movement too: toolbar
   * and cards follow by themselves.
   */
  // Screens give headers of many kinds, each with the props that it knows.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  ListHeaderComponent?: ComponentType<any>;
  headerProps?: Readonly<Record<string, unknown>>;
  /** The filter to begin with. It takes precedence over a remembered one until the user chooses another. */
  initialFilter?: CardFilter;
  /** Another value brings the initial filter back and ends selecting. */
  resetKey?: unknown;
  /** Begin in the order of `cardsArray`. */
  relevanceOrder?: boolean;
  /** The list holds sealed products, which have orders of their own. */
  sealedSort?: boolean;
  hideDateSort?: boolean;
  hideSort?: boolean;
  hideSearch?: boolean;
  showCount?: boolean;
  countLabel?: string;
  /** The screen's own header casts a shadow: no line under the toolbar then. */
  hideStuckEdge?: boolean;
  /** Receives how far the list has gone up. */
  scrollY?: LiveValue<number>;
  /** The collection list that is shown. */
  listId?: string;
  /** The watchlist that is shown. */
  watchlistId?: string;
  isCollection?: boolean;
  /** By item id. The list is another collector's then. */
  foreignHoldings?: ReadonlyMap<number, ForeignHolding>;
  /** That collector keeps values to themselves. */
  hideValues?: boolean;
  hideDescription?: boolean;
  hideCollectionButton?: boolean;
  hideWatchlistButton?: boolean;
  showRank?: boolean;
  /** By item id; without them an item's rank is its place. */
  ranks?: ReadonlyMap<string, number>;
  onRefresh?: () => void;
  refreshing?: boolean;
  /** Shown when the list has no cards at all, not when a filter hides them. */
  emptyText?: string;
  /** The user did something with a card, or scrolls: what led here was worth it. */
  onResultsEngaged?: () => void;
}
