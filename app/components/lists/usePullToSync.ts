import { useCallback, useEffect, useRef, useState } from 'react';
import { syncUserData } from '@app/actions/collectionActions';
import { useAppDispatch } from '@app/store/useAppState';

/** Pulling a list of the user's own things down fetches what other devices have done to them. */
export function usePullToSync() {
  const dispatch = useAppDispatch();
  const [refreshing, setRefreshing] = useState(false);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);
  const onRefresh = useCallback(() => {
    setRefreshing(true);
    dispatch(syncUserData('pull', () => isShown.current && setRefreshing(false)));
  }, [dispatch]);
  return { refreshing, onRefresh };
}
