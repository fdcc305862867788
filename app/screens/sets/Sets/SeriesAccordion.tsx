/*
 * Draws the header of one series with its totals and, beneath it, a body of set rows that unfolds.
 * The parent decides which series is open: a press only asks for the change, and the new
 * `expanded` that comes back starts the animation. The rows are mounted before the body opens and
 * removed only after it has sprung shut.
 */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { CachedImage } from '@app/components/ui/CachedImage';
import { holdInPlace } from '@app/components/ui/Collapsible/holdInPlace';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { springValue, type Spring } from '@app/components/ui/motion';
import { ProgressBar } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { SetRow } from './SetRow';
import styles from './Sets.module.css';

const UNFOLD: Spring = { damping: 20, stiffness: 180, clamp: true };

interface Props {
  series: SeriesGroup;
  expanded: boolean;
  /** Opens a series and closes the others. */
  setExpandedAccordion: (id: number | null) => void;
  collectedBySet: ReadonlyMap<number, number>;
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

/** A series with how much of it the user has; its sets exist only while it is open. */
export const SeriesAccordion = memo(function SeriesAccordion({
  series: { id, name, logo, sets },
  expanded,
  setExpandedAccordion,
  collectedBySet,
}: Props) {
  const { t } = useTranslation();
  const header = useRef<HTMLButtonElement>(null);
  const total = sum(sets.map(({ itemCountCards }) => itemCountCards));
  // Sets that the user has nothing of may be absent from the map and count as 0.
  const collected = sum(sets.map((set) => collectedBySet.get(set.id) ?? 0));
  const setCount = t('components.scannerSetSelection.setCount', { count: sets.length });
  // False for a series without cards, such as one with sealed products only. That hides the
  // numbers and the bar, and so avoids dividing by a total of 0.
  const counts = total > 0 && `${formatLocaleNumber(collected)}/${formatLocaleNumber(total)}`;
  const { isMounted, ref } = useUnfolding(expanded);

  return (
    <section className={styles.series}>
      <Pressable
        ref={header}
        aria-expanded={expanded}
        accessibilityLabel={
          counts
            ? t('screens:setsList.seriesA11y', { name, count: sets.length, collected, total })
            : `${name}, ${setCount}`
        }
        className={styles.seriesHeader}
        onPress={() => {
          // Has to come before the state changes: opening this series closes another, and if that
          // one stands above, the header would move away from under the finger.
          holdInPlace(header.current!);
          setExpandedAccordion(expanded ? null : id);
          keyboard.dismiss();
        }}
      >
        <span className={styles.seriesLogo}>{logo && <CachedImage uri={logo} />}</span>
        <span className={styles.seriesText}>
          <CustomText dir="auto" numberOfLines={1} className={styles.name}>
            {name}
          </CustomText>
          <CustomText variant="bodySmall" tabular className={styles.counts}>
            <span>{setCount}</span>
            {counts && <span>{counts}</span>}
          </CustomText>
          {counts && <ProgressBar progress={collected / total} height={4} />}
        </span>
        <MaterialDesignIcons name="chevron-down" className={styles.chevron} />
      </Pressable>
      {isMounted && (
        <div ref={ref} className={styles.seriesBody}>
          <div>
            {sets.map((set) => (
              <SetRow key={set.id} set={set} collected={collectedBySet.get(set.id) ?? 0} />
            ))}
          </div>
        </div>
      )}
    </section>
  );
});

/** The body springs open and closed, and has whatever height its content wants in between. */
function useUnfolding(expanded: boolean) {
  const [isMounted, setMounted] = useState(expanded);
  // Set during render so that the body exists by the time the layout effect runs. Closing doesn't
  // reset it here, since the rows must stay visible until the spring has ended.
  if (expanded && !isMounted) setMounted(true);
  const ref = useRef<HTMLDivElement>(null);
  // Starts at the end that fits the first render, 1 for open and 0 for closed.
  const [part] = useState(() => springValue(Number(expanded)));

  useLayoutEffect(() => {
    const body = ref.current;
    if (!body) return;
    // The content's full height, even while the body is cut shorter. With 400 pixels of content, a
    // spring value of 0.25 draws the body 100 pixels high.
    const height = body.scrollHeight;
    const stopDrawing = part.draw(body, (value) => ({ blockSize: `${value * height}px` }));
    // Turned off by the cleanup when the user toggles again midway, so that the end of an earlier
    // closing can't unmount a body that is opening again.
    let isLatest = true;
    void part.springTo(Number(expanded), UNFOLD).then(() => {
      if (!isLatest) return;
      stopDrawing();
      // Drops the fixed height, so the open body can follow later changes of its content.
      if (expanded) body.style.blockSize = '';
      else setMounted(false);
    });
    return () => {
      isLatest = false;
      stopDrawing();
    };
  }, [expanded, isMounted, part]);

  return { isMounted, ref };
}
