/** The rows of a card list, and the cells in them. */
import type { ReactNode } from 'react';
import { DetailTile, GridCell, ListRow, toRowView, type DetailedCellProps } from '@app/components/cards';
import { Divider } from '@app/components/placeholders';
import type { ListKeys } from '@app/lib/cardFilter';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { CardGridLayout } from './cardGridLayout';
import styles from './CardsFlatList.module.css';
import { useLanded, type Flight } from './flight';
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

/** What all cells of a list have in common. */
export interface Cells extends Pick<CardsFlatListProps, 'foreignHoldings' | 'showRank' | 'ranks'> {
  /** None: each row is one item. */
  layout?: CardGridLayout;
  keys: ListKeys;
  keysReady: boolean;
  rows: ReadonlyMap<string | number, CatalogItem>;
  shared: Omit<DetailedCellProps, PerItem>;
}

const NOTHING_HELD: ForeignHolding = Object.freeze({ quantity: 0, valueUsd: null });

function cellOf(id: string, index: number, cells: Cells): ReactNode {
  const { layout, keys, keysReady, rows, shared, foreignHoldings, showRank, ranks } = cells;
  const item = rows.get(id);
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

/** What is seen of a card that flies by: as much as a cell shows before its picture has come. */
const Passing = ({ id, keys, layout }: { id: string } & Pick<Cells, 'keys' | 'layout'>) => (
  <div
    className={layout ? styles.passing : styles.passingRow}
    style={layout && { inlineSize: layout.imageWidth, blockSize: layout.imageHeight }}
  >
    {keys.get(id)?.name}
  </div>
);

interface Props {
  row: Row;
  cells: Cells;
  flight: Flight;
}

export function CardRow({ row: { ids, start }, cells, flight }: Props) {
  const { layout, keys } = cells;
  // Tiles have no height that could be told beforehand.
  const isWhole = useLanded(flight) || layout?.mode === 'gridDetails';
  const inRow = ids.map((id, place) =>
    isWhole ? cellOf(id, start + place, cells) : <Passing key={id} id={id} keys={keys} layout={layout} />,
  );
  if (layout)
    return (
      <div className={styles.gridRow} style={{ columnGap: layout.gap, paddingBlockEnd: layout.gap }}>
        {inRow}
      </div>
    );
  return (
    <>
      {start > 0 && <Divider className={styles.divider} />}
      {inRow}
    </>
  );
}
