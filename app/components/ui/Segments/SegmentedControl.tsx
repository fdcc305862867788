import { useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { springValue } from '@app/components/ui/motion';
import { Pressable } from '@app/components/ui/Pressable';
import { moveFocus } from '@app/components/ui/roving';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import { boxAt, type Box } from './geometry';
import { SEGMENT_PRESSED_OPACITY, SEGMENT_SPRING } from './motion';
import styles from './Segments.module.css';

/** The padding around all segments. */
export const TRACK_PADDING = 3;

export interface SegmentItem {
  key: string | number;
  label?: string;
  icon?: GlyphName;
  accessibilityLabel?: string;
  disabled?: boolean;
  /** Content after the label, such as a dot. */
  badge?: ReactNode;
}

const ICON_SIZES = { small: 14, medium: 18, large: 18 } as const;

interface Props {
  segments: readonly SegmentItem[];
  /** Out of range when nothing is chosen. */
  selectedIndex: number;
  onSelect: (index: number) => void;
  /** A press on the chosen segment tells `onSelect` too. */
  pressSelected?: boolean;
  size?: keyof typeof ICON_SIZES;
  /** Equal shares of the row; as wide as the widest; as wide as each is; or that, stretched over the row. */
  widths?: 'fill' | 'equal' | 'hug' | 'grow';
  /** The colours of the thumb and of the label on it. */
  fill: string;
  onFill: string;
  role?: 'radio' | 'tab';
  accessibilityLabel?: string;
  disabled?: boolean;
  className?: string;
  style?: CSSProperties;
}

/**
 * A choice of one among several segments. The chosen look of the whole row lies over the plain one and shows only where
 * the thumb is, so that colours change exactly as it passes.
 */
export function SegmentedControl({
  segments,
  selectedIndex,
  onSelect,
  pressSelected,
  size = 'medium',
  widths = 'hug',
  fill,
  onFill,
  role = 'radio',
  accessibilityLabel,
  disabled,
  className,
  style,
}: Props) {
  const hasChoice = selectedIndex >= 0 && selectedIndex < segments.length;
  const row = useRef<HTMLDivElement>(null);
  const thumb = useRef<HTMLDivElement>(null);
  const [position] = useState(() => springValue(hasChoice ? selectedIndex : 0));

  // A thumb that appears is put in its place at once; only later changes slide.
  const before = useRef({ hasChoice: false, selectedIndex });
  useLayoutEffect(() => {
    if (hasChoice && !before.current.hasChoice) position.set(selectedIndex);
    else if (hasChoice && position.target !== selectedIndex)
      void position.springTo(selectedIndex, SEGMENT_SPRING);
    before.current = { hasChoice, selectedIndex };
  }, [hasChoice, selectedIndex, position]);

  useLayoutEffect(() => {
    const [track, cover] = [row.current, thumb.current];
    if (!track || !cover) return;
    let boxes: Box[] = [];
    let stopDrawing = () => {};
    const measure = () => {
      boxes = [...track.querySelectorAll<HTMLElement>(`:scope > [role]`)].map((segment) => ({
        start: segment.offsetLeft,
        width: segment.offsetWidth,
      }));
      const whole = track.offsetWidth;
      stopDrawing();
      stopDrawing = position.draw(cover, (value) => {
        const { start, width } = boxAt(boxes, value);
        return { clipPath: `inset(0 ${whole - start - width}px 0 ${start}px round 9px)` };
      });
    };
    measure();
    const observer = new ResizeObserver(measure);
    for (const segment of track.children) observer.observe(segment);
    return () => {
      observer.disconnect();
      stopDrawing();
    };
  }, [position, segments.length, hasChoice]);

  function press(index: number) {
    if (index === selectedIndex) {
      if (pressSelected) onSelect(index);
      return;
    }
    // The thumb moves optimistically, and goes back if the owner keeps the former choice.
    void position.springTo(index, SEGMENT_SPRING).then((arrived) => {
      const chosen = before.current;
      if (arrived && chosen.hasChoice && position.target !== chosen.selectedIndex)
        void position.springTo(chosen.selectedIndex, SEGMENT_SPRING);
    });
    onSelect(index);
  }

  const reachable = hasChoice ? selectedIndex : 0;
  const chosenState = role === 'tab' ? 'aria-selected' : 'aria-checked';
  return (
    <div
      className={classNames(styles.track, className)}
      style={{ '--pressed': SEGMENT_PRESSED_OPACITY, padding: TRACK_PADDING, ...style } as CSSProperties}
      data-size={size}
      data-widths={widths}
    >
      <div
        ref={row}
        role={role === 'tab' ? 'tablist' : 'radiogroup'}
        aria-label={accessibilityLabel}
        data-same-size=""
        className={styles.row}
        onKeyDown={(event) => moveFocus(event, `[role=${role}]`)?.click()}
      >
        {segments.map((segment, index) => (
          <Pressable
            key={segment.key}
            role={role}
            tabIndex={index === reachable ? 0 : -1}
            disabled={disabled || segment.disabled === true}
            accessibilityLabel={segment.accessibilityLabel}
            {...{ [chosenState]: index === selectedIndex }}
            onPress={() => press(index)}
            className={styles.segment}
            style={shareOf(segment)}
          >
            <Content segment={segment} size={size} />
          </Pressable>
        ))}
        {hasChoice && (
          <div ref={thumb} className={styles.cover} style={{ color: onFill, background: fill }} aria-hidden>
            {segments.map((segment) => (
              <div key={segment.key} className={styles.segment} style={shareOf(segment)}>
                <Content segment={segment} size={size} />
              </div>
            ))}
          </div>
        )}
      </div>
    </div>
  );
}

/** The share of a segment in a row that is too narrow for equal parts. Short words need some padding as well. */
const shareOf = ({ label = '' }: SegmentItem) => ({ '--share': label.length + 4 }) as CSSProperties;

const Content = ({ segment, size }: { segment: SegmentItem; size: keyof typeof ICON_SIZES }) => (
  <>
    {segment.icon && <MaterialDesignIcons name={segment.icon} size={ICON_SIZES[size]} />}
    {segment.label && (
      <CustomText numberOfLines={1} minimumFontScale={0.8}>
        {segment.label}
      </CustomText>
    )}
    {segment.badge}
  </>
);
