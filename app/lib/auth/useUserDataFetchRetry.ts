import { useCallback, useEffect, useRef } from 'react';
import { emitAuthEvent, onAuthEvent, USER_DATA_FETCH_FAILED_EVENT, USER_DATA_RETRY_EVENT } from './events';

/**
 * For sign-in screens: signing in may work and loading the user fail. The next try then asks for the user alone, and
 * the returned function tells whether it did.
 */
export function useUserDataFetchRetry(): () => boolean {
  const hasFailed = useRef(false);
  useEffect(
    () =>
      onAuthEvent(USER_DATA_FETCH_FAILED_EVENT, () => {
        hasFailed.current = true;
      }),
    [],
  );
  return useCallback(() => {
    if (!hasFailed.current) return false;
    hasFailed.current = false;
    emitAuthEvent(USER_DATA_RETRY_EVENT);
    return true;
  }, []);
}
