/** The rows of a card list, and the cells in them. */
import type { ReactNode } from 'react';
import { DetailTile, GridCell, ListRow, toRowView, type DetailedCellProps } from '@app/components/cards';
import { Divider } from '@app/components/ui/placeholders';
import type { ListKeys } from '@app/lib/cardFilter';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { CardGridLayout } from './cardGridLayout';
import styles from './CardsFlatList.module.css';
import { useRecords } from './Records';
import type { CardsFlatListProps, ForeignHolding } from './types';

export interface Row {
  ids: readonly string[];
  /** The first one's place in the list. */
  start: number;
}

export const cutRows = (ids: readonly string[], columns: number): Row[] =>
  Array.from({ length: Math.ceil(ids.length / columns) }, (_, row) => ({
    ids: ids.slice(row * columns, (row + 1) * columns),
    start: row * columns,
  }));

type PerItem = 'card' | 'item' | 'index' | 'rank' | 'foreign';

/** The settings that all cells of a list share. */
export interface Cells extends Pick<CardsFlatListProps, 'foreignHoldings' | 'showRank' | 'ranks'> {
  /** The grid. Without one each row is a single item. */
  layout?: CardGridLayout;
  keys: ListKeys;
  keysReady: boolean;
  shared: Omit<DetailedCellProps, PerItem>;
}

const NOTHING_HELD: ForeignHolding = Object.freeze({ quantity: 0, valueUsd: null });

function cellOf(id: string, index: number, item: CatalogItem | undefined, cells: Cells): ReactNode {
  const { layout, keys, keysReady, shared, foreignHoldings, showRank, ranks } = cells;
  const card = toRowView(id, item, keys.get(id), keysReady);
  const rank = showRank ? (ranks ? ranks.get(id) : index + 1) : undefined;
  if (layout?.mode === 'grid') {
    const { pressCard, longPressCard, isSelectMode, preferLocal, sealedLabel } = shared;
    const given = { card, index, rank, pressCard, longPressCard, isSelectMode, preferLocal, sealedLabel };
    return <GridCell key={id} {...given} layout={layout} />;
  }
  const foreign = foreignHoldings && (foreignHoldings.get(Number(id)) ?? NOTHING_HELD);
  const given = { ...shared, card, index, rank, item, foreign };
  return layout ? <DetailTile key={id} {...given} layout={layout} /> : <ListRow key={id} {...given} />;
}

export function CardRow({ row: { ids, start }, cells }: { row: Row; cells: Cells }) {
  const { layout } = cells;
  const records = useRecords();
  const inRow = ids.map((id, place) => cellOf(id, start + place, records.get(id), cells));
  if (!layout)
    return (
      <>
        {start > 0 && <Divider className={styles.divider} />}
        {inRow}
      </>
    );
  return (
    <div className={styles.gridRow} style={{ columnGap: layout.gap, paddingBlockEnd: layout.gap }}>
      {inRow}
    </div>
  );
}

/** The height of the texts under a tile's picture, and that of a row with its divider, without any copies. */
const TILE_TEXTS = 111.8;
const LIST_ROW = 81;

export function usualRowHeight(layout: CardGridLayout | undefined): number {
  if (!layout) return LIST_ROW;
  return layout.imageHeight + layout.gap + (layout.mode === 'grid' ? 0 : TILE_TEXTS);
}
