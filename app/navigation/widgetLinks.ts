/** A tap on a home-screen widget opens the screen behind what it shows, as soon as the app can show it. */
import { navigateOrHold } from '@app/lib/biometricLock';
import { getList, getWatchlist } from '@app/lib/userData/reads';
import { parseWidgetUrl, type WidgetLink } from '@app/lib/widgets/links';
import { isAppUp } from '@app/onboarding/state';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import type { Region } from '@app/lib/catalog/regions';
import { navigationRef } from './navigationRef';
import { insideTab } from './routes';

export interface WidgetContext {
  isLoggedIn: boolean;
  /** Signed in, and with a username. */
  isReady: boolean;
  region: Region;
  hasList: (id: string) => boolean;
  hasWatchlist: (id: string) => boolean;
}

let pending: WidgetLink | undefined;

/** False for an address that no widget has. */
export function handleWidgetUrl(url: string): boolean {
  const link = parseWidgetUrl(url);
  if (!link) {
    recordErrorOnce(new Error(`Unrecognised widget URL: ${url.slice(0, 80)}`));
    return false;
  }
  pending = link;
  flushWidgetLink();
  return true;
}

export function flushWidgetLink(): void {
  if (!pending || !isAppUp() || !navigationRef.isReady()) return;
  const link = pending;
  pending = undefined;
  try {
    // A newer tap counts more than another try.
    if (navigateOrHold('Tabs', navigationFor(link, readContext())) === 'failed') pending ??= link;
  } catch (error) {
    recordErrorOnce(error);
  }
}

const exists = (find: (id: string) => unknown) => (id: string) => {
  try {
    return Boolean(find(id));
  } catch (error) {
    recordErrorOnce(error);
    return false;
  }
};

function readContext(): WidgetContext {
  const { loginReducer, listReducer } = store.getState();
  const isLoggedIn = Boolean(loginReducer.isLoggedIn);
  return {
    isLoggedIn,
    isReady: isLoggedIn && Boolean(loginReducer.username),
    region: listReducer.region || 'en',
    hasList: exists(getList),
    hasWatchlist: exists(getWatchlist),
  };
}

function landing({ isLoggedIn, isReady }: WidgetContext) {
  if (isReady) return insideTab('UserTab', 'User');
  return isLoggedIn ? insideTab('UserTab') : insideTab('UserTab', 'AuthStack', { screen: 'Login' });
}

/** The place inside the tabs. Lists that this device doesn't have lead to where the others are. */
export function navigationFor(link: WidgetLink, context: WidgetContext): ReturnType<typeof insideTab> {
  switch (link.kind) {
    case 'card':
      return insideTab('SetsTab', 'Card', { itemId: String(link.itemId) });
    case 'open':
      return insideTab('SetsTab');
    case 'movers':
      if (link.source === 'my') return landing(context);
      return insideTab('SetsTab', 'MarketMovers', { region: link.region ?? context.region });
    case 'list': {
      const listId = link.listId === null ? '' : String(link.listId);
      if (!listId || !context.isReady || !context.hasList(listId)) return landing(context);
      return insideTab('UserTab', 'CollectionList', { listId });
    }
    case 'watchlist': {
      if (!context.isReady) return landing(context);
      const watchlistId = link.watchlistId === null ? '' : String(link.watchlistId);
      if (!watchlistId || !context.hasWatchlist(watchlistId)) return insideTab('UserTab', 'Watchlists');
      return insideTab('UserTab', 'Watchlist', { watchlistId });
    }
    case 'login':
      return landing(context);
  }
}
