/**
 * What the screens of the tabs scroll with. While the content goes up, the tab bar slides away; nothing of it lies under
 * the bar once it has come to its end.
 */
import { memo, useEffect, useImperativeHandle, useMemo, useRef, type ReactNode, type Ref } from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { motion } from '@platform/motion';
import { useHideComponent } from './HideComponentContext';
import styles from './HideTabBarView.module.css';
import { Scroller, type ScrollerProps, type ScrollPosition } from './Scroller';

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
  footer?: ReactNode;
  /** In place of rows when there are none. */
  empty?: ReactNode;
  /** The last rows come near: the moment to load more. Asked once for each length of the list. */
  onEndReached?: () => void;
  /** How high a row usually is, so that the list needn't guess before it has drawn any. */
  rowHeight?: number;
  /** Leads to a row by its place; the header stands at place 0. */
  rows?: Ref<VirtualizerHandle>;
}

export interface FlatListProps<Item> extends ListProps {
  data: readonly Item[];
  keyExtractor: (item: Item, index: number) => string;
  renderItem: (item: Item, index: number) => ReactNode;
}

/** Its field keeps what was typed, wherever the list has gone. */
const HEADER = [0];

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
  footer,
  empty,
  onEndReached,
  rowHeight,
  rows,
  ...props
}: FlatListProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => scroller.current!);

  const askedAt = useRef(-1);
  const askForMore = () => {
    if (!onEndReached || data.length === 0 || askedAt.current === data.length) return;
    const { scrollTop, clientHeight, scrollHeight } = scroller.current!;
    if (scrollTop + clientHeight * (1 + MORE_AHEAD) < scrollHeight) return;
    askedAt.current = data.length;
    onEndReached();
  };
  useEffect(askForMore);

  const places = useMemo(() => [undefined, ...data], [data]);
  const hiding = useHiding(props);
  const onScroll = (position: ScrollPosition) => {
    hiding.onScroll(position);
    askForMore();
  };

  return (
    <Scroller {...props} {...hiding} ref={scroller} onScroll={onScroll}>
      <Virtualizer ref={rows} scrollRef={scroller} itemSize={rowHeight} keepMounted={HEADER} data={places}>
        {(item, place) =>
          place === 0 ? (
            <div key="header">{header}</div>
          ) : (
            <Row key={keyExtractor(item!, place - 1)} item={item!} index={place - 1} render={renderItem} />
          )
        }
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
