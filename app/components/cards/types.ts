import type { CardGridLayout } from '@app/components/cards/CardList/cardGridLayout';
import type { ForeignHolding } from '@app/components/cards/CardList/types';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { ChangeWindow } from '@app/lib/catalog/regions';
import type { DisplayCurrency } from '@app/lib/currency';
import type { CardRowView } from './rowView';

/** The props of every cell. A cell renders again when one of them is another object, so keep their identity. */
export interface CellProps {
  card: CardRowView;
  /** The item's place among those shown. */
  index: number;
  rank?: number;
  pressCard: (itemId: string, index: number) => void;
  /** Starts the selection, where cards can be selected. */
  longPressCard?: (itemId: string) => void;
  isSelectMode: boolean;
  /** The item's name in its own script comes first. */
  preferLocal: boolean;
  /** The list's word for sealed products. */
  sealedLabel: string;
}

export interface GridCellProps extends CellProps {
  layout: CardGridLayout;
}

/** The props of rows and tiles, which also show prices and copies. */
export interface DetailedCellProps extends CellProps {
  /** Null or undefined while it loads. */
  item: CatalogItem | null | undefined;
  currency: DisplayCurrency;
  changeWindow: ChangeWindow;
  /** The collection list whose copies are shown; null for all lists. */
  copiesScope: string | null;
  listId?: string;
  /** The other collector's copies, where the list is theirs. */
  foreign?: ForeignHolding;
  hideDescription?: boolean;
  hideCollectionButton?: boolean;
  hideWatchlistButton?: boolean;
}

export type ListRowProps = DetailedCellProps;

export interface DetailTileProps extends DetailedCellProps {
  layout: CardGridLayout;
}
