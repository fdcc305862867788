import { useMemo, useState } from 'react';
import { ChangeFigurePill } from '@app/components/market/ChangeFigurePill';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { SkeletonGroup, SkeletonPill } from '@app/components/ui/placeholders';
import { useLastCheckAt } from '@app/lib/catalog/hooks';
import { useCollectionValueHidden } from '@app/lib/collectionValue';
import {
  changeFigure,
  maskedFigure,
  NEUTRAL_FIGURE,
  type ChangeFigure,
} from '@app/lib/portfolioHistory/changeFigures';
import {
  CHANGE_DEFAULT_RANGE,
  CHANGE_RANGE_KEY,
  CHANGE_RANGES,
  changeSlice,
  historyRangeOf,
  isAheadOfPrices,
  isChangeRange,
} from '@app/lib/portfolioHistory/changeRange';
import { usePortfolioHistory, usePortfolioHistoryStart } from '@app/lib/portfolioHistory/hooks';
import { seriesOf } from '@app/lib/portfolioHistory/series';
import { fitPortfolioTimeframe, portfolioDisabledTimeframes } from '@app/lib/portfolioHistory/timeframes';
import { useAppState } from '@app/store/useAppState';
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import styles from './User.module.css';

const choice = storedChoice(CHANGE_RANGE_KEY, isChangeRange, CHANGE_DEFAULT_RANGE);
const EVERYTHING = { categoryId: null, product: 'all' } as const;

interface Props {
  uid: string;
  /** The collection's current worth in US dollars. Null while it is still being computed. */
  liveUsd: number | null;
}

/** By how much the collection's value has changed, and since when. */
export function ValueChangeRow({ uid, liveUsd }: Props) {
  const { range, disabled, figure } = useCollectionChange(uid, liveUsd);
  const placeholder = <SkeletonPill sample="+$000.00 (+0.0%)" />;
  return (
    <div className={styles.change}>
      <PortfolioRangeMenu
        selected={range}
        onSelect={choice.set}
        timeframes={CHANGE_RANGES}
        disabledTimeframes={disabled}
        testID="collection-change-range"
        outlined={false}
        fitMenuWidth
      />
      {figure ? (
        <ChangeFigurePill figure={figure} />
      ) : liveUsd === null ? (
        // The card around it already tells screen readers that it is loading.
        placeholder
      ) : (
        <SkeletonGroup>{placeholder}</SkeletonGroup>
      )}
    </div>
  );
}

function useCollectionChange(uid: string, liveUsd: number | null) {
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const isHidden = useCollectionValueHidden();
  const chosen = useLiveValue(choice);
  const start = usePortfolioHistoryStart(uid, null, true);
  const [opened] = useState(Date.now);
  const disabled = portfolioDisabledTimeframes(start, opened);
  // A young collection shows less than was chosen, until there is more.
  const range = chosen === '1d' ? chosen : fitPortfolioTimeframe(chosen, disabled);
  const { history, now } = usePortfolioHistory(uid, historyRangeOf(range), null);
  const checkedAt = useLastCheckAt();
  const points = history?.points;
  const series = useMemo(() => seriesOf(points ?? [], EVERYTHING), [points]);

  let figure: ChangeFigure | null = null;
  if (history && liveUsd !== null && !isAheadOfPrices(history, checkedAt)) {
    const slice = changeSlice(series, range, liveUsd, now);
    figure = (slice.length > 1 && changeFigure(slice, currency)) || NEUTRAL_FIGURE;
    if (isHidden) figure = maskedFigure(figure);
  }
  return { range, disabled, figure };
}
