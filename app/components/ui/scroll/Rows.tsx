import { memo, useCallback, useEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { KeyButton } from '@app/components/ui/KeyButton';
import { focusBehind } from '@app/components/ui/layer';
import { useTranslation } from '@app/lib/i18n';
import { useLiveValue } from '@app/utils/liveValue';
import styles from './Rows.module.css';
import { RowsInSight } from './rowsInSight';

export interface RowsProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item, index: number) => string;
  renderItem: (item: Item, index: number) => ReactNode;
  /** How high a row usually is. Those that are drawn are measured. */
  rowHeight?: number;
  /** Told of the first and the last row in sight whenever one of them has become another. */
  onRowsSeen?: (first: number, last: number) => void;
}

type Around = Record<'scroller' | 'header', RefObject<HTMLElement | null>>;

/** Lists with more rows begin with a button that lets keyboard users skip them. */
const LONG = 10;

/** A virtualised list: it is as high as all of its rows, of which only those near the screen are rendered. */
export function Rows<Item>({
  scroller,
  header,
  data,
  keyExtractor,
  renderItem,
  rowHeight = 64,
  onRowsSeen,
}: RowsProps<Item> & Around) {
  const box = useRef<HTMLDivElement>(null);
  const [sight] = useState(() => new RowsInSight(rowHeight));
  useEffect(
    () => sight.attach({ scroller: scroller.current!, header: header.current!, box: box.current! }),
    [sight, scroller, header],
  );
  useEffect(() => sight.show(data.length, onRowsSeen), [sight, data, onRowsSeen]);

  const { t } = useTranslation();
  const { first, last, height } = sight.rowsOf(useLiveValue(sight.drawn), data.length);
  return (
    <div className={styles.list}>
      {data.length > LONG && (
        <KeyButton className={styles.skip} onPress={() => focusBehind(box.current!)}>
          {t('a11y.skipList')}
        </KeyButton>
      )}
      <div ref={box} className={styles.box} style={{ height }} data-testid="rows">
        {data.slice(first, last + 1).map((item, nth) => {
          const index = first + nth;
          return <Row key={keyExtractor(item, index)} {...{ item, index, sight }} render={renderItem} />;
        })}
      </div>
    </div>
  );
}

interface RowProps<Item> {
  item: Item;
  index: number;
  render: (item: Item, index: number) => ReactNode;
  sight: RowsInSight;
}

/** Rows that stay on the screen don't render because others come and go. */
const Row = memo(function Row({ item, index, render, sight }: RowProps<unknown>) {
  const place = useCallback((element: HTMLDivElement) => sight.placeRow(element, index), [sight, index]);
  return (
    <div ref={place} className={styles.row}>
      {render(item, index)}
    </div>
  );
}) as <Item>(props: RowProps<Item>) => ReactNode;
