import type { ReactNode } from 'react';
import { analyticsStyles } from '@app/components/analytics/sections';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SkeletonBar, SkeletonGroup, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { useTranslation } from '@app/lib/i18n';
import type { SetCardRow } from '@app/lib/userData/joins';
import { LoadFailed } from '../sections/LoadFailed';
import type { SetAnalyticsTabProps } from './types';

interface Props extends Pick<SetAnalyticsTabProps, 'setCards'> {
  testID: string;
  children: (cards: readonly SetCardRow[]) => ReactNode;
}

/** What follows from the set's cards, or why there is nothing yet. */
export function CardsState({ setCards, testID, children }: Props) {
  const { t } = useTranslation();
  const { cards, loading, error, reload } = setCards;
  if (loading)
    return (
      <SkeletonGroup className={analyticsStyles.tab} testID={testID}>
        <SkeletonBar width="100%" height={160} radius={SKELETON_RADIUS.card} />
        <SkeletonBar width="100%" height={160} radius={SKELETON_RADIUS.card} />
      </SkeletonGroup>
    );
  if (error) return <LoadFailed onRetry={reload} />;
  if (!cards?.length)
    return (
      <MarketStateView
        kind="empty"
        message={t(
          cards ? 'screens:setAnalytics.state.noCards' : 'screens:portfolioAnalytics.state.catalogUpdating',
        )}
      />
    );
  return <div className={analyticsStyles.tab}>{children(cards)}</div>;
}
