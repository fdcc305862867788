import {
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  type CSSProperties,
  type ReactNode,
  type Ref,
} from 'react';
import { noteMovement } from '@platform/spareTime';
import type { LiveValue } from '@app/utils/liveValue';
import { PullToRefresh } from './PullToRefresh';
import styles from './Scroller.module.css';

export interface ScrollPosition {
  offset: number;
  contentHeight: number;
  viewportHeight: number;
}

export interface ScrollerProps {
  /** The element that scrolls, for whoever moves it. */
  ref?: Ref<HTMLDivElement>;
  className?: string;
  style?: CSSProperties;
  /** The class of the element around the content, for spacing or a largest width. */
  contentClassName?: string;
  /** Receives how far the content has gone up; a header's shadow follows it. */
  scrollY?: LiveValue<number>;
  /**
   * The content has moved: by the user's hand, or by itself, as when something above it grows or a field that gets the
   * focus comes into sight.
   */
  onScroll?: (position: ScrollPosition, isByHand: boolean) => void;
  /** The user has begun to move the content, by a finger or a wheel. Scrolling by code doesn't count. */
  onDragStart?: () => void;
  /** Called when the content comes to rest. */
  onMomentumScrollEnd?: (position: ScrollPosition) => void;
  /** Pulling the content down beyond its start asks for fresh data. */
  onRefresh?: () => void;
  refreshing?: boolean;
  /** The content is to be read, and has no controls: then it needs the focus itself to be scrolled by key. */
  isText?: boolean;
}

const positionOf = (element: HTMLElement): ScrollPosition => ({
  offset: element.scrollTop,
  contentHeight: element.scrollHeight,
  viewportHeight: element.clientHeight,
});

/** A part of the screen that scrolls. Nothing here renders while it does. */
export function Scroller({
  ref,
  className = '',
  style,
  contentClassName,
  scrollY,
  onScroll,
  onDragStart,
  onMomentumScrollEnd,
  onRefresh,
  refreshing = false,
  isText,
  children,
}: ScrollerProps & { children: ReactNode }) {
  const element = useRef<HTMLDivElement>(null);
  /** A finger is moving, or has just moved: what scrolls now goes with it. */
  const isDragged = useRef(false);
  const moves = useRef(0);
  /** Until it rests, what a finger or a wheel has set going counts as moved by it. */
  const isByHand = useRef(false);
  const startDrag = () => {
    isByHand.current = true;
    onDragStart?.();
  };
  const moveFinger = () => {
    moves.current++;
    isDragged.current = true;
  };
  /** On a busy phone a quick finger has left before its first movement is told, which takes up to two frames. */
  const liftFinger = () => {
    const last = moves.current;
    const end = () => {
      if (moves.current === last) isDragged.current = false;
    };
    requestAnimationFrame(() => requestAnimationFrame(end));
  };
  useImperativeHandle(ref, () => element.current!);

  // A new list may begin at its top where an old one had been scrolled. Asking every time would make the browser lay
  // out the screen twice.
  useLayoutEffect(() => {
    if (scrollY && scrollY.value > 0) scrollY.set(element.current!.scrollTop);
  }, [scrollY]);

  return (
    <div
      ref={element}
      tabIndex={isText ? 0 : undefined}
      className={`${styles.scroller} ${className}`}
      style={style}
      onWheel={startDrag}
      onTouchMove={moveFinger}
      onTouchEnd={liftFinger}
      onTouchCancel={liftFinger}
      // Before the rows of a list hear of it: what they draw knows that it moves, and asking costs no layout yet.
      onScrollCapture={({ currentTarget, target }) => {
        if (target !== currentTarget) return;
        if (isDragged.current && !isByHand.current) startDrag();
        const position = positionOf(currentTarget);
        noteMovement(position.offset);
        scrollY?.set(position.offset);
        onScroll?.(position, isByHand.current);
      }}
      onScrollEnd={({ currentTarget, target }) => {
        if (target !== currentTarget) return;
        isByHand.current = false;
        onMomentumScrollEnd?.(positionOf(currentTarget));
      }}
    >
      {onRefresh && <PullToRefresh scroller={element} onRefresh={onRefresh} refreshing={refreshing} />}
      <div className={contentClassName}>{children}</div>
    </div>
  );
}
