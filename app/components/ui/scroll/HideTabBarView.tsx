/**
 * The scroller of the tabs' screens. While the content goes up, the tab bar slides away; nothing of it lies under
 * the bar once it has come to its end.
 */
import { useEffect, useImperativeHandle, useMemo, useRef, type ReactNode } from 'react';
import { keyboard } from '@platform/keyboard';
import { motion } from '@platform/motion';
import { useHideComponent } from './HideComponentContext';
import styles from './HideTabBarView.module.css';
import { Rows, type RowsProps } from './Rows';
import { Scroller, type ScrollerProps, type ScrollPosition } from './Scroller';

/** Smaller movements are a finger that rests, not one that scrolls. */
const MOVEMENT = 5;
/** This near to its end, a list counts as read to the end. */
const NEAR_END = 10;

interface HidingProps extends ScrollerProps {
  /** The tab bar stays as it is. */
  disableHideOnScroll?: boolean;
}

/**
 * Slides the tab bar away while the user moves the content up, and back when it comes down or has reached its end. What
 * moves by itself takes the bar from nobody.
 */
function useHiding({ disableHideOnScroll = false, onScroll, onMomentumScrollEnd }: HidingProps) {
  const hidden = useHideComponent();
  const settled = useRef(0);
  const stays = () => disableHideOnScroll || motion.reduced;
  // Brings the tab bar back when the list goes, since the next content may not be long enough to scroll.
  useEffect(() => () => hidden.set(false), [hidden]);
  return {
    onScroll(position: ScrollPosition, isByHand: boolean) {
      if (!stays()) {
        const moved = position.offset - settled.current;
        if (position.offset <= 0 || moved < -MOVEMENT) hidden.set(false);
        else if (moved > MOVEMENT && isByHand) hidden.set(true);
        if (Math.abs(moved) > MOVEMENT) settled.current = position.offset;
      }
      onScroll?.(position, isByHand);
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
  /**
   * The last rows come near: the moment to load more. Asked once for each length of the list, and again when the user
   * has been elsewhere and comes back to its end: what failed then may work now.
   */
  onEndReached?: () => void;
  /** Another text says that all rows have other heights than before. */
  rowsKey?: string;
}

export interface FlatListProps<Item> extends ListProps, RowsProps<Item> {}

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
  onRowsSeen,
  ...props
}: FlatListProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => scroller.current!);
  const top = useRef<HTMLDivElement>(null);

  const askedAt = useRef(-1);
  const isNearEnd = () => {
    const { scrollTop, clientHeight, scrollHeight } = scroller.current!;
    return scrollTop + clientHeight * (1 + MORE_AHEAD) >= scrollHeight;
  };
  const askForMore = () => {
    if (!onEndReached || data.length === 0 || askedAt.current === data.length || !isNearEnd()) return;
    askedAt.current = data.length;
    onEndReached();
  };

  useEffect(askForMore);

  const hiding = useHiding(props);
  const onScroll = (position: ScrollPosition, isByHand: boolean) => {
    hiding.onScroll(position, isByHand);
    // Placeholders that come and go with each try move the content too, and would have the list ask for ever.
    if (onEndReached && isByHand && !isNearEnd()) askedAt.current = -1;
    askForMore();
  };
  // Scrolling closes the keyboard.
  const onDragStart = () => {
    keyboard.dismiss();
    props.onDragStart?.();
  };

  return (
    <Scroller {...props} {...hiding} ref={scroller} onScroll={onScroll} onDragStart={onDragStart}>
      <div ref={top}>{header}</div>
      {toolbar && <div className={styles.toolbar}>{toolbar}</div>}
      <Rows
        key={rowsKey}
        scroller={scroller}
        header={top}
        {...{ data, keyExtractor, renderItem, rowHeight, onRowsSeen }}
      />
      {data.length === 0 && empty}
      {footer}
      <div className={styles.clearance} />
    </Scroller>
  );
}

interface Section<Item> {
  key: string;
  data: readonly Item[];
}

interface SectionListProps<Item, Group extends Section<Item>> extends Omit<
  FlatListProps<Item>,
  'data' | 'renderItem'
> {
  sections: readonly Group[];
  renderSectionHeader: (section: Group) => ReactNode;
  renderItem: (item: Item, index: number, section: Group) => ReactNode;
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
          group: section,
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
        'section' in row ? renderSectionHeader(row.section) : renderItem(row.item, row.index, row.group)
      }
    />
  );
}
