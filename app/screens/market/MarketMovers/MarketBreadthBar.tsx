/*
 * Draws a bar split into the shares of the market that rose, stayed and fell, with a caption
 * giving the first and last of these. The numbers come from the parent; without them there is a
 * skeleton during loading and nothing afterwards.
 */
import { memo } from 'react';
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { MoverTimeframe } from '@app/lib/catalog/market/movers';
import { useTranslation } from '@app/lib/i18n';
import type { MarketBreadth } from '@app/lib/market/movers';
import styles from './MarketMovers.module.css';

interface Props {
  /** Null while it isn't known, or too few items are priced. */
  breadth: MarketBreadth | null;
  /**
   * Matters just while `breadth` is null: a known breadth stays on screen during a reload.
   */
  loading: boolean;
  timeframe: MoverTimeframe;
}

/** How much of the market rose, stayed and fell. */
export const MarketBreadthBar = memo(function MarketBreadthBar({ breadth, loading, timeframe }: Props) {
  const { t } = useTranslation();
  if (!breadth)
    return loading ? (
      <SkeletonGroup testID="breadth-placeholder">
        <SkeletonBar width="100%" height={6} className={styles.breadth} />
        <SkeletonLine variant="caption" width="50%" />
      </SkeletonGroup>
    ) : null;
  const { upPct: up, downPct: down } = breadth;
  // The middle share is what the other two leave over: 55 up and 30 down give 15. Rounded
  // percentages can add up to more than 100, as 60 and 41 do; the remainder is then held at 0 and
  // its segment left out. The shares are used as flex-grow factors, so the segments still fill the
  // bar.
  const parts = [
    ['var(--on-gain-surface)', up],
    ['var(--border)', Math.max(0, 100 - up - down)],
    ['var(--on-loss-surface)', down],
  ] as const;
  // The long form of the timeframe, for the spoken label; the caption uses the short one.
  const window = t(`components.priceHistory.timeframesA11y.${timeframe}`);
  return (
    <div role="img" aria-label={t('components.market.breadth.a11y', { up, down, timeframe: window })}>
      <div className={styles.breadth}>
        {parts.map(
          ([color, share]) => share > 0 && <div key={color} style={{ flexGrow: share, background: color }} />,
        )}
      </div>
      <CustomText as="p" variant="caption" numberOfLines={1} className={styles.subtle}>
        {t('components.market.breadth.summary', {
          up,
          down,
          timeframe: t(`components.priceHistory.timeframes.${timeframe}`),
        })}
      </CustomText>
    </div>
  );
});
