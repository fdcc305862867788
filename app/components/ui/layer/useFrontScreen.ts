import { useContext } from 'react';
import { NavigationContext } from '@react-navigation/core';

/**
 * Returns a function that tells whether the component's screen is in front. A screen that gives way to another one stays
 * on the page until the new one has covered it, but a press on the back button is no longer meant for it.
 */
export function useFrontScreen(): () => boolean {
  const navigation = useContext(NavigationContext);
  return () => navigation?.isFocused() ?? true;
}
