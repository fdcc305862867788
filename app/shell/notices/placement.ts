/** Where the notice pill stands: above the tab bar, wherever that is, or above the keyboard. */
import type { NavigationState, PartialState } from '@react-navigation/core';
import { navigationRef } from '@app/navigation/navigationRef';
import { focusedRoute, showsCamera } from '@app/navigation/showsCamera';
import type { Range } from '@app/lib/notices/clearance';
import { TAB_BAR_HEIGHT } from '@app/navigation/tabBarMetrics';
import { space } from '@app/theme';
import { createSignal } from '@platform/signal';

export { tabBarHidden } from '@app/navigation/tabBarHidden';

export const PILL_GAP = space.xxl + space.sm;
export const PILL_KEYBOARD_GAP = space.xl;

/** How far above the window's lower edge the pill stands while no keyboard shows. */
export const pillBaseOffset = (areTabsFocused: boolean, isBarHidden: boolean, bottomInset: number): number =>
  bottomInset + PILL_GAP + (areTabsFocused && !isBarHidden ? TAB_BAR_HEIGHT : 0);

/** The pill's height with two lines of text. */
export const PILL_HEIGHT = 56;

/** The lowest place from `bottom` upwards where the pill covers none of these buttons. */
export const clearOf = (buttons: readonly Range[], bottom: number): number =>
  buttons
    .toSorted((one, other) => one.from - other.from)
    .reduce(
      (free, { from, to }) => (from < free + PILL_HEIGHT && to + space.xs > free ? to + space.xs : free),
      bottom,
    );

export const pillBottom = (baseOffset: number, keyboardHeight: number): number =>
  keyboardHeight > 0 ? Math.max(baseOffset, keyboardHeight + PILL_KEYBOARD_GAP) : baseOffset;

/** What the pill's place depends on. It is tracked here, since the pill is drawn outside of all navigators. */
export interface RootFocus {
  readonly tabsFocused: boolean;
  readonly routeKey: string | null;
  /** The camera fills the screen. */
  readonly scannerFocused: boolean;
}

type AnyState = NavigationState | PartialState<NavigationState>;

const NOTHING: RootFocus = { tabsFocused: false, routeKey: null, scannerFocused: false };

export function rootFocusFromState(state: AnyState | undefined): RootFocus {
  const route = focusedRoute(state);
  if (!route) return NOTHING;
  const tabsFocused = route.name === 'Tabs';
  const scannerFocused = tabsFocused && showsCamera(route.state);
  return { tabsFocused, routeKey: route.key ?? null, scannerFocused };
}

let current = NOTHING;
let stop: (() => void) | undefined;
const changed = createSignal();

function follow(state: AnyState | undefined) {
  const next = rootFocusFromState(state);
  const isSame = (Object.keys(next) as (keyof RootFocus)[]).every((field) => next[field] === current[field]);
  if (isSame) return;
  current = next;
  changed.emit();
}

const stopRootFocusTracking = (): void => {
  stop?.();
  stop = undefined;
};

export function startRootFocusTracking(): () => void {
  stop ??= navigationRef.addListener('state', () => follow(navigationRef.getRootState()));
  if (navigationRef.isReady()) follow(navigationRef.getRootState());
  return stopRootFocusTracking;
}

export const subscribeRootFocus = changed.subscribe;

export const getRootFocus = (): RootFocus => current;
