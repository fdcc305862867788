/**
 * The users whom the signed-in user follows. Every button and list shows the same state. Changes are optimistic, and
 * rolled back when the backend refuses them. Stale answers can't undo a change: a reader takes `followStamp` before it
 * asks, and hands it back with the answer.
 */
import { useMemo } from 'react';
import { createSignal } from '@platform/signal';
import { notify } from '@app/lib/notices';
import {
  fetchOwnFollowingIds,
  followUser,
  recordSocialFault,
  SocialError,
  unfollowUser,
  type SocialErrorKind,
  type UserCard,
} from '@app/services/social';
import { logFollowUser, logUnfollowUser } from '@app/utils/analytics';
import { liveValue, useLiveValue } from '@app/utils/liveValue';

interface Follows {
  readonly ids: ReadonlySet<string>;
  /** Read from the backend since the user signed in. */
  readonly isLoaded: boolean;
}

const NONE: Follows = { ids: new Set(), isLoaded: false };
const follows = liveValue(NONE);

let uid: string | null = null;
/** Goes up with every reset, which makes answers to earlier requests stale. */
let generation = 0;
let pendingLoad: Promise<boolean> | undefined;
const inFlight = new Set<string>();
let stamp = 0;
let resetStamp = 0;
/** When each user's last change was settled. */
const settled = new Map<string, number>();
let graphChangedAt = 0;
const graphChanged = createSignal<string>();

/** Whom the user has blocked since anybody was told of them. */
const blocked = liveValue<ReadonlySet<string>>(new Set());

type AboutSomebody = { readonly userId: string } | { readonly user: { readonly userId: string } };

/** Leaves out people whom the user has blocked since these were read, and what is said of them. */
export function useUnblocked<Item extends AboutSomebody>(items: readonly Item[]): readonly Item[] {
  const ids = useLiveValue(blocked);
  return useMemo(
    () => items.filter((item) => !ids.has('user' in item ? item.user.userId : item.userId)),
    [items, ids],
  );
}

export const useFollowingSet = (): ReadonlySet<string> => useLiveValue(follows).ids;
export const useIsFollowing = (userId: string): boolean => useFollowingSet().has(userId);
export function useFollowingCount(): number | null {
  const { ids, isLoaded } = useLiveValue(follows);
  return isLoaded ? ids.size : null;
}
export const isFollowing = (userId: string): boolean => follows.value.ids.has(userId);
export const isFollowInFlight = (userId: string): boolean => inFlight.has(userId);
export const isFollowingLoaded = (): boolean => follows.value.isLoaded;
export const followStoreUid = (): string | null => uid;
export const followStamp = (): number => stamp;
/** Milliseconds since the epoch. */
export const followGraphChangedAt = (): number => graphChangedAt;

/** The listener gets the user whose follows have changed. */
export const onFollowGraphChange = graphChanged.subscribe;

function change(changes: readonly (readonly [userId: string, follows: boolean])[]): void {
  const { ids, isLoaded } = follows.value;
  const real = changes.filter(([userId, isFollowed]) => ids.has(userId) !== isFollowed);
  if (!real.length) return;
  const next = new Set(ids);
  for (const [userId, isFollowed] of real) next[isFollowed ? 'add' : 'delete'](userId);
  follows.set({ ids: next, isLoaded });
}

const settle = (userId: string): void => void settled.set(userId, ++stamp);

function tellGraphChange(userId: string | null): void {
  graphChangedAt = Date.now();
  if (userId) graphChanged.emit(userId);
}

export function resetFollowStore(): void {
  generation++;
  resetStamp = ++stamp;
  uid = null;
  pendingLoad = undefined;
  inFlight.clear();
  settled.clear();
  blocked.set(new Set());
  if (follows.value.isLoaded || follows.value.ids.size) follows.set(NONE);
}

const REFUSALS: Partial<Record<SocialErrorKind, string>> = {
  private: 'toasts:social.profilePrivate',
  unavailable: 'toasts:social.unavailable',
  limit: 'toasts:social.followLimit',
  rate_limited: 'toasts:social.rateLimited',
  username_required: 'toasts:social.usernameRequired',
};

/** Never fails: the user is told when the change has gone back. */
export async function setFollowing(userId: string, follow: boolean): Promise<void> {
  if (!uid || inFlight.has(userId) || isFollowing(userId) === follow) return;
  const [began, me, since] = [generation, uid, stamp];
  inFlight.add(userId);
  change([[userId, follow]]);
  try {
    await (follow ? followUser : unfollowUser)(userId);
    if (began === generation) settle(userId);
    tellGraphChange(me);
    (follow ? logFollowUser : logUnfollowUser)();
  } catch (error) {
    if (began !== generation) return;
    // A block that came meanwhile has ended the follow for good.
    const isOvertaken = (settled.get(userId) ?? 0) > since;
    settle(userId);
    if (!isOvertaken) change([[userId, !follow]]);
    recordSocialFault(error);
    const refusal = error instanceof SocialError ? REFUSALS[error.kind] : undefined;
    const failure = follow ? 'toasts:social.followFailed' : 'toasts:social.unfollowFailed';
    notify({ messageKey: refusal ?? failure }, 'error');
  } finally {
    if (began === generation) inFlight.delete(userId);
  }
}

/** The user has blocked somebody, which ends the follow. */
export function markUnfollowedLocally(userId: string): void {
  if (uid) settle(userId);
  blocked.set(new Set(blocked.value).add(userId));
  tellGraphChange(uid);
  change([[userId, false]]);
}

/** Takes over what an answer says of the people in it. `since` is the stamp from before it was asked for. */
export function reconcileCards(cards: readonly UserCard[], since: number): void {
  if (!uid || since < resetStamp) return;
  const current = cards.filter(({ userId }) => !inFlight.has(userId) && (settled.get(userId) ?? -1) <= since);
  change(current.map(({ userId, viewerFollows }) => [userId, viewerFollows === true]));
  // The backend names nobody whom the user blocks, so the block was lifted.
  if (current.some(({ userId }) => blocked.value.has(userId))) {
    const named = new Set(current.map(({ userId }) => userId));
    blocked.set(new Set([...blocked.value].filter((userId) => !named.has(userId))));
  }
}

export const reconcileFollowing = (userId: string, viewerFollows: boolean, since: number): void =>
  reconcileCards([{ userId, viewerFollows }], since);

/** True once the backend's answer is here. Never fails. */
export function loadFollowing(userId: string): Promise<boolean> {
  if (uid !== userId) {
    resetFollowStore();
    uid = userId;
  }
  if (!pendingLoad) {
    const began = generation;
    pendingLoad = load(userId).finally(() => {
      if (began === generation) pendingLoad = undefined;
    });
  }
  return pendingLoad;
}

async function load(userId: string): Promise<boolean> {
  const [began, since] = [generation, stamp];
  try {
    const ids = new Set(await fetchOwnFollowingIds(userId));
    if (began !== generation) return false;
    const isNewerHere = (id: string) => inFlight.has(id) || (settled.get(id) ?? 0) > since;
    for (const id of new Set([...inFlight, ...settled.keys()]))
      if (isNewerHere(id)) ids[isFollowing(id) ? 'add' : 'delete'](id);
    follows.set({ ids, isLoaded: true });
    return true;
  } catch (error) {
    if (began === generation) recordSocialFault(error);
    return false;
  }
}
