/*
 * Tells `useShared` how to read a public list in pages and how to pair it with its owner's
 * profile. A page gives the owner's id, by which `open` fetches the profile; `renew` takes the
 * newer list and keeps that profile.
 */
import { followStamp, reconcileCards } from '@app/lib/social/followStore';
import type { SharedSource } from '@app/lib/social/sharedPages';
import {
  getProfileById,
  getPublicListItems,
  type PublicListItem,
  type PublicListPage,
  type PublicListSummary,
  type SocialProfile,
} from '@app/services/social';
import { PAGE_LIMIT } from '@app/lib/social/sharedPages';
import { useShared } from './useShared';

export const MAX_PAGES = 60;

export interface PublicListHead {
  list: PublicListSummary;
  profile: SocialProfile;
}

const sourceOf = (
  listId: number,
  key: string | null,
): SharedSource<PublicListHead, PublicListItem, PublicListPage> => ({
  maxPages: MAX_PAGES,
  read: (afterId) => getPublicListItems(listId, { key, afterId, limit: PAGE_LIMIT }),
  async open({ list, ownerId }) {
    // Taken before the request, so that `reconcileCards` can tell the answer's age from follows
    // changed in the meantime.
    const since = followStamp();
    const answer = await getProfileById(ownerId, key);
    // If the owner can't be seen, neither can the list.
    if (answer.status === 'unavailable') return 'unavailable';
    const { profile } = answer;
    if (!profile.isSelf) reconcileCards([profile], since);
    return { list, profile };
  },
  renew: ({ profile }, { list }) => ({ list, profile }),
});

/** Another collector's list, with whoever it belongs to. */
export const usePublicList = (listId: unknown, key: string | undefined) => useShared(sourceOf, listId, key);
