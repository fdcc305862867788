import { useEffect, useRef, useState } from 'react';
import {
  useNavigation,
  type NavigationProp,
  type NavigationState,
  type ParamListBase,
} from '@react-navigation/core';
import { keyboard } from '@platform/keyboard';

type InTab = NavigationProp<
  ParamListBase,
  string,
  undefined,
  NavigationState,
  object,
  { tabPress: { data: undefined } }
>;

/** The time that the keyboard gets to close before the field is focused again, which opens it anew. */
const REFOCUS_MS = 100;
/** How long the keyboard may take to come back. */
const REFOCUSING_MS = 1000;

/** Whether the screen's field is typed into. The keyboard and the tab bar have a say in that as well. */
export function useTyping() {
  const navigation = useNavigation();
  const field = useRef<HTMLInputElement>(null);
  const [isTyping, setTyping] = useState(false);
  const isRefocusing = useRef(false);

  // A keyboard that was put away ends typing, unless it is only on its way back.
  useEffect(() => {
    if (!isTyping) return;
    let wasShown = keyboard.height > 0;
    return keyboard.watch(() => {
      const isShown = keyboard.height > 0;
      if (isShown) isRefocusing.current = false;
      else if (wasShown && !isRefocusing.current) field.current?.blur();
      wasShown = isShown;
    });
  }, [isTyping]);

  useEffect(
    () =>
      navigation.addListener('blur', () => {
        field.current?.blur();
        setTyping(false);
      }),
    [navigation],
  );

  // A press on the tab that is already in front focuses the search field.
  useEffect(() => {
    const tab = navigation.getParent() as InTab | undefined;
    return tab?.addListener('tabPress', () => {
      if (!tab.isFocused() || !navigation.isFocused()) return;
      isRefocusing.current = true;
      setTimeout(() => void (isRefocusing.current = false), REFOCUSING_MS);
      keyboard.dismiss();
      setTimeout(() => field.current?.focus(), REFOCUS_MS);
    });
  }, [navigation]);

  return { field, isTyping, setTyping };
}
