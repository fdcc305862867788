import { useCallback, useState } from 'react';
import { syncUserData } from '@app/actions/collectionActions';
import { useAppDispatch } from '@app/store/useAppState';

/** Pulling a list of the user's own things down fetches what other devices have done to them. */
export function usePullToSync() {
  const dispatch = useAppDispatch();
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = useCallback(() => {
    setRefreshing(true);
    // A screen that is hidden meanwhile has to know it, too, for when it comes back.
    dispatch(syncUserData('pull', () => setRefreshing(false)));
  }, [dispatch]);
  return { refreshing, onRefresh };
}
