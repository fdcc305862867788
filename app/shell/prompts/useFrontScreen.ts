/*
 * Gives React the path of the focused screen as a string and renders again only when that string
 * changes.
 */
import { useSyncExternalStore } from 'react';
import { findFocusedRoute } from '@react-navigation/core';
import { navigationRef } from '@app/navigation/navigationRef';

/**
 * Defined outside the hook so that it stays the same function; a new one on each render would
 * subscribe anew.
 */
const subscribe = (listener: () => void) => navigationRef.addListener('state', listener);

/** The screen that the user sees, as the names that lead to it: "Tabs/SetsTab/Sets". */
export const useFrontScreen = (): string =>
  useSyncExternalStore(subscribe, () => {
    if (!navigationRef.isReady()) return '';
    const names: string[] = [];
    let state: Parameters<typeof findFocusedRoute>[0] | undefined = navigationRef.getRootState();
    while (state) {
      // A nested state may not have an index yet; its first route then counts.
      const route: (typeof state.routes)[number] | undefined = state.routes[state.index ?? 0];
      if (route) names.push(route.name);
      state = route?.state;
    }
    return names.join('/');
  });
