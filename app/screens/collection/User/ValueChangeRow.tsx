/*
 * Shows a menu of time ranges next to a pill with the change in value over the selected one. The
 * selection lives in a stored choice outside the component: the menu writes to it, and the hook
 * below reads it back as a live value, which brings about the new figure. The hook first fits the
 * choice to the history there is, then loads that history and reduces it to a figure. While the
 * figure is null, a skeleton takes the place of the pill.
 */
import { useState } from 'react';
import { ChangeFigurePill } from '@app/components/market/ChangeFigurePill';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { SkeletonGroup, SkeletonPill } from '@app/components/ui/placeholders';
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
  isChangeRange,
} from '@app/lib/portfolioHistory/changeRange';
import {
  useComparableDays,
  usePortfolioHistory,
  usePortfolioHistoryStart,
  type Total,
} from '@app/lib/portfolioHistory/hooks';
import { fitPortfolioTimeframe, portfolioDisabledTimeframes } from '@app/lib/portfolioHistory/timeframes';
import { useAppState } from '@app/store/useAppState';
import { useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import styles from './User.module.css';

const choice = storedChoice(CHANGE_RANGE_KEY, isChangeRange, CHANGE_DEFAULT_RANGE);
/**
 * One constant object, so its identity stays the same from render to render when it is passed to
 * useComparableDays.
 */
const EVERYTHING = { categoryId: null, product: 'all' } as const;

interface Props {
  uid: string;
  total: Total;
}

/** By how much the collection's value has changed, and since when. */
export function ValueChangeRow({ uid, total }: Props) {
  // This range is the fitted one, so the menu can mark a shorter range than the stored choice. The
  // stored choice itself isn't overwritten by the fitting.
  const { range, disabled, figure } = useCollectionChange(uid, total);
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
      ) : total.usd === null ? (
        // The card around it already tells screen readers that it is loading.
        placeholder
      ) : (
        <SkeletonGroup>{placeholder}</SkeletonGroup>
      )}
    </div>
  );
}

function useCollectionChange(uid: string, total: Total) {
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const isHidden = useCollectionValueHidden();
  const chosen = useLiveValue(choice);
  const start = usePortfolioHistoryStart(uid, null, true);
  // Date.now is passed as the initializer and runs once on mount, so the disabled ranges are
  // measured from one fixed moment instead of shifting with each render.
  const [opened] = useState(Date.now);
  const disabled = portfolioDisabledTimeframes(start, opened);
  // A young collection shows less than was chosen, until there is more.
  const range = chosen === '1d' ? chosen : fitPortfolioTimeframe(chosen, disabled);
  // Loads by the history range that belongs to the selected range; changeSlice then cuts the days
  // down to the selected range itself.
  const { history, now } = usePortfolioHistory(uid, historyRangeOf(range), null);
  const { days, isCatchingUp } = useComparableDays(history, EVERYTHING, total, now);

  let figure: ChangeFigure | null = null;
  // Without both the history and a total there is nothing to compare, and the figure stays null.
  if (history && total.usd !== null) {
    const slice = changeSlice(days, range, total.usd, now);
    // A change needs at least two points. With one or none, the neutral figure is shown, but not
    // while the days are still catching up: then the figure stays null and the skeleton remains.
    if (slice.length > 1) figure = changeFigure(slice, currency);
    else if (!isCatchingUp) figure = NEUTRAL_FIGURE;
    // Masking comes last so that it covers the neutral figure as well as a calculated one.
    if (figure && isHidden) figure = maskedFigure(figure);
  }
  return { range, disabled, figure };
}
