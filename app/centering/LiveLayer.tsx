/** Guides the user while the camera measures: a ring that fills, and at most one hint. */
import { useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { centeringViewfinderRect, hintBlockTop } from '@app/components/camera/Viewfinder';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useLiveValue, type LiveValue } from '@app/utils/liveValue';
import type { Hint } from '@app/lib/centering/liveFeedback';
import styles from './LiveLayer.module.css';

interface Props {
  hint: Hint | null;
  isHolding: boolean;
  /** From 0 to 1. */
  progress: LiveValue<number>;
  /**
   * While true, the texts get no computed place and stand where the stylesheet puts them.
   */
  isTracking: LiveValue<boolean>;
}

/**
 * The view box reaches 52 units from its centre, so a radius of 46 leaves 6 units outside the
 * circle for the outer half of the stroke.
 */
const RADIUS = 46;
/** The distance between the viewfinder's frame and the texts beside it. */
const GAP = 16;
/**
 * Added to the safe area's insets, this and TAB_BAR give the strips at the top and the bottom that
 * hintBlockTop takes as the room already in use.
 */
const SWITCHER_END = 56;
const TAB_BAR = 60;

export function LiveLayer({ hint, isHolding, progress, isTracking }: Props) {
  const { t } = useTranslation();
  const arc = useRef<SVGCircleElement>(null);
  const texts = useRef<HTMLDivElement>(null);
  // Read as state, because a change has to render again and so place the texts anew. The progress
  // is not, so the ring can move without a render.
  const followsCard = useLiveValue(isTracking);
  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  // After each render, since the height of the texts depends on their words.
  useLayoutEffect(() => {
    const { style, offsetHeight } = texts.current!;
    const { insets } = safeArea;
    const room = { top: insets.top + SWITCHER_END, bottom: insets.bottom + TAB_BAR };
    const frame = centeringViewfinderRect(width, height, insets);
    // An empty value takes the inline style away, so the stylesheet decides again.
    style.insetBlockStart = followsCard ? '' : `${hintBlockTop(frame, offsetHeight, height, room, GAP)}px`;
  });
  useLayoutEffect(() => {
    // With a path length of 1 the offset is the share still to come: at a progress of 0.25 it is
    // 0.75, at 1 it is 0.
    const draw = () => void (arc.current!.style.strokeDashoffset = String(1 - progress.value));
    // Draws the present value at once, without waiting for the first change.
    draw();
    return progress.watch(draw);
  }, [progress]);
  return (
    <div className={styles.layer} data-over-camera="">
      <svg
        className={styles.ring}
        data-holding={isHolding || undefined}
        viewBox="-52 -52 104 104"
        aria-hidden
      >
        <circle r={RADIUS} className={styles.track} />
        <circle r={RADIUS} className={styles.base} />
        <circle ref={arc} r={RADIUS} pathLength={1} className={styles.arc} />
      </svg>
      <div ref={texts} className={styles.texts} aria-live="polite">
        {isHolding && <CustomText className={styles.hold}>{t('screens:centering.holdSteady')}</CustomText>}
        {hint && (
          <CustomText numberOfLines={2} className={styles.hint}>
            {t(`screens:centering.hints.${hint}`)}
          </CustomText>
        )}
      </div>
    </div>
  );
}
