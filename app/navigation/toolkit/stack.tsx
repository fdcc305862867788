/** Draws a stack of screens; the library keeps their order. */
import { useContext, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react';
import {
  NavigationContext,
  NavigationProvider,
  StackActions,
  StackRouter,
  useNavigationBuilder,
  type Descriptor,
  type NavigationProp,
  type NavigationState,
  type ParamListBase,
  type RouteProp,
  type StackActionHelpers,
  type StackNavigationState,
  type StackRouterOptions,
} from '@react-navigation/core';
import type { HeaderOptions } from '@app/components/ui/Header';
import { trackScreenChanges } from './screenChanges';
import { createNavigator, type NavigatorProps } from './createNavigator';
import { noteScreenChange, DOUBLE_TAP_GUARD } from './doubleTapGuard';
import { Shown, useShown, WhileShown } from './Shown';
import { StackHeader } from './StackHeader';
import styles from './toolkit.module.css';
import type { TabEvents } from './tabs';
import { moveScreen } from './transition';
import { useSwipeBack } from './useSwipeBack';

export interface StackOptions extends HeaderOptions {
  /** A modal comes from below. Behind a transparent one the screen beneath is seen; it comes and goes by itself. */
  presentation?: 'card' | 'modal' | 'transparentModal';
  /** The screen says itself which part of it is the main one. */
  hasOwnMain?: boolean;
}

type StackState = StackNavigationState<ParamListBase>;
type Scene = Descriptor<
  StackOptions,
  NavigationProp<ParamListBase, string, undefined, StackState, StackOptions>,
  RouteProp<ParamListBase>
>;

/**
 * Each render compares the routes with what was last drawn, and draws a screen that has just
 * closed along with the rest. A layout effect then moves one of the two screens, and `endChange`
 * drops the former one with a further render.
 */
function StackView({ initialRouteName, children }: NavigatorProps) {
  const { state, navigation, descriptors, render } = useNavigationBuilder<
    StackState,
    StackRouterOptions,
    StackActionHelpers<ParamListBase>,
    StackOptions,
    Record<string, never>
  >(StackRouter, { initialRouteName, children });
  const isShown = useShown();
  // A closed route is no longer in `state.routes`, so its scene can then come only from `changes`.
  const scenes = state.routes.map(({ key }) => descriptors[key] as unknown as Scene);
  const keys = state.routes.map(({ key }) => key);
  const scene = scenes.at(-1)!;
  const { key } = scene.route;

  const [changes] = useState(() => trackScreenChanges<Scene>());
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // If A, B were drawn and only A is left, B is the former screen and the way is 'leave'. From A
  // to A, B it is 'enter', and from A, B to A, C it is 'fade'. With the same screen in front, the
  // change under way is returned, so renders during a movement don't lose it.
  const change = changes.to(scenes);
  // Runs after every render and has no dependency list, since the next comparison must start from
  // what is really on the screen.
  useLayoutEffect(() => changes.drawn(scenes, change));
  const endChange = () => {
    changes.end();
    redraw();
  };

  const elements = useRef(new Map<string, HTMLElement>());
  const { former, way } = change ?? {};
  const formerKey = former?.route.key;
  // A swipe has no `way`, so nothing is animated while the finger moves the screen.
  useLayoutEffect(() => {
    if (!way || !formerKey) return;
    noteScreenChange();
    // Only an entering screen moves itself; in the other cases the former one slides or fades away
    // and uncovers the new one.
    const moving = way === 'enter' ? scene : former!;
    const element = elements.current.get(moving.route.key);
    let isLatest = true;
    const { presentation } = moving.options;
    const moves = element && isShown && presentation !== 'transparentModal';
    // Without a movement the change still ends, one microtask later, by the same path.
    const moved = moves ? moveScreen(element, way, presentation === 'modal') : Promise.resolve();
    // A newer change makes this false through the cleanup, so an older movement that finishes late
    // can't end it.
    void moved.then(() => isLatest && endChange());
    return () => void (isLatest = false);
    // Only a new change begins a movement, not what its screens say of themselves meanwhile.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [way, formerKey, key]);

  // A press on the tab that is in front already leads to its first screen.
  const tab = useContext(NavigationContext) as
    NavigationProp<ParamListBase, string, undefined, NavigationState, object, TabEvents> | undefined;
  useEffect(
    () =>
      tab?.addListener('tabPress', (event) => {
        // On a tab that isn't in front yet, the press leaves the history as it is.
        if (tab.isFocused() && !event.defaultPrevented && navigation.getState().index > 0)
          navigation.dispatch({ ...StackActions.popToTop(), target: state.key });
      }),
    [tab, navigation, state.key],
  );

  const behind = scenes.at(-2);
  const swipe = useSwipeBack({
    // With nothing behind, no swipe starts here and the press goes on to a stack further out.
    findScreen: () => (behind ? elements.current.get(key) : undefined),
    onStart: () => {
      // Makes the screen behind the former one, which `isSeen` then shows; the redraw is needed
      // because `changes` isn't React state.
      changes.begin({ former: behind! });
      redraw();
    },
    goBack() {
      navigation.dispatch({ ...StackActions.pop(), target: state.key });
      // The state is read after the dispatch: if the front screen's key is still there, it didn't
      // close, and the swipe settles back.
      return navigation.getState().routes.every((route) => route.key !== key);
    },
    onCancel: endChange,
  });

  // On 'enter' or during a swipe the former screen is still among the scenes, and adding it again
  // would give two children the same key.
  const isClosing = former !== undefined && !keys.includes(former.route.key);
  // With A, B and a transparent modal C, B is seen beneath C but A stays hidden.
  const isSeen = ({ route }: Scene, index: number) =>
    route.key === key ||
    route.key === formerKey ||
    (index === scenes.length - 2 && scene.options.presentation === 'transparentModal');

  return render(
    <div className={styles.stack} {...swipe} {...(!tab && DOUBLE_TAP_GUARD)}>
      {(isClosing ? [...scenes, former] : scenes).map((drawn, index) => {
        const { route, options } = drawn;
        const isFront = route.key === key;
        const seen = isSeen(drawn, index);
        // All tabs stand within one landmark.
        const Frame = tab || options.hasOwnMain ? 'div' : 'main';
        return (
          <Shown key={route.key} when={seen}>
            <Frame
              ref={(element) => {
                elements.current.set(route.key, element!);
                return () => void elements.current.delete(route.key);
              }}
              className={styles.scene}
              data-scene
              data-transparent={options.presentation === 'transparentModal' || undefined}
              data-hidden={!seen || undefined}
              inert={!isFront}
            >
              {options.headerShown !== false && (
                <WhileShown>
                  <NavigationProvider route={route} navigation={drawn.navigation as never}>
                    <StackHeader options={options} canGoBack={index > 0} />
                  </NavigationProvider>
                </WhileShown>
              )}
              {drawn.render()}
            </Frame>
          </Shown>
        );
      })}
    </div>,
  );
}

export const createStackNavigator = () => createNavigator<StackOptions>(StackView);
