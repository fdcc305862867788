/**
 * Which screens there are, and which of them each navigator holds. Screens of a tab open above that tab's first one;
 * what a tab holds depends on the account, and on nothing else.
 */
import type { NavigatorScreenParams } from '@react-navigation/core';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { TAB_ROUTES, type TabRoute } from './TAB_ICONS';

type Id = string | number;

export interface CardParams {
  itemId?: Id;
  /** What links call it. */
  cardId?: Id;
  /** The list that the card was opened from, as it was shown, and the card's place in it. */
  ids?: readonly Id[];
  index?: number;
}

export interface SetParams {
  /** Links bring it as text. */
  setId: Id;
  /** What to show first: 1 for cards, 2 for sealed products. */
  productType?: number;
}

export interface ImageModalParams {
  imageSrc?: string;
  cardId?: string;
  /** Where the picture is on the screen now. */
  sourceLayout?: { x: number; y: number; width: number; height: number };
  sourceBorderRadius?: number;
}

/** What a route is opened with. A screen that needs to know more of its own names it here. */
export interface RouteParams {
  [name: string]: object | undefined;
  Card: CardParams;
  ImageModal: ImageModalParams;
  Set: SetParams;
  CollectionList: { listId: string };
  Watchlist: { watchlistId: string };
  MarketMovers: { region?: string } | undefined;
  Profile: { username: string };
  PublicList: { username: string; listId: number; k?: string };
  PublicWatchlist: { username: string; watchlistId: number; k?: string };
}

/* eslint-disable @typescript-eslint/no-namespace, @typescript-eslint/no-empty-object-type --
   The library's way to learn what `useNavigation` leads to. */
declare global {
  namespace ReactNavigation {
    interface RootParamList extends RouteParams {}
  }
}
/* eslint-enable */

export type TabParams = Record<TabRoute, NavigatorScreenParams<RouteParams> | undefined>;

export interface RootParams extends RouteParams {
  Tabs: NavigatorScreenParams<TabParams> | undefined;
}

/** Above the tabs, once the app is up. */
export const ABOVE_TABS = [
  'ImageModal',
  'Contact',
  'V3ImportSummary',
  'Settings',
  'BlockedUsers',
  'EditProfile',
  'EditFavoritePokemon',
  'EditShowcase',
  'Change Password',
  'LanguageSelection',
  'SettingsScanner',
  'Widgets',
  'ScannerFAQ',
  'CenteringFAQ',
  'ScannerSetSelection',
  'Delete Account',
  'Terms of Service',
  'Privacy Policy',
] as const;

export interface Account {
  isLoggedIn: boolean;
  hasUsername: boolean;
}

const SHARED = [
  'Set',
  'Card',
  'MarketMovers',
  'CommunityList',
  'MarketIndex',
  'SetIndex',
  'SetMoversList',
  'PortfolioAnalytics',
  'PortfolioAnalyticsList',
  'SetAnalytics',
  ...(COST_BASIS_SOLD_ENABLED ? ['SoldLog'] : []),
  'CollectionList',
  'SearchAttributes',
  'PokemonDetail',
  'Pokedex',
];

const WATCHLISTS = ['Watchlist', 'WatchlistAnalytics', 'Watchlists'];
const SOCIAL = ['SearchUsers', 'FriendsList', 'Leaderboard', 'Trades', 'TradeMatches'];
const SHARED_BY_OTHERS = ['Profile', 'PublicList', 'PublicWatchlist'];

/** A tab's own routes, its first screen at the front; the shared ones follow where they aren't named already. */
function ownRoutes(tab: TabRoute, { isLoggedIn }: Account): string[] {
  switch (tab) {
    case 'SetsTab':
      return ['Sets'];
    case 'SearchTab':
      return ['Search', 'Pokedex', 'Artists'];
    case 'ScanTab':
      return ['Scanner', 'User', ...WATCHLISTS];
    case 'FriendsTab':
      return ['SocialHome', ...SHARED_BY_OTHERS, ...(isLoggedIn ? SOCIAL : [])];
    case 'UserTab':
      return ['User', 'CollectionList', ...WATCHLISTS, ...SHARED_BY_OTHERS, 'FriendsList', 'TradeMatches'];
  }
}

export function routesOfTab(tab: TabRoute, account: Account): string[] {
  if (tab === 'UserTab' && !account.isLoggedIn) return ['AuthStack'];
  if (tab === 'UserTab' && !account.hasUsername) return ['Choose Username'];
  const signIn = account.isLoggedIn ? [] : ['AuthStack'];
  return [...new Set([...ownRoutes(tab, account), ...SHARED, ...signIn])];
}

/** Where each tab begins. */
export const HOMES = TAB_ROUTES.map((tab) => ownRoutes(tab, { isLoggedIn: true, hasUsername: true })[0]!);

/** The way to a tab, or to one of its screens, which then lies above the tab's first one. */
export const insideTab = (tab: TabRoute, screen?: string, params?: object) => ({
  screen: tab,
  params: screen && { screen, params, initial: false, pop: HOMES.includes(screen) },
});
