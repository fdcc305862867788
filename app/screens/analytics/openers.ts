/** Where the analyses lead: to a card, and to the whole of a list of which they show the first rows. */
import { useCallback } from 'react';
import { useNavigation } from '@react-navigation/core';
import type { AnalyticsListParams, AnalyticsTabProps } from '@app/lib/analytics/types';
import type { ScopeFilters } from '@app/lib/analytics/useScopeFilters';

export function useOpenCard(): AnalyticsTabProps['openCard'] {
  const { navigate } = useNavigation();
  return useCallback((ids, index) => navigate('Card', { itemId: ids[index], index, ids }), [navigate]);
}

type Scope = Pick<AnalyticsListParams, 'listId' | 'region' | 'setId' | 'watchlistId' | 'allWatchlists'>;

/** The list is narrowed to what the analysis looks at, unless it asks for one product itself. */
export function useOpenList(
  { activeProduct, activeGrading }: Pick<ScopeFilters, 'activeProduct' | 'activeGrading'>,
  scope: Scope,
): AnalyticsTabProps['openList'] {
  const { navigate } = useNavigation();
  return (request) => {
    const asked = 'product' in request ? request.product : undefined;
    navigate('PortfolioAnalyticsList', {
      ...request,
      product: asked ?? (activeProduct === 'all' ? undefined : activeProduct),
      grading: activeGrading === 'all' ? undefined : activeGrading,
      ...scope,
    });
  };
}
