import { useEffect, useEffectEvent } from 'react';
import { useReloadableQuery } from '@app/lib/query';
import { isFollowing, isFollowInFlight, onFollowGraphChange } from '@app/lib/social/followStore';
import type { SocialProfile, SocialWatchlist } from '@app/services/social';
import { loadProfile, watchlistsOf, type LoadedProfile, type ProfileLoad } from './loadProfile';

interface Params {
  username?: string;
  userId?: string;
  k?: string;
}

type ProfileAnswer = Exclude<ProfileLoad, { state: 'error' }>;

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/**
 * The collector whom the route names. Coming back to the screen asks again: meanwhile the profile may have changed, or
 * may no longer be for the viewer. Until the answer is there, what was loaded stays.
 */
export function useProfile(params: Params) {
  const username = textOf(params.username).trim();
  const userId = textOf(params.userId);
  const key = textOf(params.k);
  const { data, error, reload, change } = useReloadableQuery<ProfileAnswer | null>(
    async (isWanted) => {
      const load = await loadProfile(username, userId, key || null, isWanted);
      if (load.state === 'error') throw new Error('The profile could not be loaded');
      return load;
    },
    null,
    [username, userId, key],
    // `loadProfile` has reported the cause.
    { maxAge: 0, onError: () => {} },
  );
  const loaded = data?.state === 'ok' ? data : undefined;
  const patch = (renew: (loaded: LoadedProfile) => Partial<LoadedProfile>) =>
    change((shown) => (shown?.state === 'ok' ? { ...shown, ...renew(shown) } : shown));

  useLateWatchlists(loaded, (watchlists) => patch(() => ({ watchlists, watchlistsAsked: true })));

  return {
    state: error ? 'error' : (data?.state ?? 'loading'),
    loaded,
    retry: reload,
    patchProfile: (changes: Partial<SocialProfile>) =>
      patch(({ profile }) => ({ profile: { ...profile, ...changes } })),
  };
}

/** Watchlists are for friends: once the viewer follows back, they come as well. */
function useLateWatchlists(
  loaded: LoadedProfile | undefined,
  show: (watchlists: readonly SocialWatchlist[]) => void,
): void {
  const { profile, watchlistsAsked } = loaded ?? {};
  const friend =
    profile && !profile.isSelf && profile.followsViewer && !watchlistsAsked ? profile.userId : undefined;
  const arrive = useEffectEvent(show);
  useEffect(() => {
    if (friend === undefined) return;
    let isWanted = true;
    let isAsked = false;
    function check() {
      if (!isWanted || isAsked || !isFollowing(friend!) || isFollowInFlight(friend!)) return;
      isAsked = true;
      void watchlistsOf(friend!).then((watchlists) => isWanted && arrive(watchlists));
    }
    check();
    // Deferred, since the store still counts a follow as pending while it notifies its listeners.
    const stop = onFollowGraphChange(() => queueMicrotask(check));
    return () => {
      isWanted = false;
      stop();
    };
  }, [friend]);
}
