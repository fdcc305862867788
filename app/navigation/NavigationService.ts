/** Navigation for code outside the screens. Nothing here throws: the return values say whether anything happened. */
import { CommonActions, type NavigationState, type PartialState } from '@react-navigation/core';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { navigationRef } from './navigationRef';
import {
  insideTab,
  routesOfTab,
  type Account,
  type ParamsOf,
  type RootParams,
  type RouteName,
} from './routes';
import { isTabRoute, TAB_ROUTES, type TabRoute } from './TAB_ICONS';

export { navigationRef };

type AnyState = NavigationState | PartialState<NavigationState>;

interface Target {
  name: string;
  params?: object;
}

function account(): Account {
  const { isLoggedIn, username } = store.getState().loginReducer;
  return { isLoggedIn: Boolean(isLoggedIn), hasUsername: Boolean(username) };
}

const focusedRoute = (state: AnyState) => state.routes[state.index ?? 0];

/** The states from the root down to the one whose screen is in front. */
function focusedStates(root: AnyState): AnyState[] {
  const inner = focusedRoute(root)?.state;
  return inner ? [root, ...focusedStates(inner)] : [root];
}

function tabHolding(name: RouteName, root: AnyState): TabRoute | undefined {
  const tabs = root.routes.find((route) => route.name === 'Tabs')?.state;
  const selected = tabs && focusedRoute(tabs)?.name;
  const inOrder = [...TAB_ROUTES].sort((a, b) => Number(b === selected) - Number(a === selected));
  return inOrder.find((tab) => routesOfTab(tab, account()).includes(name));
}

/** Whether a target inside the tabs exists for this account: signing in and out changes which screens the tabs have. */
function leadsSomewhere({ name, params }: Target): boolean {
  const { screen, params: inner } = (params ?? {}) as { screen?: string; params?: { screen?: RouteName } };
  if (name !== 'Tabs' || screen === undefined) return true;
  if (!isTabRoute(screen)) return false;
  return inner?.screen === undefined || routesOfTab(screen, account()).includes(inner.screen);
}

function findTarget(name: keyof RootParams, params: object | undefined, root: AnyState): Target | undefined {
  const isKnown = (state: AnyState) => state.routeNames?.includes(name);
  if (focusedStates(root).some(isKnown)) return { name, params };
  if (!root.routeNames?.includes('Tabs')) return undefined;
  if (isTabRoute(name)) return { name: 'Tabs', params: { screen: name, params } };
  if (name === 'Tabs') return undefined;
  const tab = tabHolding(name, root);
  // Goes through the root: a tab that was never opened has no state yet in which the name could be found.
  return tab && { name: 'Tabs', params: insideTab(tab, name, params as never) };
}

const NavigationService = {
  /** True when the screen is in front now. */
  navigate<Name extends keyof RootParams>(name: Name, ...[params]: ParamsOf<Name>): boolean {
    try {
      if (!navigationRef.isReady()) {
        throw new Error(`NavigationService.navigate called before ref ready: ${name}`);
      }
      const target = findTarget(name, params, rootState());
      if (!target || !leadsSomewhere(target)) return false;
      // The tabs exist once: going to them closes what stands above.
      navigationRef.dispatch(
        CommonActions.navigate(target.name, target.params, { pop: target.name === 'Tabs' }),
      );
      return focusedStates(rootState()).some((state) => focusedRoute(state)?.name === target.name);
    } catch (error) {
      recordErrorOnce(error);
      return false;
    }
  },

  /** Draws a screen before anyone goes there; true when some navigator holds it. */
  preload(name: RouteName | TabRoute): boolean {
    try {
      if (!navigationRef.isReady()) return false;
      const target = findState(rootState(), name)?.key;
      if (target === undefined) return false;
      navigationRef.dispatch({ ...CommonActions.preload(name), target });
      return true;
    } catch (error) {
      recordErrorOnce(error);
      return false;
    }
  },

  goBack(): void {
    if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack();
  },
};

const rootState = () => navigationRef.getRootState()!;

function findState(state: AnyState, name: string): AnyState | undefined {
  if (state.routeNames?.includes(name)) return state;
  for (const route of state.routes) {
    const found = route.state && findState(route.state, name);
    if (found) return found;
  }
  return undefined;
}

export default NavigationService;
