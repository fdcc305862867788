/** Every route, the header above it, and where its screen is. */
import type { Translate } from '@app/lib/i18n';
import type { StackOptions } from './toolkit/stack';
import { lazyScreen, type LazyScreen, type LoadScreen } from './toolkit/screen';

/**
 * What a route name resolves to. The two halves are used apart: optionsOf reads the title and
 * header each time a navigator renders, while screenOf needs the loader only when it first builds
 * the component.
 */
interface ScreenEntry {
  /** The title's key, where it is in the header from the start. Other screens set their own, or have none. */
  title?: string;
  /**
   * Often one of the constants below, shared by many entries. An entry that needs something more
   * spreads the constant into a new object, so that the others keep theirs.
   */
  header: StackOptions;
  /**
   * A function and not a promise: the dynamic import starts when it is called, so evaluating this
   * table fetches no screen.
   */
  load: LoadScreen;
}

/** The screen draws its own header. */
const OWN: StackOptions = { headerShown: false };
/**
 * Sets nothing, so the stack's own defaults decide the whole header, its shadow included.
 */
const RAISED: StackOptions = {};
const FLAT: StackOptions = { headerShadowVisible: false };
/** The header melts into the page. */
const BLENDED: StackOptions = { ...FLAT, headerStyle: { backgroundColor: 'var(--background)' } };

/**
 * The keys are the route names that the navigators pass to screenOf and optionsOf, so each name
 * given to those two needs an entry here. AuthStack has none because the tab stacks handle it
 * before they look anything up; its component is a navigator. The satisfies clause checks the
 * shape of every entry yet keeps the literal keys, from which ScreenName is made. It doesn't
 * compare them with RouteName, so a route added in routes.ts must be added here by hand.
 */
