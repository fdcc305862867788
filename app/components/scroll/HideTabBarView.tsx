/**
 * What the screens of the tabs scroll with. While the content goes up, the tab bar slides away; nothing of it lies under
 * the bar once it has come to its end.
 */
import { memo, useEffect, useImperativeHandle, useMemo, useRef, type ReactNode, type Ref } from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { keyboard } from '@platform/keyboard';
import { motion } from '@platform/motion';
import { useHideComponent } from './HideComponentContext';
import styles from './HideTabBarView.module.css';
import { Scroller, type ScrollerProps, type ScrollPosition } from './Scroller';
import { useRowsStart } from './useRowsStart';

/** Smaller movements are a finger that rests, not one that scrolls. */
const MOVEMENT = 5;
/** This near to its end, a list counts as read to the end. */
const NEAR_END = 10;

interface HidingProps extends ScrollerProps {
  /** The tab bar stays as it is. */
  disableHideOnScroll?: boolean;
}

/** Slides the tab bar away while the content goes up, and back when it comes down or has reached its end. */
function useHiding({ disableHideOnScroll = false, onScroll, onMomentumScrollEnd }: HidingProps) {
  const hidden = useHideComponent();
  const settled = useRef(0);
  const stays = () => disableHideOnScroll || motion.reduced;
  return {
    onScroll(position: ScrollPosition) {
      if (!stays()) {
        const moved = position.offset - settled.current;
        if (position.offset <= 0) hidden.set(false);
        else if (Math.abs(moved) > MOVEMENT) hidden.set(moved > 0);
        if (Math.abs(moved) > MOVEMENT) settled.current = position.offset;
      }
      onScroll?.(position);
    },
    onMomentumScrollEnd(position: ScrollPosition) {
      onMomentumScrollEnd?.(position);
      if (stays()) return;
      const { offset, contentHeight, viewportHeight } = position;
      if (offset >= contentHeight - viewportHeight - NEAR_END) hidden.set(false);
      settled.current = offset;
    },
  };
}

export function ScrollView({ children, ...props }: HidingProps & { children: ReactNode }) {
  return (
    <Scroller {...props} {...useHiding(props)}>
      {children}
      <div className={styles.clearance} />
    </Scroller>
  );
}

/** Rows that are farther from the end than this many screens don't bring more yet. */
const MORE_AHEAD = 2;

interface ListProps extends HidingProps {
  /** Above the first row, and scrolls with it. */
  header?: ReactNode;
  /** Between header and rows, and stays at the top once the header has gone. */
  toolbar?: ReactNode;
  footer?: ReactNode;
  /** In place of rows when there are none. */
  empty?: ReactNode;
  /** The last rows come near: the moment to load more. Asked once for each length of the list. */
  onEndReached?: () => void;
  /** How high a row usually is, so that the list needn't guess before it has drawn any. */
  rowHeight?: number;
  /** Another text says that all rows have other heights than before. */
  rowsKey?: string;
  /** How far beyond the screen rows exist, in pixels: what a fast finger may outrun. */
  ahead?: number;
  /** Leads to a row by its place. */
  rows?: Ref<VirtualizerHandle>;
  /** Told of the first and the last row in sight whenever one of them has become another. */
  onRowsSeen?: (first: number, last: number) => void;
}

export interface FlatListProps<Item> extends ListProps {
  data: readonly Item[];
  keyExtractor: (item: Item, index: number) => string;
  renderItem: (item: Item, index: number) => ReactNode;
}

interface RowProps<Item> {
  item: Item;
  index: number;
  render: (item: Item, index: number) => ReactNode;
}

/** Rows that stay on the screen don't render because others come and go. */
const Row = memo(({ item, index, render }: RowProps<unknown>) => render(item, index)) as <Item>(
  props: RowProps<Item>,
) => ReactNode;

/** A list of any length: only the rows near the screen exist. */
export function FlatList<Item>({
  ref,
  data,
  keyExtractor,
  renderItem,
  header,
  toolbar,
  footer,
  empty,
  onEndReached,
  rowHeight,
  rowsKey,
  ahead,
  rows,
  onRowsSeen,
  ...props
}: FlatListProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => scroller.current!);
  const placed = useRef<VirtualizerHandle>(null);
  useImperativeHandle(rows, () => placed.current!);
  const top = useRef<HTMLDivElement>(null);
  const rowsStart = useRowsStart(scroller, top);

  const askedAt = useRef(-1);
  const askForMore = () => {
    if (!onEndReached || data.length === 0 || askedAt.current === data.length) return;
    const { scrollTop, clientHeight, scrollHeight } = scroller.current!;
    if (scrollTop + clientHeight * (1 + MORE_AHEAD) < scrollHeight) return;
    askedAt.current = data.length;
    onEndReached();
  };

  const seen = useRef('');
  const tellSeen = () => {
    if (!onRowsSeen || data.length === 0) return;
    const { scrollTop, clientHeight } = scroller.current!;
    const [first, last] = [scrollTop, scrollTop + clientHeight].map((at) =>
      placed.current!.findItemIndex(at),
    );
    if (seen.current === `${first}:${last}`) return;
    seen.current = `${first}:${last}`;
    onRowsSeen(first!, last!);
  };

  const follow = () => {
    askForMore();
    tellSeen();
  };
  useEffect(follow);

  const hiding = useHiding(props);
  const onScroll = (position: ScrollPosition) => {
    hiding.onScroll(position);
    follow();
  };
  // Whoever goes through the rows has done with typing.
  const onDragStart = () => {
    keyboard.dismiss();
    props.onDragStart?.();
  };

  return (
    <Scroller {...props} {...hiding} ref={scroller} onScroll={onScroll} onDragStart={onDragStart}>
      <div ref={top}>{header}</div>
      {toolbar && <div className={styles.toolbar}>{toolbar}</div>}
      <Virtualizer
        key={rowsKey}
        ref={placed}
        scrollRef={scroller}
        startMargin={rowsStart}
        bufferSize={ahead}
        itemSize={rowHeight}
        data={data}
      >
        {(item, index) => (
          <Row key={keyExtractor(item, index)} item={item} index={index} render={renderItem} />
        )}
      </Virtualizer>
      {data.length === 0 && empty}
      {footer}
      <div className={styles.clearance} />
    </Scroller>
  );
}

export interface Section<Item> {
  key: string;
  data: readonly Item[];
}

interface SectionListProps<Item, Group extends Section<Item>> extends ListProps {
  sections: readonly Group[];
  keyExtractor: (item: Item, index: number) => string;
  renderItem: (item: Item, index: number) => ReactNode;
  renderSectionHeader: (section: Group) => ReactNode;
}

/** A list whose rows stand in groups, each under a heading that scrolls with them. */
export function SectionList<Item, Group extends Section<Item>>({
  sections,
  keyExtractor,
  renderItem,
  renderSectionHeader,
  ...props
}: SectionListProps<Item, Group>) {
  const data = useMemo(
    () =>
      sections.flatMap((section) => [
        { key: section.key, section },
        ...section.data.map((item, index) => ({
          key: `${section.key}/${keyExtractor(item, index)}`,
          item,
          index,
        })),
      ]),
    [sections, keyExtractor],
  );
  return (
    <FlatList
      {...props}
      data={data}
      keyExtractor={({ key }) => key}
      renderItem={(row) =>
        'section' in row ? renderSectionHeader(row.section) : renderItem(row.item, row.index)
      }
    />
  );
}
