import { useRef } from 'react';
import { StackActions, useNavigation, useRoute } from '@react-navigation/core';
import { useWhenLeft } from '@app/utils/hiddenScreens';

/**
 * Takes the screen away once what it shows is no longer for the user: they go back from it, or it goes from beneath the
 * screens that lie above it. A screen that has been left already stays away from others.
 */
export function useLeave(): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  const isLeft = useRef(false);
  useWhenLeft(() => void (isLeft.current = true));
  return () => {
    if (isLeft.current) return;
    if (navigation.isFocused()) navigation.goBack();
    else navigation.dispatch({ ...StackActions.pop(), source: key, target: navigation.getState()?.key });
  };
}
