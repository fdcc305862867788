/**
 * Which screens there are, and which of them each navigator holds. Screens of a tab open above that tab's first one;
 * what a tab holds depends on the account, and on nothing else.
 */
import type { NavigatorScreenParams } from '@react-navigation/core';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import type { AnalyticsListParams } from '@app/lib/analytics/types';
import { TAB_ROUTES, type TabRoute } from './TAB_ICONS';

type Id = string | number;

/** A route without parameters. */
type Plain = undefined;
type ArrowOnly = { arrowOnlyBack?: boolean };

export interface CardParams {
  itemId?: Id;
  /** The same id as links name it. */
  cardId?: Id;
  /** The list that the card was opened from, as it was shown, and the card's place in it. */
  ids?: readonly Id[];
  index?: number;
}

interface SetParams {
  /** A text when the screen is opened by a link. */
  setId: Id;
  /** What to show first: 1 for cards, 2 for sealed products. */
  productType?: number;
}

interface ImageModalParams {
  imageSrc?: string;
  cardId?: string;
  /** Where the picture is on the screen now. */
  sourceLayout?: { x: number; y: number; width: number; height: number };
  sourceBorderRadius?: number;
}

/** Links to other people's pages carry their key, without which a private one can't be seen. */
type LinkKey = { k?: string };

/**
 * Every route and what it is opened with: a wrong name or parameter fails the type check. Parameters that come from a
 * link or a notification are only as good as their sender, so a screen still checks what it uses.
 */
export type RouteParams = {
  // Shown instead of the tabs, until these can be used
  Onboarding: Plain;
  'Download Database': Plain;

  // The first screen of each tab
  Sets: Plain;
  Search: Plain;
  Scanner: Plain;
  SocialHome: Plain;
  User: Plain;

  // Opened within a tab, above its first screen
  Set: SetParams;
  Card: CardParams;
  MarketMovers: { region?: string; setId?: Id; product?: string; timeframe?: string } | undefined;
  CommunityList: { kind: string; categoryId: number; setId?: number };
  MarketIndex: { categoryId: number; product?: string };
  SetIndex: { setId: Id; categoryId?: number; product?: string; timeframe?: string };
  SetMoversList: { categoryId?: number; timeframe?: string; direction?: string; product?: string };
  PortfolioAnalytics: { listId?: string } | undefined;
  PortfolioAnalyticsList: AnalyticsListParams;
  SetAnalytics: { setId: number };
  SoldLog: { listId?: string } | undefined;
  CollectionList: { listId: string };
  SearchAttributes: ArrowOnly & { searchQuery: string; dexId?: string; rarityFilter?: string };
  PokemonDetail: { pokemonId: string };
  Pokedex: { typeFilter?: string; generationFilter?: number; specialFilter?: string } | undefined;
  Artists: Plain;
  Watchlist: { watchlistId: string };
  WatchlistAnalytics: { watchlistId?: string } | undefined;
  Watchlists: Plain;
  Profile: LinkKey & { username?: string; userId?: string };
  PublicList: LinkKey & { username?: string; userId?: string; listId: number };
  PublicWatchlist: LinkKey & { username?: string; userId?: string; watchlistId: number };
  SignedOutLinkGate: Plain;
  SearchUsers: Plain;
  FriendsList: LinkKey & { userId: string; kind: string };
  Leaderboard: { board?: string; scope?: string } | undefined;
  Trades: Plain;
  TradeMatches: { userId: string };

  // Signing in
  AuthStack: NavigatorScreenParams<SignInParams> | undefined;
  Register: SignInParams['Register'];
  Login: SignInParams['Login'];
  'Forgot Password': SignInParams['Forgot Password'];
  'Choose Username': Plain;

  // Opened above all tabs
  ImageModal: ImageModalParams;
  Contact: (ArrowOnly & { itemId?: string }) | undefined;
  V3ImportSummary: { summary?: object } | undefined;
  Settings: Plain;
  BlockedUsers: Plain;
  EditProfile: Plain;
  EditFavoritePokemon: Plain;
  EditShowcase: Plain;
  'Change Password': { email?: string } | undefined;
  LanguageSelection: Plain;
  SettingsScanner: ArrowOnly | undefined;
  Widgets: Plain;
  ScannerFAQ: Plain;
  CenteringFAQ: Plain;
  ScannerSetSelection: Plain;
  'Delete Account': Plain;
  'Terms of Service': Plain;
  'Privacy Policy': Plain;
};

export type RouteName = keyof RouteParams;

type SignInParams = {
  Register: undefined;
  /** The e-mail address that was typed on the page before. */
  Login: { emailRouted?: string } | undefined;
  'Forgot Password': { email?: string } | undefined;
};

type TabParams = Record<TabRoute, NavigatorScreenParams<RouteParams> | undefined>;

export type RootParams = RouteParams & TabParams & { Tabs: NavigatorScreenParams<TabParams> | undefined };

/** The arguments after a route's name: none, optional or required parameters. */
export type ParamsOf<Name extends keyof RootParams> = undefined extends RootParams[Name]
  ? [params?: RootParams[Name]]
  : [params: RootParams[Name]];

/* eslint-disable @typescript-eslint/no-namespace, @typescript-eslint/no-empty-object-type --
   The library's way to learn what `useNavigation` leads to. */
declare global {
  namespace ReactNavigation {
    interface RootParamList extends RootParams {}
  }
}
/* eslint-enable */

/** The screens that cover the tabs, available once the app is up. */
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
] as const satisfies readonly RouteName[];

export interface Account {
  isLoggedIn: boolean;
  hasUsername: boolean;
}

const SHARED: readonly RouteName[] = [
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
  ...(COST_BASIS_SOLD_ENABLED ? (['SoldLog'] as const) : []),
  'CollectionList',
  'SearchAttributes',
  'PokemonDetail',
  'Pokedex',
];

const WATCHLISTS = ['Watchlist', 'WatchlistAnalytics', 'Watchlists'] as const;
const SOCIAL = ['SearchUsers', 'FriendsList', 'Leaderboard', 'Trades', 'TradeMatches'] as const;
const SHARED_BY_OTHERS = ['Profile', 'PublicList', 'PublicWatchlist'] as const;

/** A tab's own routes, its first screen at the front; the shared ones follow where they aren't named already. */
function ownRoutes(tab: TabRoute, { isLoggedIn }: Account): RouteName[] {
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

export function routesOfTab(tab: TabRoute, account: Account): RouteName[] {
  if (tab === 'UserTab' && !account.isLoggedIn) return ['AuthStack'];
  if (tab === 'UserTab' && !account.hasUsername) return ['Choose Username'];
  const signIn: RouteName[] = account.isLoggedIn ? [] : ['AuthStack'];
  return [...new Set([...ownRoutes(tab, account), ...SHARED, ...signIn])];
}

/** The first screen of each tab. */
export const HOMES = TAB_ROUTES.map((tab) => ownRoutes(tab, { isLoggedIn: true, hasUsername: true })[0]!);

/** The way to a tab, or to one of its screens, which then lies above the tab's first one. */
export const insideTab = <Name extends RouteName>(
  tab: TabRoute,
  ...[screen, params]: [] | [screen: Name, ...ParamsOf<Name>]
): NavigatorScreenParams<TabParams> =>
  ({
    screen: tab,
    params: screen && { screen, params, initial: false, pop: HOMES.includes(screen) },
  }) as NavigatorScreenParams<TabParams>;
