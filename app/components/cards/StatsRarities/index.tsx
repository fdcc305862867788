/** Above a list of cards: how much of each rarity and of each printing the user owns. */
import { memo, useLayoutEffect, useRef, useSyncExternalStore, type ReactNode } from 'react';
import { Divider, InfoContainer } from '@app/components/ui/placeholders';
import { rarityDataList } from '@app/lib/catalog/rarity';
import {
  getVariantTypesVersion,
  progressVariantCodes,
  subscribeVariantTypes,
} from '@app/lib/catalog/variantTypes';
import { rememberHeight } from './heights';
import { Printings } from './Printings';
import { Rarities } from './Rarities';
import { StatsRaritiesSkeleton } from './Skeleton';
import styles from './StatsRarities.module.css';
import type { StatsRaritiesProps } from './types';
import { useStats } from './useStats';

export { getCollectedStats, type CollectedStats } from './counts';
export { StatsRaritiesSkeleton };
export type { StatsRaritiesProps, StatsRaritiesSkeletonProps } from './types';

/**
 * Memoised, so the props are compared shallowly: a parent that passes a new cardsArray or
 * setFilter on each render gets a new render here too. Until useStats has counts for the first
 * time, the placeholder stands in under the same layoutKey.
 */
export const StatsRarities = memo(function StatsRarities(props: StatsRaritiesProps) {
  const { autoExpandVariants = false, hideTotals = false, layoutKey, leading = false } = props;
  const stats = useStats(props);
  // Names and order of printings come with the catalogue.
  useSyncExternalStore(subscribeVariantTypes, getVariantTypesVersion);
  if (!stats) return <StatsRaritiesSkeleton {...{ layoutKey, autoExpandVariants, leading }} withToggle />;

  // The totals decide, not the owned counts: a rarity with 4 cards of which none are owned stays,
  // while one with 0 cards goes.
  const rarities = rarityDataList.filter(({ id }) => stats.rarityCountsTotal[id]);
  const printings = progressVariantCodes().filter((code) => stats.variantCountsTotal[code]);
  // Even an empty header is wrapped in Measured, so that its height of 0 is remembered and its
  // placeholder can take no room next time.
  const isEmpty = rarities.length === 0 && printings.length === 0;
  return (
    <Measured layoutKey={layoutKey}>
      {!isEmpty && (
        <InfoContainer className={styles.header} data-leading={leading || undefined}>
          <Rarities
            rarities={rarities}
            stats={stats}
            hideTotals={hideTotals}
            filter={props.filter}
            setFilter={props.setFilter}
          />
          {rarities.length > 0 && printings.length > 0 && <Divider />}
          {printings.length > 0 && (
            <Printings
              printings={printings}
              stats={stats}
              hideTotals={hideTotals}
              alwaysOpen={autoExpandVariants && printings.length <= 2}
            />
          )}
        </InfoContainer>
      )}
    </Measured>
  );
});

function Measured({ layoutKey, children }: { layoutKey?: string; children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  // The effect runs again when layoutKey changes, because the callback writes under the key that
  // it was created with.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      const { width, height } = entry!.contentRect;
      // The size of a hidden screen is 0, which must not replace the real one.
      if (width > 0) rememberHeight(layoutKey, height);
    });
    // Observing reports the present size once by itself, so a header that never changes its size
    // is remembered too.
    observer.observe(content.current!);
    // Without this, an observer of the former key would go on storing heights under it.
    return () => observer.disconnect();
  }, [layoutKey]);
  return (
    <div ref={content} className={styles.measured}>
      {children}
    </div>
  );
}
