/*
 * Shows the monthly additions to one list, or to all, as a bar chart. The entries pass through
 * monthBuckets, which also takes the present time and v3MigratedAt, and each resulting month
 * becomes one bar. An error is handled first, then a result without additions; the last return
 * covers both the skeleton and the finished chart. All of them keep the same title.
 */
import { useMemo } from 'react';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { longMonthName, monthBuckets, monthDigits } from '@app/lib/analytics/months';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useNow } from '@app/lib/market/hooks';
import { useSyncState } from '@app/lib/userData/hooks';
import { useMonthlyAdditions } from '@app/lib/userData/joinHooks';
import { BAR_CHART_HEIGHT, BarChart } from './BarChart';
import { LoadFailed } from './LoadFailed';

interface Props {
  /** Null for all lists. */
  listId: string | null;
  /** Without one, cards of all sets count. */
  setId?: number;
}

/** The height of the chart with the figures above its bars and the months below them. */
const WHOLE_CHART_HEIGHT = BAR_CHART_HEIGHT + 32;

/** How many cards came in each of the last months. */
export function ActivitySection({ listId, setId }: Props) {
  const { t, currentLanguage } = useTranslation();
  const { entries, loading, error, reload } = useMonthlyAdditions(listId, { setId });
  const { v3MigratedAt } = useSyncState();
  const now = useNow();
  const months = useMemo(() => monthBuckets(entries, now, v3MigratedAt), [entries, now, v3MigratedAt]);
  // BarChart is wrapped in memo, so an unchanged array here spares it a new render. A month with
  // 12 cards gets "12" above its bar; one with 0 gets no figure, though its spoken label still
  // gives the 0.
  const bars = useMemo(
    () =>
      months.map(({ month, qty, imported }) => ({
        key: month,
        label: monthDigits(month),
        value: qty,
        valueText: qty > 0 ? formatLocaleNumber(qty) : null,
        marked: imported,
        a11yLabel: `${longMonthName(month, currentLanguage)}, ${formatLocaleNumber(qty)}`,
      })),
    [months, currentLanguage],
  );
  const text = (key: string) => t(`screens:portfolioAnalytics.activity.${key}`);
  const title = text('title');
  if (error)
    return (
      <SectionCard title={title}>
        <LoadFailed title={title} onRetry={reload} />
      </SectionCard>
    );
  // Has to wait for the end of loading: before that the months may hold no additions yet, and
  // every() is also true for an empty array, so the empty text would show too early.
  if (!loading && months.every(({ qty }) => qty <= 0))
    return (
      <SectionCard title={title}>
        <CustomText as="p" className={analyticsStyles.caption} data-testid="additions-empty">
          {text('empty')}
        </CustomText>
      </SectionCard>
    );
  return (
    <SectionCard title={title} subtitle={text('subtitle')}>
      {loading ? (
        <SkeletonGroup testID="additions-skeleton">
          <SkeletonBar width="100%" height={WHOLE_CHART_HEIGHT} />
        </SkeletonGroup>
      ) : (
        <BarChart bars={bars} markedLabel={text('imported')} testID="additions-chart" />
      )}
    </SectionCard>
  );
}