export const SCREENS = {
  // Shown instead of the tabs, until these can be used
  Onboarding: { header: OWN, load: () => import('@app/onboarding/Onboarding') },
  'Download Database': { header: OWN, load: () => import('@app/onboarding/Download') },

  // The first screen of each tab
  Sets: { header: OWN, load: () => import('@app/screens/sets/Sets') },
  Search: { header: OWN, load: () => import('@app/screens/search/Search') },
  Scanner: { header: OWN, load: () => import('@app/Scanner') },
  SocialHome: { header: OWN, load: () => import('@app/screens/social/home') },
  User: { header: OWN, load: () => import('@app/screens/collection/User') },

  // Opened within a tab, above its first screen
  Set: { header: BLENDED, load: () => import('@app/screens/sets/Set') },
  Card: { header: OWN, load: () => import('@app/screens/card/Card') },
  MarketMovers: { header: FLAT, load: () => import('@app/screens/market/MarketMovers') },
  CommunityList: { header: RAISED, load: () => import('@app/screens/market/CommunityList') },
  MarketIndex: { header: FLAT, load: () => import('@app/screens/market/MarketIndex') },
  SetIndex: { header: FLAT, load: () => import('@app/screens/market/SetIndex') },
  SetMoversList: { header: FLAT, load: () => import('@app/screens/market/SetMoversList') },
  PortfolioAnalytics: {
    title: 'screens:portfolioAnalytics.title',
    header: FLAT,
    load: () => import('@app/screens/analytics/PortfolioAnalytics'),
  },
  PortfolioAnalyticsList: {
    header: FLAT,
    load: () => import('@app/screens/analytics/PortfolioAnalyticsList'),
  },
  SetAnalytics: {
    title: 'screens:setAnalytics.title',
    header: FLAT,
    load: () => import('@app/screens/analytics/SetAnalytics'),
  },
  SoldLog: { header: BLENDED, load: () => import('@app/screens/collection/SoldLog') },
  CollectionList: { header: OWN, load: () => import('@app/screens/collection/CollectionList') },
  SearchAttributes: { header: BLENDED, load: () => import('@app/screens/search/SearchAttributes') },
  PokemonDetail: { header: OWN, load: () => import('@app/screens/pokedex/PokemonDetail') },
  Pokedex: { header: OWN, load: () => import('@app/screens/pokedex/Pokedex') },
  Artists: { header: OWN, load: () => import('@app/screens/sets/Artists') },
  Watchlist: { header: OWN, load: () => import('@app/screens/collection/Watchlist') },
  WatchlistAnalytics: {
    title: 'screens:watchlistAnalytics.title',
    header: FLAT,
    load: () => import('@app/screens/analytics/WatchlistAnalytics'),
  },
  Watchlists: { header: OWN, load: () => import('@app/screens/collection/Watchlists') },
  Profile: { header: OWN, load: () => import('@app/screens/social/profile') },
  PublicList: { header: OWN, load: () => import('@app/screens/social/lists/PublicList') },
  PublicWatchlist: { header: OWN, load: () => import('@app/screens/social/lists/PublicWatchlist') },
  SignedOutLinkGate: { header: OWN, load: () => import('@app/screens/social/people/SignedOutLinkGate') },
  SearchUsers: { header: OWN, load: () => import('@app/screens/social/people/SearchUsers') },
  FriendsList: { header: OWN, load: () => import('@app/screens/social/people/FriendsList') },
  Leaderboard: { header: OWN, load: () => import('@app/screens/social/leaderboard/Leaderboard') },
  Trades: { header: OWN, load: () => import('@app/screens/social/trades/Trades') },
  TradeMatches: { header: OWN, load: () => import('@app/screens/social/trades/TradeMatches') },

  // Signing in
  Register: { header: OWN, load: () => import('@app/screens/auth/Register') },
  Login: { header: OWN, load: () => import('@app/screens/auth/Login') },
  'Forgot Password': { header: OWN, load: () => import('@app/screens/auth/ForgotPassword') },
  'Choose Username': { header: OWN, load: () => import('@app/screens/auth/UsernameSelection') },

  // Opened above all tabs
  ImageModal: {
    header: { ...OWN, presentation: 'transparentModal' },
    // Spreading OWN keeps the header off; only the presentation is added for this one route.
    load: () => import('@app/screens/card/ImageModal'),
  },
  Contact: {
    title: 'navigation.headers.contact',
    header: BLENDED,
    load: () => import('@app/screens/settings/Contact'),
  },
  V3ImportSummary: {
    title: 'components.v3Import.summaryTitle',
    header: { ...BLENDED, presentation: 'modal' },
    // The spread makes a copy. Setting the presentation on BLENDED itself would turn every other
    // screen that uses it into a modal.
    load: () => import('@app/screens/settings/V3ImportSummary'),
  },
  Settings: {
    title: 'screens:settings.title',
    header: BLENDED,
    load: () => import('@app/screens/settings/Settings'),
  },
  BlockedUsers: { header: OWN, load: () => import('@app/screens/social/people/BlockedUsers') },
  EditProfile: { header: OWN, load: () => import('@app/screens/social/edit/EditProfile') },
  EditFavoritePokemon: { header: OWN, load: () => import('@app/screens/social/edit/EditFavoritePokemon') },
  EditShowcase: { header: OWN, load: () => import('@app/screens/social/edit/EditShowcase') },
  'Change Password': { header: OWN, load: () => import('@app/screens/auth/ForgotPassword') },
  LanguageSelection: {
    title: 'screens:languageSelection.title',
    header: BLENDED,
    load: () => import('@app/onboarding/LanguageSelection'),
  },
  SettingsScanner: {
    title: 'navigation.headers.cardScanner',
    header: BLENDED,
    load: () => import('@app/screens/settings/SettingsScanner'),
  },
  Widgets: {
    title: 'screens:widgets.title',
    header: BLENDED,
    load: () => import('@app/screens/settings/Help/Widgets'),
  },
  ScannerFAQ: {
    title: 'navigation.headers.scannerFAQ',
    header: BLENDED,
    load: () => import('@app/screens/settings/Help/ScannerFAQ'),
  },
  CenteringFAQ: {
    title: 'navigation.headers.centeringFAQ',
    header: BLENDED,
    load: () => import('@app/screens/settings/Help/CenteringFAQ'),
  },
  ScannerSetSelection: { header: OWN, load: () => import('@app/screens/settings/ScannerSetSelection') },
  'Delete Account': {
    title: 'navigation.headers.deleteAccount',
    header: BLENDED,
    load: () => import('@app/screens/settings/DeleteAccount'),
  },
  'Terms of Service': {
    title: 'navigation.headers.termsOfService',
    header: RAISED,
    load: () => import('@app/screens/settings/Legal/Terms'),
  },
  'Privacy Policy': {
    title: 'navigation.headers.privacyPolicy',
    header: RAISED,
    load: () => import('@app/screens/settings/Legal/Privacy'),
  },
} satisfies Record<string, ScreenEntry>;

type ScreenName = keyof typeof SCREENS;

/**
 * Names arrive as plain strings, so the cast vouches for them. An unknown name yields undefined
 * here, and both callers then throw as they read from it. The return type widens the entry to
 * ScreenEntry, which lets title be read from entries that don't declare one.
 */
const entryOf = (name: string): ScreenEntry => SCREENS[name as ScreenName];

/**
 * Lives as long as the module and is shared by all navigators: Card, which several tabs hold, has
 * one component for all of them. The key is the route's name and not its module, so 'Forgot
 * Password' and 'Change Password' get a component each although they load the same file.
 */
const components = new Map<string, LazyScreen>();

/** Cached, since another component for the same route would mount its screen anew. */
export function screenOf(name: string) {
  // The first request for a name creates the component and later ones find it. When the tabs call
  // prepare on screenOf('Card'), they therefore prepare the very object that a stack mounts
  // afterwards.
  let component = components.get(name);
  if (!component) components.set(name, (component = lazyScreen(entryOf(name).load)));
  return component;
}

/**
 * Translates at the time of the call, so the stacks call it while rendering, with their current t.
 * For Settings it gives the two options of FLAT, the header style of BLENDED and the translated
 * title.
 */
export function optionsOf(name: string, t: Translate): StackOptions {
  const { header, title } = entryOf(name);
  // The title comes last and so wins over one in the header. An entry without a title returns its
  // header object itself, often a constant shared with other routes, so callers must not change
  // the result.
  return title ? { ...header, title: t(title) } : header;
}
