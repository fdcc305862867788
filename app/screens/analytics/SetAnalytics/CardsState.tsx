/*
 * Stands between a tab and its cards, so that the tab's content can rely on having an array. The
 * loading state is handled first, with a skeleton; the rest is left to RowsState.
 */
import type { ReactNode } from 'react';
import { analyticsStyles } from '@app/components/analytics/sections';
import { useTranslation } from '@app/lib/i18n';
import type { SetCardRow } from '@app/lib/userData/joins';
import { RowsState, TabSkeleton } from '../Page';
import type { SetAnalyticsTabProps } from './types';

interface Props extends Pick<SetAnalyticsTabProps, 'setCards'> {
  testID: string;
  /**
   * A function, so that it is called with cards that aren't null. An empty array does reach it,
   * since the check below is for null alone.
   */
  children: (cards: readonly SetCardRow[]) => ReactNode;
}

/** Renders its children once the set's cards are loaded, and until then a placeholder or an error. */
export function CardsState({ setCards: { cards, ...state }, testID, children }: Props) {
  const { t } = useTranslation();
  if (state.loading) return <TabSkeleton testID={testID} />;
  return (
    <RowsState {...state} rows={cards} empty={t('screens:setAnalytics.state.noCards')}>
      {cards && <div className={analyticsStyles.tab}>{children(cards)}</div>}
    </RowsState>
  );
}
