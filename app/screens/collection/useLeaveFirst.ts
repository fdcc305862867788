import { useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { useAppDispatch } from '@app/store/useAppState';
import type { AppAction } from '@app/store/handle';

/** For a command that takes away what the screen shows: the screen goes first, and has nothing to say any more. */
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
