import type { NavigationState, PartialState } from '@react-navigation/core';

type AnyState = NavigationState | PartialState<NavigationState>;

export const focusedRoute = (state: AnyState | undefined) => state?.routes[state.index ?? 0];

/** Whether the camera's picture fills the tabs. Everything over it is then drawn dark, whatever the theme. */
export function showsCamera(tabs: AnyState | undefined): boolean {
  const tab = focusedRoute(tabs);
  // A tab that was never opened begins with its first screen.
  return tab?.name === 'ScanTab' && (focusedRoute(tab.state)?.name ?? 'Scanner') === 'Scanner';
}
