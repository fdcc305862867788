/** Screens side by side, one of them in front. Each is built when it is first wanted and keeps its own history. */
import { useState, type ComponentType } from 'react';
import {
  TabRouter,
  useNavigationBuilder,
  type NavigationHelpers,
  type ParamListBase,
  type TabActionHelpers,
  type TabNavigationState,
  type TabRouterOptions,
} from '@react-navigation/core';
import type { GlyphName } from '@app/components/ui/Icon';
import { createNavigator, type NavigatorProps } from './createNavigator';
import { Shown, WhileShown } from './Shown';
import styles from './toolkit.module.css';

export interface TabOptions {
  label: string;
  icon: GlyphName;
  iconFocused?: GlyphName;
  /** A short text on the icon; an empty one is a plain dot. */
  badge?: string;
}

export type TabEvents = {
  tabPress: { data: undefined; canPreventDefault: true };
  tabLongPress: { data: undefined };
};

type TabState = TabNavigationState<ParamListBase>;

export interface TabBarProps {
  state: TabState;
  /** The options of each tab, by its route's key. */
  options: Record<string, TabOptions>;
  navigation: NavigationHelpers<ParamListBase, TabEvents>;
}

export const createTabNavigator = (TabBar: ComponentType<TabBarProps>) =>
  createNavigator<TabOptions>(function TabView({ initialRouteName, children }: NavigatorProps) {
    // With `initialRoute`, going back from another tab leads to the initial one, not to the tab
    // visited before.
    const { state, navigation, descriptors, render } = useNavigationBuilder<
      TabState,
      TabRouterOptions,
      TabActionHelpers<ParamListBase>,
      TabOptions,
      TabEvents
    >(TabRouter, { initialRouteName, children, backBehavior: 'initialRoute' });
    const front = state.routes[state.index]!.key;

    const [visited, setVisited] = useState([front]);
    // Setting state while rendering makes React render again at once, before the children, so a
    // new tab is built in the same pass. The check ends the repetition: from [home], going to
    // search gives [home, search], and returning to home changes nothing.
    if (!visited.includes(front)) setVisited([...visited, front]);
    // A preloaded tab is built too, but stays hidden and inert until it comes to the front.
    const isBuilt = (key: string) => visited.includes(key) || state.preloadedRouteKeys.includes(key);

    // Covers tabs that aren't built yet as well, since the bar needs their labels and icons from
    // the start.
    const options = Object.fromEntries(
      state.routes.map(({ key }) => [key, descriptors[key]!.options as TabOptions]),
    );
    // Built tabs stay mounted, so each keeps its state while another is in front. The bar sits
    // outside their `Shown`, so it is hidden only when the whole tab navigator is.
    return render(
      <div className={styles.stack}>
        <main>
          {state.routes
            .filter(({ key }) => isBuilt(key))
            .map(({ key }) => (
              <Shown key={key} when={key === front}>
                <div className={styles.scene} data-hidden={key !== front || undefined} inert={key !== front}>
                  {descriptors[key]!.render()}
                </div>
              </Shown>
            ))}
        </main>
        <WhileShown>
          <nav>
            <TabBar state={state} options={options} navigation={navigation} />
          </nav>
        </WhileShown>
      </div>,
    );
  });
