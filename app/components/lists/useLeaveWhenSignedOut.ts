import { useEffect } from 'react';
import { useNavigation } from '@react-navigation/core';
import { useAppState } from '@app/store/useAppState';

/** For screens that show nothing without an account: they close once the user has signed out. Says whether they have. */
export function useLeaveWhenSignedOut(): boolean {
  const navigation = useNavigation();
  const isSignedOut = useAppState(({ loginReducer }) => !loginReducer.uid);
  useEffect(() => {
    if (isSignedOut && navigation.canGoBack()) navigation.goBack();
  }, [isSignedOut, navigation]);
  return isSignedOut;
}
