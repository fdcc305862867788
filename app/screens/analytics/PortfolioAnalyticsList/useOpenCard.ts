/*
 * Opens a card's screen with the whole list of ids and the place in it, through a callback that
 * stays the same while navigate does.
 */
import { useCallback } from 'react';
import { useNavigation } from '@react-navigation/core';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';

export function useOpenCard(): AnalyticsTabProps['openCard'] {
  const { navigate } = useNavigation();
  return useCallback((ids, index) => navigate('Card', { itemId: ids[index], index, ids }), [navigate]);
}
