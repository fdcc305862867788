import { useEffect, type RefObject } from 'react';
import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { motion } from '@platform/motion';
import type { TabEvents } from '@app/navigation/toolkit/tabs';

/** A press on the tab that is in front leads to the top of its first screen. */
export function useScrollToTop(scroller: RefObject<HTMLElement | null>): void {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  useEffect(() => {
    const tab =
      navigation.getParent<NavigationProp<ParamListBase, string, undefined, never, object, TabEvents>>();
    return tab?.addListener('tabPress', () => {
      const isFirst = navigation.getState().index === 0;
      if (isFirst && navigation.isFocused())
        scroller.current?.scrollTo({ top: 0, behavior: motion.reduced ? 'instant' : 'smooth' });
    });
  }, [navigation, scroller]);
}
