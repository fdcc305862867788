/** Ties the cached follows, social profile and recent profiles to the signed-in user, and removes those of others. */
import type { SagaIterator } from 'redux-saga';
import { call, takeEvery } from 'redux-saga/effects';
import { LOG_OUT, LOGIN_REQUEST, type requestLogin } from '@app/actions/loginActions';
import {
  followStoreUid,
  isFollowingLoaded,
  loadFollowing,
  resetFollowStore,
} from '@app/lib/social/followStore';
import {
  isOwnSocialLoaded,
  loadOwnSocial,
  OWN_SOCIAL_KEY_PREFIX,
  ownSocialUid,
  resetOwnSocial,
} from '@app/lib/social/ownSocial';
import {
  loadRecentProfiles,
  RECENT_PROFILES_KEY_PREFIX,
  recentProfilesUid,
  resetRecentProfiles,
} from '@app/lib/social/recentProfiles';
import { SUGGESTIONS_KEY_PREFIX } from '@app/lib/social/suggestions';
import { getSyncState } from '@app/lib/userData/reads';
import { forgetOtherUsers } from '@app/utils/forgetOtherUsers';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';
import { selectSyncedUserId } from '../sync/ready';

const KEPT_PREFIXES = [OWN_SOCIAL_KEY_PREFIX, RECENT_PROFILES_KEY_PREFIX, SUGGESTIONS_KEY_PREFIX];

function bindSocialStores(userId: string): void {
  try {
    const bound = [followStoreUid(), ownSocialUid(), recentProfilesUid()];
    if (bound.some((id) => id !== userId)) {
      resetSocialStores();
      // The cached data include the key that opens the former user's private profile.
      forgetAllBut(userId);
      loadRecentProfiles(userId);
    }
    if (!isFollowingLoaded()) void loadFollowing(userId);
    if (!isOwnSocialLoaded()) void loadOwnSocial(userId);
  } catch (error) {
    recordErrorOnce(error);
  }
}

function resetSocialStores(): void {
  resetFollowStore();
  resetOwnSocial();
  resetRecentProfiles();
}

function forgetAllBut(userId?: string): void {
  for (const prefix of KEPT_PREFIXES) forgetOtherUsers(prefix, userId);
}

function onLogOut(): void {
  try {
    resetSocialStores();
    forgetAllBut();
  } catch (error) {
    recordErrorOnce(error);
  }
}

/**
 * Handles a user who was signed in when the app started. Until the device holds their data, only a new sign-in counts.
 */
function bindAtStart(): void {
  const { isLoggedIn, uid } = store.getState().loginReducer;
  if (isLoggedIn && uid && selectSyncedUserId(uid, getSyncState()) !== null) bindSocialStores(uid);
}

export function* socialRootSaga(): SagaIterator<void> {
  yield takeEvery(LOGIN_REQUEST, ({ uid }: ReturnType<typeof requestLogin>) => {
    if (uid) bindSocialStores(uid);
  });
  yield takeEvery(LOG_OUT, onLogOut);
  // The workers start after the stored state was loaded, so no action tells them of it.
  yield call(bindAtStart);
}
