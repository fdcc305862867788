/** Stores where the user was, so that they come back to it after the system has ended the app in the background. */
import { appState } from '@platform/appState';
import { whenIdle } from '@platform/idle';
import { keyValueStore } from '@platform/keyValue';
import { launch } from '@platform/launch';
import type { NavigationState, PartialState } from '@react-navigation/core';
import { version } from '../../package.json';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { recordErrorOnce } from '@app/utils/logs';
import type { Account } from './routes';

const KEY_STATE = 'nav.persistedState';
const KEY_STAMP = 'nav.persistedStateStamp';

const values = keyValueStore();

const digit = (condition: boolean) => (condition ? '1' : '0');

/** A state is only of use to the version and the account that it was saved under: they decide which routes exist. */
export const buildNavStateStamp = ({ isLoggedIn, hasUsername }: Account): string =>
  `${version}|${digit(isLoggedIn)}|${digit(hasUsername)}:cb${digit(COST_BASIS_SOLD_ENABLED)}`;

export function readRestorableNavState(stamp: string): PartialState<NavigationState> | undefined {
  if (!launch.restored || launch.link !== undefined) return undefined;
  try {
    if (values.getText(KEY_STAMP) !== stamp) return undefined;
    const state: unknown = JSON.parse(values.getText(KEY_STATE) || 'null');
    return isTabsState(state) ? withoutDirections(state) : undefined;
  } catch (error) {
    recordErrorOnce(error);
    return undefined;
  }
}

const isTabsState = (state: unknown): state is PartialState<NavigationState> => {
  const routes = (state as { routes?: unknown } | null)?.routes;
  return Array.isArray(routes) && routes[0]?.name === 'Tabs';
};

/**
 * Removes the params of navigators, which say where to go inside them. They were followed when they came; followed
 * again, they would lead away from the place that the state names.
 */
const withoutDirections = (state: PartialState<NavigationState>): PartialState<NavigationState> => ({
  ...state,
  routes: state.routes.map((route) =>
    route.state ? { ...route, params: undefined, state: withoutDirections(route.state) } : route,
  ) as PartialState<NavigationState>['routes'],
});

let unsaved: { state: NavigationState; stamp: string } | undefined;

/** Stored at the next idle moment, since the new screen is drawn first, or when the app is left. */
export function persistNavState(state: NavigationState | undefined, stamp: string): void {
  if (!state) return;
  if (!unsaved) whenIdle(save, 500);
  unsaved = { state, stamp };
}

function save() {
  if (!unsaved) return;
  const { state, stamp } = unsaved;
  unsaved = undefined;
  try {
    values.set(KEY_STATE, JSON.stringify(state));
    values.set(KEY_STAMP, stamp);
  } catch (error) {
    recordErrorOnce(error);
  }
}
appState.watch(save);
