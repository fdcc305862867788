import { useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { useAppDispatch } from '@app/store/useAppState';
import type { AppAction } from '@app/store/handle';

/** Closes the screen before a command deletes what it shows, so that the screen doesn't report that as missing. */
export function useLeaveFirst() {
  const { goBack } = useNavigation();
  const dispatch = useAppDispatch();
  const [isLeaving, setLeaving] = useState(false);
  const hasLeft = useRef(false);
  return {
    isLeaving,
    leaveFirst(command: AppAction) {
      if (hasLeft.current) return;
      hasLeft.current = true;
      setLeaving(true);
      goBack();
      dispatch(command);
    },
  };
}
