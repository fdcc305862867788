/** Where a tap on a widget leads, which depends on who is signed in and on what this device has. */
import type { Region } from '@app/lib/catalog/regions';
import type { WidgetLink } from '@app/lib/widgets/links';
import { insideTab } from './routes';

export interface WidgetContext {
  isLoggedIn: boolean;
  /** The user is signed in and has a username. */
  isReady: boolean;
  region: Region;
  hasList: (id: string) => boolean;
  hasWatchlist: (id: string) => boolean;
}

function landing({ isLoggedIn, isReady }: WidgetContext) {
  if (isReady) return insideTab('UserTab', 'User');
  return isLoggedIn ? insideTab('UserTab') : insideTab('UserTab', 'AuthStack', { screen: 'Login' });
}

/** The screen inside the tabs. Links to lists that this device doesn't have lead to the overview of lists. */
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
