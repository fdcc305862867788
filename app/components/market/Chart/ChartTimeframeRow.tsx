import { memo } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import { isTimeframeDisabled, TIMEFRAMES, type Timeframe } from '@app/lib/market/chart';
import styles from './ChartTimeframeRow.module.css';

/** Touches count this far above and below a chip: what clips the row leaves that free. */
export const TIMEFRAME_CHIP_HIT_SLOP = { top: 8, bottom: 8, left: 6, right: 6 };

interface Props {
  selected: Timeframe;
  onSelect: (timeframe: Timeframe) => void;
  disabledTimeframes?: readonly Timeframe[];
  /** Without a list, windows that begin before this are disabled. */
  oldestDataMs?: number | null;
  now?: number;
}

/** The windows of a chart, below it. */
export const ChartTimeframeRow = memo(function ChartTimeframeRow({
  selected,
  onSelect,
  disabledTimeframes,
  oldestDataMs,
  now,
}: Props) {
  const { t } = useTranslation();
  return (
    <div role="group" aria-label={t('a11y.timeRange')} className={styles.row}>
      {TIMEFRAMES.map((timeframe) => (
        <Pressable
          key={timeframe}
          aria-pressed={timeframe === selected}
          disabled={
            disabledTimeframes?.includes(timeframe) ?? isTimeframeDisabled(timeframe, oldestDataMs, now)
          }
          accessibilityLabel={t(`components.priceHistory.timeframesA11y.${timeframe}`)}
          onPress={() => onSelect(timeframe)}
          className={styles.chip}
        >
          {t(`components.priceHistory.timeframes.${timeframe}`)}
        </Pressable>
      ))}
    </div>
  );
});
