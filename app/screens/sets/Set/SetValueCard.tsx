/** The value of a set or of its sealed products over time. The chosen time span holds for all sets. */
import { memo, useEffect, useMemo } from 'react';
import { useNavigation } from '@react-navigation/core';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { TrendCard, TrendCardSkeleton } from '@app/components/market/TrendCard';
import { useSet } from '@app/lib/catalog/hooks';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { TIMEFRAME_DAYS } from '@app/lib/market/chart';
import { setIndexStore } from '@app/lib/market/files';
import { useIndexFile, useNow } from '@app/lib/market/hooks';
import {
  changeToPct,
  findSealedSet,
  findSet,
  formatPct,
  sliceSince,
  windowsEnd,
} from '@app/lib/market/indexes';
import { SET_VALUE_TIMEFRAMES, useSetValueTimeframe } from '@app/lib/market/setValueTimeframe';
import { useAppState } from '@app/store/useAppState';
import styles from './Set.module.css';

interface Props {
  setId: number;
  product: 'cards' | 'sealed';
}

/** Whether each set had data when it was last shown. Only then does a placeholder take room while it loads. */
const hadData = new Map<string, boolean>();

/**
 * The set yields its category, the category picks the index file, and the file yields the entry
 * whose series and changes are drawn. Until that chain has settled the card shows a placeholder or
 * nothing.
 */
export const SetValueCard = memo(function SetValueCard({ setId, product }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const [timeframe, setTimeframe] = useSetValueTimeframe();
  const visited = useNow();
  const { set, loading } = useSet(setId);
  const categoryId = set && set.categoryId;
  const { payload, loading: indexLoading } = useIndexFile(setIndexStore, categoryId);
  const now = windowsEnd(payload, visited);

  // No more than one of these two is filled, because `product` admits only one lookup. From here
  // on a filled `sealed` means the sealed variant, whatever `entry` holds.
  const cards = product === 'cards' ? findSet(payload, setId) : null;
  const sealed = product === 'sealed' ? findSealedSet(payload, setId) : null;
  const entry = cards ?? sealed;
  const value = formatConvertedPrice(cards?.value, currency);
  // Cards need a price that could be formatted, since that price is the card's figure; sealed
  // products show counts instead and pass without one. This check is what makes `value!` hold
  // below.
  const hasData = entry !== null && categoryId !== null && (sealed !== null || value !== null);
  const isResolving = loading || indexLoading;
  const key = `${setId}/${product}`;
  // Waits until both the set and the index have settled, so a state that is merely loading isn't
  // remembered as having no data.
  useEffect(() => {
    if (!isResolving) hadData.set(key, hasData);
  }, [key, isResolving, hasData]);

  // Stands above the early return because hooks must run in the same order on each render, which
  // is why it copes with an entry that isn't there yet.
  const values = useMemo(
    () => sliceSince(entry?.series ?? [], TIMEFRAME_DAYS[timeframe], now).map(([, level]) => level),
    [entry, timeframe, now],
  );
  // Only a remembered `false` suppresses the placeholder. A set not yet seen since the app started
  // gives `undefined` and so still gets one.
  if (!hasData)
    return isResolving && hadData.get(key) !== false ? (
      <TrendCardSkeleton hasMenu className={styles.value} />
    ) : null;

  // A null percentage means that no change is known for this time span, and the spoken label then
  // leaves out both change and span.
  const pct = changeToPct(entry.change[timeframe]);
  const texts = `components.market.${cards ? 'setValue' : 'sealedTrend'}`;
  return (
    <TrendCard
      className={styles.value}
      label={t(`${texts}.label`)}
      figure={
        sealed
          ? t('components.market.sealedTrend.count', {
              priced: sealed.pricedCount,
              total: sealed.productCount,
            })
          : value!
      }
      isQuiet={sealed !== null}
      pct={pct}
      values={values}
      accessibilityLabel={
        pct === null
          ? t(`${texts}.a11yNoChange`, { value })
          : t(`${texts}.a11y`, {
              value,
              pct: formatPct(pct, 1),
              timeframe: t(`components.priceHistory.timeframesA11y.${timeframe}`),
            })
      }
      menu={
        <PortfolioRangeMenu
          testID="set-value-timeframe"
          timeframes={SET_VALUE_TIMEFRAMES}
          selected={timeframe}
          onSelect={setTimeframe}
          outlined={false}
          fitMenuWidth
        />
      }
      onPress={() =>
        navigate('SetIndex', { setId, categoryId, timeframe, ...(sealed && { product: 'sealed' }) })
      }
    />
  );
});
