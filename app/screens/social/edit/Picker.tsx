import { useRef, useState, type ReactNode } from 'react';
import { keyboard } from '@platform/keyboard';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { Scroller } from '@app/components/ui/scroll';
import { Rows, type RowsProps } from '@app/components/ui/scroll/Rows';
import { liveValue } from '@app/utils/liveValue';
import styles from './edit.module.css';

interface Props<Item> extends RowsProps<Item> {
  /** Above the first row, and scrolls with it. */
  header: ReactNode;
  /** In place of rows when there are none. */
  empty: ReactNode;
  /** Another text says that all rows have other heights than before. */
  rowsKey?: string;
}

/** A virtualised list of options. Scrolling it closes the keyboard. */
export function Picker<Item>({ header, empty, rowsKey, ...rows }: Props<Item>) {
  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <Scroller
        ref={scroller}
        scrollY={scrollY}
        onDragStart={keyboard.dismiss}
        contentClassName={styles.choices}
      >
        <div ref={top} className={styles.pickerHeader}>
          {header}
        </div>
        <Rows key={rowsKey} {...rows} scroller={scroller} header={top} />
        {rows.data.length === 0 && empty}
      </Scroller>
    </>
  );
}
