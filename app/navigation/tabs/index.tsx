import { useEffect, useLayoutEffect, useState } from 'react';
import { whenIdle } from '@platform/idle';
import { splashGone } from '@platform/splash';
import { CollectionEntryHost, QuickAddHost } from '@app/components/entry';
import { FilterSheetHost } from '@app/components/cards/FilterSheet';
import { SaleSheetHost } from '@app/components/sales';
import { DigestSheetHost } from '@app/components/social/DigestSheet';
import { ProfileSheetsHost } from '@app/components/social/ProfileSheets';
import { WatchlistPickerHost, WatchlistVersionHost } from '@app/components/watchlists';
import { PokedexFilterSheetHost } from '@app/components/pokedex';
import { LeaveSheetsDialog } from '@app/components/ui/DiscardDialog';
import { HideComponentContext } from '@app/components/ui/scroll/HideComponentContext';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { useTranslation } from '@app/lib/i18n';
import { store } from '@app/store/handle';
import { FriendsNavigator, HomeNavigator, ScanNavigator, SearchNavigator, UserNavigator } from '../stacks';
import { HOMES } from '../routes';
import { screenOf } from '../screens';
import { isTabRoute, TAB_ICONS, TAB_ROUTES } from '../TAB_ICONS';
import { TabBar } from '../TabBar';
import { tabBarHidden } from '../tabBarHidden';
import { createTabNavigator } from '../toolkit/tabs';

const Tabs = createTabNavigator(TabBar);

const STACKS = {
  SetsTab: HomeNavigator,
  SearchTab: SearchNavigator,
  ScanTab: ScanNavigator,
  FriendsTab: FriendsNavigator,
  UserTab: UserNavigator,
};

/** The tab that the user has chosen to start on. It is read once: a new choice counts from the next start. */
function startTab() {
  const { initialRouteName } = store.getState().loginReducer;
  return initialRouteName && isTabRoute(initialRouteName) ? initialRouteName : 'SetsTab';
}

/** Prefetches the screen that the app starts on. */
export const prepareStartTab = () => screenOf(HOMES[TAB_ROUTES.indexOf(startTab())]!).prepare();

/** Prefetches the screens that most people open next, so that the first of each opens as fast as all later ones. */
async function prepareNext() {
  // The tabs' first screens come before those that lie behind them.
  const first = store.getState().loginReducer.isLoggedIn ? HOMES : [...HOMES, 'Register'];
  await Promise.all(first.map((name) => screenOf(name).prepare()));
  await Promise.all([screenOf('Set').prepare(), screenOf('Card').prepare()]);
  FilterSheetHost.prepare();
}

/** The main app. Sheets that any screen may open are mounted once, after the tabs. */
export function BottomTabsNavigator() {
  const { t } = useTranslation();
  const [initialRouteName] = useState(startTab);
  useLayoutEffect(() => tabBarHidden.set(false), []);
  useEffect(() => void splashGone.then(() => whenIdle(() => void prepareNext())), []);
  return (
    <HideComponentContext value={tabBarHidden}>
      <Tabs.Navigator initialRouteName={initialRouteName}>
        {TAB_ROUTES.map((name) => {
          const { icon, iconFocused, labelKey } = TAB_ICONS[name];
          return (
            <Tabs.Screen
              key={name}
              name={name}
              component={STACKS[name]}
              options={{ icon, iconFocused, label: t(labelKey) }}
            />
          );
        })}
      </Tabs.Navigator>
      <WatchlistPickerHost />
      <WatchlistVersionHost />
      <QuickAddHost />
      <FilterSheetHost />
      <PokedexFilterSheetHost />
      <ProfileSheetsHost />
      <DigestSheetHost />
      <CollectionEntryHost />
      {COST_BASIS_SOLD_ENABLED && <SaleSheetHost />}
      <LeaveSheetsDialog />
    </HideComponentContext>
  );
}
