/** A tap on a home-screen widget opens the screen behind what it shows, as soon as the app can show it. */
import { navigateOrHold } from '@app/lib/biometricLock';
import { getList, getWatchlist } from '@app/lib/userData/reads';
import { parseWidgetUrl, type WidgetLink } from '@app/lib/widgets/links';
import { isAppUp } from '@app/lib/onboarding/state';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { navigationRef } from './navigationRef';
import { navigationFor, type WidgetContext } from './widgetTargets';

let pending: WidgetLink | undefined;

/** Returns false for an address that no widget uses. */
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
    // After a failure the link is tried again later, unless a newer tap has replaced it.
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
