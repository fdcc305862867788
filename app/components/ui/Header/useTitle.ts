import { useLayoutEffect } from 'react';
import { useNavigation } from '@react-navigation/core';

/** Writes the title into the header that the navigation draws above the screen. */
export function useTitle(title: string): void {
  const navigation = useNavigation();
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);
}
