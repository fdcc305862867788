/**
 * Every route and what it shows. A route without a screen of its own shows a placeholder that says so; giving it its
 * screen is one line here: `load: () => import('@app/screens/…')`.
 */
import type { Translate } from '@app/lib/i18n';
import { Placeholder } from '@app/components/ui/Placeholder';
import type { StackOptions } from './toolkit/stack';
import { lazyScreen, readyScreen, type LazyScreen, type LoadScreen } from './toolkit/screen';

interface ScreenEntry {
  /** The key of what the user calls it: the header's title, and the placeholder's. */
  name: string;
  header: StackOptions;
  /** The title is in the header from the start; other screens set their own, or have none. */
  isTitled?: boolean;
  load?: LoadScreen;
}

/** The screen draws its own header. */
const OWN: StackOptions = { headerShown: false };
const RAISED: StackOptions = {};
const FLAT: StackOptions = { headerShadowVisible: false };
/** The header melts into the page. */
const BLENDED: StackOptions = { ...FLAT, headerStyle: { backgroundColor: 'var(--background)' } };

export const SCREENS = {
  // The way to the tabs.
  Onboarding: {
    name: 'screens:onboarding.welcome.title',
    header: OWN,
    load: () => import('@app/onboarding/Onboarding'),
  },
  'Download Database': {
    name: 'common.cards',
    header: OWN,
    load: () => import('@app/onboarding/Download'),
  },

  // The first screens of the tabs.
  Sets: { name: 'navigation.tabs.sets', header: OWN, load: () => import('@app/screens/sets/Sets') },
  Search: {
    name: 'navigation.tabs.search',
    header: OWN,
    load: () => import('@app/screens/search/Search'),
  },
  Scanner: { name: 'navigation.tabs.scan', header: OWN, load: () => import('@app/Scanner') },
  SocialHome: {
    name: 'navigation.tabs.social',
    header: OWN,
    load: () => import('@app/screens/social/home'),
  },
  User: { name: 'common.collection', header: OWN, load: () => import('@app/screens/collection/User') },

  // Above them.
  Set: { name: 'screens:card.set', header: BLENDED, load: () => import('@app/screens/sets/Set') },
  Card: { name: 'common.card', header: OWN, load: () => import('@app/screens/card/Card') },
  MarketMovers: {
    name: 'screens:placeholder.market',
    header: FLAT,
    load: () => import('@app/screens/market/MarketMovers'),
  },
  CommunityList: {
    name: 'navigation.tabs.social',
    header: RAISED,
    load: () => import('@app/screens/market/CommunityList'),
  },
  MarketIndex: {
    name: 'screens:placeholder.market',
    header: FLAT,
    load: () => import('@app/screens/market/MarketIndex'),
  },
  SetIndex: {
    name: 'screens:placeholder.market',
    header: FLAT,
    load: () => import('@app/screens/market/SetIndex'),
  },
  SetMoversList: {
    name: 'screens:placeholder.market',
    header: FLAT,
    load: () => import('@app/screens/market/SetMoversList'),
  },
  PortfolioAnalytics: {
    name: 'screens:portfolioAnalytics.title',
    header: FLAT,
    isTitled: true,
    load: () => import('@app/screens/analytics/PortfolioAnalytics'),
  },
  PortfolioAnalyticsList: {
    name: 'screens:placeholder.analytics',
    header: FLAT,
    load: () => import('@app/screens/analytics/PortfolioAnalyticsList'),
  },
  SetAnalytics: {
    name: 'screens:setAnalytics.title',
    header: FLAT,
    isTitled: true,
    load: () => import('@app/screens/analytics/SetAnalytics'),
  },
  SoldLog: {
    name: 'screens:soldLog.title',
    header: BLENDED,
    load: () => import('@app/screens/collection/SoldLog'),
  },
  CollectionList: {
    name: 'common.list',
    header: OWN,
    load: () => import('@app/screens/collection/CollectionList'),
  },
  SearchAttributes: {
    name: 'common.search',
    header: BLENDED,
    load: () => import('@app/screens/search/SearchAttributes'),
  },
  PokemonDetail: {
    name: 'navigation.headers.pokedex',
    header: OWN,
    load: () => import('@app/screens/pokedex/PokemonDetail'),
  },
  Pokedex: {
    name: 'navigation.headers.pokedex',
    header: OWN,
    load: () => import('@app/screens/pokedex/Pokedex'),
  },
  Artists: {
    name: 'screens:placeholder.artists',
    header: OWN,
    load: () => import('@app/screens/sets/Artists'),
  },
  Watchlist: {
    name: 'screens:user.watchlist',
    header: OWN,
    load: () => import('@app/screens/collection/Watchlist'),
  },
  WatchlistAnalytics: {
    name: 'screens:watchlistAnalytics.title',
    header: FLAT,
    isTitled: true,
    load: () => import('@app/screens/analytics/WatchlistAnalytics'),
  },
  Watchlists: {
    name: 'screens:profile.watchlists',
    header: OWN,
    load: () => import('@app/screens/collection/Watchlists'),
  },
  Profile: {
    name: 'navigation.headers.profile',
    header: OWN,
    load: () => import('@app/screens/social/profile'),
  },
  PublicList: {
    name: 'navigation.headers.publicList',
    header: OWN,
    load: () => import('@app/screens/social/shared/PublicList'),
  },
  PublicWatchlist: {
    name: 'navigation.headers.publicWatchlist',
    header: OWN,
    load: () => import('@app/screens/social/shared/PublicWatchlist'),
  },
  SignedOutLinkGate: {
    name: 'navigation.tabs.social',
    header: OWN,
    load: () => import('@app/screens/social/people/SignedOutLinkGate'),
  },
  SearchUsers: {
    name: 'navigation.headers.searchUsers',
    header: OWN,
    load: () => import('@app/screens/social/people/SearchUsers'),
  },
  FriendsList: {
    name: 'navigation.headers.friendsList',
    header: OWN,
    load: () => import('@app/screens/social/people/FriendsList'),
  },
  Leaderboard: {
    name: 'navigation.headers.leaderboard',
    header: OWN,
    load: () => import('@app/screens/social/leaderboard/Leaderboard'),
  },
  Trades: {
    name: 'navigation.headers.trades',
    header: OWN,
    load: () => import('@app/screens/social/trades/Trades'),
  },
  TradeMatches: {
    name: 'navigation.headers.trades',
    header: OWN,
    load: () => import('@app/screens/social/trades/TradeMatches'),
  },

  // Signing in.
  Register: {
    name: 'navigation.headers.login',
    header: OWN,
    load: () => import('@app/screens/auth/Register'),
  },
  Login: {
    name: 'navigation.headers.login',
    header: OWN,
    load: () => import('@app/screens/auth/Login'),
  },
  'Forgot Password': {
    name: 'navigation.headers.forgotPassword',
    header: OWN,
    load: () => import('@app/screens/auth/ForgotPassword'),
  },
  'Choose Username': {
    name: 'navigation.headers.chooseUsername',
    header: OWN,
    load: () => import('@app/screens/auth/UsernameSelection'),
  },

  // Above the tabs.
  ImageModal: {
    name: 'navigation.headers.profile',
    header: { ...OWN, presentation: 'transparentModal' },
    load: () => import('@app/screens/card/ImageModal'),
  },
  Contact: {
    name: 'navigation.headers.contact',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/Contact'),
  },
  V3ImportSummary: {
    name: 'components.v3Import.summaryTitle',
    header: { ...BLENDED, presentation: 'modal' },
    isTitled: true,
    load: () => import('@app/screens/settings/V3ImportSummary'),
  },
  Settings: {
    name: 'screens:settings.title',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/Settings'),
  },
  BlockedUsers: {
    name: 'navigation.headers.blockedUsers',
    header: OWN,
    load: () => import('@app/screens/social/people/BlockedUsers'),
  },
  EditProfile: {
    name: 'screens:ownProfile.editProfile',
    header: OWN,
    load: () => import('@app/screens/social/edit/EditProfile'),
  },
  EditFavoritePokemon: {
    name: 'screens:ownProfile.favoritePokemon',
    header: OWN,
    load: () => import('@app/screens/social/edit/EditFavoritePokemon'),
  },
  EditShowcase: {
    name: 'screens:profile.showcase',
    header: OWN,
    load: () => import('@app/screens/social/edit/EditShowcase'),
  },
  'Change Password': {
    name: 'navigation.headers.forgotPassword',
    header: OWN,
    load: () => import('@app/screens/auth/ForgotPassword'),
  },
  LanguageSelection: {
    name: 'screens:languageSelection.title',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/onboarding/LanguageSelection'),
  },
  SettingsScanner: {
    name: 'navigation.headers.cardScanner',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/SettingsScanner'),
  },
  Widgets: {
    name: 'screens:widgets.title',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/Help/Widgets'),
  },
  ScannerFAQ: {
    name: 'navigation.headers.scannerFAQ',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/Help/ScannerFAQ'),
  },
  CenteringFAQ: {
    name: 'navigation.headers.centeringFAQ',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/Help/CenteringFAQ'),
  },
  ScannerSetSelection: {
    name: 'navigation.headers.scannerSetSelection',
    header: OWN,
    load: () => import('@app/screens/settings/ScannerSetSelection'),
  },
  'Delete Account': {
    name: 'navigation.headers.deleteAccount',
    header: BLENDED,
    isTitled: true,
    load: () => import('@app/screens/settings/DeleteAccount'),
  },
  'Terms of Service': {
    name: 'navigation.headers.termsOfService',
    header: RAISED,
    isTitled: true,
    load: () => import('@app/screens/settings/Legal/Terms'),
  },
  'Privacy Policy': {
    name: 'navigation.headers.privacyPolicy',
    header: RAISED,
    isTitled: true,
    load: () => import('@app/screens/settings/Legal/Privacy'),
  },
} satisfies Record<string, ScreenEntry>;

export type ScreenName = keyof typeof SCREENS;

const entryOf = (name: string): ScreenEntry => SCREENS[name as ScreenName];

/** False where a placeholder stands in for the screen. */
export const hasOwnScreen = (name: string): boolean => entryOf(name).load !== undefined;

const components = new Map<string, LazyScreen>();

/** The same component every time: a new one would begin the screen anew. */
export function screenOf(name: string) {
  let component = components.get(name);
  if (!component) {
    const { load } = entryOf(name);
    component = load ? lazyScreen(load) : readyScreen(Placeholder);
    components.set(name, component);
  }
  return component;
}

export function optionsOf(name: string, t: Translate): StackOptions {
  const { load, header, name: title, isTitled } = entryOf(name);
  if (!load) return { ...BLENDED, title: t(title) };
  return isTitled ? { ...header, title: t(title) } : header;
}
