/**
 * The tap on a card's star. It decides by what is stored at that moment, not by what was drawn last: the
 * tap before may have changed it.
 */
import {
  addToWatchlist,
  createWatchlist,
  removeFromWatchlist,
  syncUserData,
} from '@app/actions/collectionActions';
import { showWatchlistPicker } from '@app/actions/tempActions';
import { i18n } from '@app/lib/i18n';
import { decideStarTap } from '@app/lib/lists/ordering';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { getSyncState, getWatchedBy, getWatchlists } from '@app/lib/userData/reads';
import NavigationService from '@app/navigation/NavigationService';
import { store } from '@app/store/handle';
import { isUserDataReady } from '@app/store/sync/ready';

/** True when the card comes to be watched. */
export function tapStar(itemId: string): boolean {
  const { isLoggedIn, uid } = store.getState().loginReducer;
  // The same decision that the icon makes for its label, but with current values from the store
  // and the actual readiness of the user's data.
  const tap = decideStarTap({
    isLoggedIn,
    watchlists: getWatchlists(),
    dataReady: isUserDataReady(uid, getSyncState()),
    containing: getWatchedBy(itemId),
  });
  // Each case returns, and there is no default: under strict null checks, a new kind of tap
  // without a case here fails to compile.
  switch (tap.kind) {
    // Both kinds can share a call because `chooseWatchlists` checks the login itself.
    case 'signIn':
    case 'picker':
      chooseWatchlists(itemId);
      return false;
    // The lists aren't touched while they load. The user is told, a sync is requested, and the tap
    // has to be repeated.
    case 'loading':
      notify(i18n.t('toasts:collection.stillLoading'), 'info');
      store.dispatch(syncUserData('loading'));
      return false;
    case 'createAndAdd':
      // Checked before the dispatch, as in the other cases that write, so a refused tap leaves the
      // store as it was.
      if (!onlineOrRefuse()) return false;
      store.dispatch(
        createWatchlist({
          name: i18n.t('screens:user.watchlist'),
          makeDefault: true,
          addItemId: itemId,
          notify: true,
        }),
      );
      // Returned right after the dispatch, without waiting for its outcome.
      return true;
    case 'add':
      if (!onlineOrRefuse()) return false;
      store.dispatch(addToWatchlist(tap.watchlistId, itemId, true));
      return true;
    case 'remove':
      if (!onlineOrRefuse()) return false;
      store.dispatch(removeFromWatchlist(tap.watchlistId, itemId, true));
      // False although the tap took effect: the caller bounces the star on true, and a removal
      // shouldn't.
      return false;
  }
}

export function chooseWatchlists(itemId: string): void {
  if (store.getState().loginReducer.isLoggedIn) store.dispatch(showWatchlistPicker(itemId));
  else NavigationService.navigate('AuthStack');
}
