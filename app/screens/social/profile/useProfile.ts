import { useEffect, useEffectEvent, useState } from 'react';
import { isFollowing, isFollowInFlight, onFollowGraphChange } from '@app/lib/social/followStore';
import type { SocialProfile, SocialWatchlist } from '@app/services/social';
import { loadProfile, watchlistsOf, type LoadedProfile, type ProfileLoad } from './loadProfile';

interface Params {
  username?: string;
  userId?: string;
  k?: string;
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/**
 * The collector whom the route names. Coming back to the screen asks again: meanwhile the profile may have changed, or
 * may no longer be for the viewer. Until the answer is there, what was loaded stays.
 */
export function useProfile(params: Params) {
  const username = textOf(params.username).trim();
  const userId = textOf(params.userId);
  const key = textOf(params.k);
  const [tries, setTries] = useState(0);
  const request = [username, userId, key, tries].join('|');

  const [held, setHeld] = useState<{ request: string; load: ProfileLoad }>();
  const load = held?.request === request ? held.load : undefined;
  const loaded = load?.state === 'ok' ? load : undefined;

  useEffect(() => {
    let isWanted = true;
    void loadProfile(username, userId, key || null, () => isWanted).then((load) => {
      if (!isWanted) return;
      const isKept = (held: { request: string } | undefined) =>
        load.state === 'error' && held?.request === request;
      setHeld((held) => (isKept(held) ? held : { request, load }));
    });
    return () => void (isWanted = false);
  }, [username, userId, key, request]);

  function change(patch: (loaded: LoadedProfile) => Partial<LoadedProfile>): void {
    setHeld((held) =>
      held?.request === request && held.load.state === 'ok'
        ? { request, load: { ...held.load, ...patch(held.load) } }
        : held,
    );
  }

  useLateWatchlists(loaded, (watchlists) => change(() => ({ watchlists, watchlistsAsked: true })));

  return {
    state: load?.state ?? 'loading',
    loaded,
    retry: () => setTries(tries + 1),
    patchProfile: (patch: Partial<SocialProfile>) =>
      change(({ profile }) => ({ profile: { ...profile, ...patch } })),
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
    // While it tells of a follow, the store still counts that as under way.
    const stop = onFollowGraphChange(() => queueMicrotask(check));
    return () => {
      isWanted = false;
      stop();
    };
  }, [friend]);
}
