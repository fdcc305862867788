import { useEffect } from 'react';
import { setPausedScanner } from '@app/actions/tempActions';
import { useAppDispatch } from '@app/store/useAppState';

/** The scanner takes nothing while something covers the camera, however that comes to an end. */
export function usePausedScanner(isCovered: boolean): void {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!isCovered) return;
    dispatch(setPausedScanner(true));
    return () => void dispatch(setPausedScanner(false));
  }, [isCovered, dispatch]);
}
