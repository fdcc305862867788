import { useEffect, useRef, useSyncExternalStore, type CSSProperties } from 'react';
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { playHaptic } from '@platform/haptics';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import { liveValue, useLiveValue } from '@app/utils/liveValue';
import { SCAN_CONTROLS_GAP, SCAN_CONTROLS_HEIGHT, stackLift } from '../scannerLayout';
import styles from './DraggableShutter.module.css';
import { followHeldBox, HOLD_MS, type Place } from './followHeldBox';

type Side = 'portrait' | 'landscape';

/** The places to which the user has moved the shutter. Both tools share them, until the app is started anew. */
const places = liveValue<Readonly<Partial<Record<Side, Place>>>>({});

/** The distance of the shutter's lower edge from the window's. */
const USUAL_BOTTOM = 252;

const TAB_BAR = 60;

/** The column of buttons at the end needs so much in a window that lies on its side. */
const ACTIONS_WIDTH = 64;

interface Props {
  onPress: () => void;
  disabled?: boolean;
  /** Makes the button look disabled, although it still works. */
  dimmed?: boolean;
  /** While it is set, a ring runs out around the button in so many milliseconds. */
  countdown?: number | null;
  /** Every other value shakes the button. */
  shakeSignal?: number;
  accessibilityLabel?: string;
  /** Tells screen readers what a press does, where the label doesn't say it all. */
  hint?: string;
}

/** The round button that takes what the camera sees. Held for a moment, it can be put elsewhere. */
export function DraggableShutter({
  onPress,
  disabled = false,
  dimmed,
  countdown,
  shakeSignal = 0,
  accessibilityLabel,
  hint,
}: Props) {
  const { t } = useTranslation();
  const box = useRef<HTMLDivElement>(null);
  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const { bottom } = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  const side: Side = width > height ? 'landscape' : 'portrait';
  const place = useLiveValue(places)[side];

  useEffect(
    () =>
      followHeldBox(box.current!, {
        onLift: () => playHaptic('Flick'),
        onDrop: (dropped) => places.set({ ...places.value, [side]: dropped }),
      }),
    [side],
  );

  /** When the button was touched. A press as long as the one that moves the button takes no picture. */
  const touchedAt = useRef(Infinity);
  function press() {
    const hasRested = performance.now() - touchedAt.current > HOLD_MS;
    touchedAt.current = Infinity;
    if (!disabled && !hasRested) onPress();
  }

  const shaken = useRef(shakeSignal);
  useEffect(() => {
    if (shaken.current === shakeSignal) return;
    shaken.current = shakeSignal;
    const aside = [0, -8, 7, -5, 3, -1, 0].map((x) => ({ transform: `translateX(${x}px)` }));
    box.current!.animate(aside, 400);
  }, [shakeSignal]);

  const clearance = bottom + TAB_BAR + SCAN_CONTROLS_HEIGHT + SCAN_CONTROLS_GAP;
  return (
    <div className={styles.area} style={{ '--clearance': `${clearance}px` } as CSSProperties}>
      <div
        ref={box}
        className={styles.place}
        data-moved={place && ''}
        style={
          {
            '--x': place?.x,
            '--y': place?.y,
            '--bottom': `${USUAL_BOTTOM + stackLift(bottom, USUAL_BOTTOM)}px`,
            '--reserve': `${ACTIONS_WIDTH}px`,
          } as CSSProperties
        }
      >
        <Pressable
          accessibilityLabel={accessibilityLabel ?? t('components.shutter.takeSnapshot')}
          aria-description={[hint, t('components.shutter.moveHint')].filter(Boolean).join('. ')}
          // A disabled shutter can still be dragged, so it is no disabled button to the browser.
          aria-disabled={disabled || undefined}
          data-dimmed={dimmed ? '' : undefined}
          className={styles.button}
          onPointerDown={() => (touchedAt.current = performance.now())}
          onPress={press}
          testID="shutter"
        />
        {countdown != null && (
          <svg viewBox="-50 -50 100 100" className={styles.ring} aria-hidden>
            <circle r="48" />
            <circle
              r="48"
              pathLength="1"
              className={styles.left}
              style={{ animationDuration: `${countdown}ms` }}
            />
          </svg>
        )}
      </div>
    </div>
  );
}
