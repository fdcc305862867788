import { useContext } from 'react';
import { NavigationContext } from '@react-navigation/core';
import { useStable } from '@app/utils/useStable';

/**
 * What a press on the back button does for a component, to be registered with `back.on`. A screen that gives way to
 * another one stays on the page until the new one has covered it, but the press is no longer meant for it.
 */
export function useBackPress(onBack: () => void): () => boolean {
  const navigation = useContext(NavigationContext);
  return useStable(() => {
    const isFront = navigation?.isFocused() ?? true;
    if (isFront) onBack();
    return isFront;
  });
}
