/*
 * Shows a set's return over each window, its high and low in the selected window, its distance
 * from its peak, and its rank among the sets in the payload. The figures are worked out by the
 * functions of setStats. The selected timeframe isn't kept here: a press on a return goes up
 * through onSelectTimeframe, and the new timeframe comes back as a prop. It then moves the range
 * and the rank by change, while the peak and the rank by value stay as they are. A figure that
 * can't be worked out loses its tile, and a block without tiles loses its title too.
 */
import { memo, useMemo, type ReactNode } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { TIMEFRAME_DAYS, type Timeframe } from '@app/lib/market/chart';
import {
  formatDay,
  formatPct,
  INDEX_WINDOWS,
  shownSign,
  type IndexSeries,
  type SealedSetIndexEntry,
  type SetIndexEntry,
  type SetIndexPayload,
} from '@app/lib/market/indexes';
import styles from '../market.module.css';
import { changeKeyFor, fromPeak, rankBy, windowRange, windowReturns, type SetRank } from './setStats';

interface Props {
  setId: number;
  product: 'cards' | 'sealed';
  payload: SetIndexPayload;
  series: IndexSeries;
  timeframe: Timeframe;
  onSelectTimeframe: (timeframe: Timeframe) => void;
  now: number;
  formatValue: (value: number) => string;
  regionName: string;
}

/** How a set has done, in figures. */
export const SetStats = memo(function SetStats({
  setId,
  product,
  payload,
  series,
  timeframe,
  onSelectTimeframe,
  now,
  formatValue,
  regionName,
}: Props) {
  const { t, currentLanguage } = useTranslation();
  const window = t(`components.priceHistory.timeframes.${timeframe}`);
  // Null with fewer than two points in the window. The high and low tiles then go, but the peak
  // tile can stay, since it doesn't depend on the window.
  const range = windowRange(series, TIMEFRAME_DAYS[timeframe], now);
  // Measured over the whole series: a highest value of 200 and a last one of 150 give -25. If
  // shownSign finds no sign to show, the tile says that the set is at its peak instead of giving a
  // percentage.
  const peak = fromPeak(series);
  // A rank is one more than the number of higher values, so 90, 70, 70 and 50 rank 1, 2, 2 and 4
  // of 4. Entries without a finite value don't count towards the total, and a set without one gets
  // no rank. Each ranking walks through all entries, hence the memo.
  const { byValue, byChange } = useMemo(() => {
    // Null for a timeframe that isn't one of INDEX_WINDOWS, which leaves out the rank by change.
    const key = changeKeyFor(timeframe);
    const entries = product === 'sealed' ? payload.sealedSets : payload.sets;
    return {
      byValue: product === 'sealed' ? null : rankBy(payload.sets, setId, ({ value }) => value),
      byChange:
        key && rankBy<SetIndexEntry | SealedSetIndexEntry>(entries, setId, ({ change }) => change[key]),
    };
  }, [payload, product, setId, timeframe]);

  const dayOf = (day: string) => formatDay(day, currentLanguage);
  const rankText = ({ rank, total }: SetRank) => t('screens:setIndex.rankValue', { rank, total });
  return (
    <div className={styles.stats}>
      <Title>{t('screens:setIndex.performanceTitle')}</Title>
      <Returns series={series} now={now} selected={timeframe} onSelect={onSelectTimeframe} />
      {(range || peak) && (
        <>
          <Title>{`${t('screens:setIndex.rangeTitle')} · ${window}`}</Title>
          <div className={styles.tiles}>
            {range && (
              <>
                <Tile
                  label={t('screens:setIndex.high')}
                  value={formatValue(range.high.value)}
                  detail={dayOf(range.high.day)}
                />
                <Tile
                  label={t('screens:setIndex.low')}
                  value={formatValue(range.low.value)}
                  detail={dayOf(range.low.day)}
                />
              </>
            )}
            {peak && (
              <Tile
                label={t('screens:setIndex.fromPeak')}
                value={shownSign(peak.pct, 1) === 0 ? t('screens:setIndex.atPeak') : formatPct(peak.pct, 1)}
                detail={dayOf(peak.peak.day)}
              />
            )}
          </div>
        </>
      )}
      {(byValue || byChange) && (
        <>
          <Title>
            {`${t('screens:setIndex.rankTitle')} · ${t('screens:setMoversList.title', { region: regionName })}`}
          </Title>
          <div className={styles.tiles}>
            {byValue && <Tile label={t('screens:setIndex.rankByValue')} value={rankText(byValue)} />}
            {byChange && (
              <Tile label={t('screens:setIndex.rankByChange', { window })} value={rankText(byChange)} />
            )}
          </div>
        </>
      )}
    </div>
  );
});

const Title = ({ children }: { children: ReactNode }) => (
  <CustomText as="h2" variant="section">
    {children}
  </CustomText>
);

interface ReturnsProps extends Pick<Props, 'series' | 'now'> {
  selected: Timeframe;
  /**
   * Not called for the window that is already selected.
   */
  onSelect: (timeframe: Timeframe) => void;
}

/** Each window's return, and the way to look at that window. */
function Returns({ series, now, selected, onSelect }: ReturnsProps) {
  const { t } = useTranslation();
  return (
    <div role="group" aria-label={t('a11y.timeRange')} className={styles.returns}>
      {windowReturns(series, INDEX_WINDOWS, now).map(({ timeframe, pct }) => {
        // Also made for a null return: its button is disabled but keeps its place in the row.
        const text = formatPct(pct, 1);
        return (
          <Pressable
            key={timeframe}
            aria-pressed={timeframe === selected}
            disabled={pct === null}
            accessibilityLabel={`${t(`components.priceHistory.timeframesA11y.${timeframe}`)}, ${text}`}
            onPress={() => timeframe !== selected && onSelect(timeframe)}
            className={styles.return}
          >
            {t(`components.priceHistory.timeframes.${timeframe}`)}
            <CustomText tabular className={styles.pct} data-sign={shownSign(pct, 1)}>
              {text}
            </CustomText>
          </Pressable>
        );
      })}
    </div>
  );
}

/**
 * Read out as a single image, with label, value and detail joined by commas. The filter keeps a
 * tile without a detail, such as a rank, from ending in a stray comma.
 */
const Tile = ({ label, value, detail }: { label: string; value: string; detail?: string }) => (
  <div role="img" aria-label={[label, value, detail].filter(Boolean).join(', ')} className={styles.tile}>
    <CustomText variant="caption" className={styles.subtle}>
      {label}
    </CustomText>
    <CustomText tabular numberOfLines={1} minimumFontScale={0.75} className={styles.tileValue}>
      {value}
    </CustomText>
    {detail && (
      <CustomText variant="caption" className={styles.subtle}>
        {detail}
      </CustomText>
    )}
  </div>
);
