/*
 * Lists a user's followers or those whom they follow, loads further pages at the end of the list,
 * and offers to follow, block or remove each person. One answer holds everything loaded so far:
 * new pages are joined to it and removed users are taken out of it, both through `change`. What is
 * drawn is that answer without the users whom the viewer has blocked. Blocking and removing share
 * one confirmation dialog and touch the list only through their callbacks.
 */
import { useCallback, useRef, useState } from 'react';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { FollowButton } from '@app/components/social/FollowButton';
import { displayName } from '@app/components/social/names';
import { PrivatePill } from '@app/components/social/PrivatePill';
import { UnavailableState } from '@app/components/social/UnavailableState';
import { useBlockConfirm } from '@app/components/social/useBlockConfirm';
import { useRemoveFollower } from '@app/components/social/useRemoveFollower';
import { UserRow, UserRowSkeleton } from '@app/components/social/UserRow';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { FlatList } from '@app/components/ui/scroll';
import { ActionMenu, type MenuAction } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { followStamp, reconcileCards, useUnblocked } from '@app/lib/social/followStore';
import { useRead } from '@app/lib/social/useDiscoverRead';
import { getFollowList, recordSocialFault, type FollowListKind, type UserCard } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import type { LiveValue } from '@app/utils/liveValue';
import styles from './people.module.css';

/**
 * Either the word 'unavailable' or a page with users and the cursor of the next one. Joined pages
 * have the same shape, with the latest cursor.
 */
type Page = Awaited<ReturnType<typeof getFollowList>>;

const usersOf = (page: Page) => (page === 'unavailable' ? [] : page.users);
/**
 * A single array for all renders without loaded users, so that `useUnblocked` isn't given a new
 * one each time.
 */
const NOBODY: readonly UserCard[] = [];

/** Appends a page to the loaded ones. Users who are listed already are left out. */
function joined(pages: Page, more: Exclude<Page, 'unavailable'>): Page {
  if (pages === 'unavailable') return pages;
  // Follows may change between two requests, so a page can repeat someone from an earlier one, and
  // two rows would then have the same key. Users 1 and 2 joined with 2 and 3 give 1, 2, 3.
  const known = new Set(pages.users.map(({ userId }) => userId));
  // An empty page ends the paging even if it carries a cursor. The test looks at the page before
  // duplicates are taken out, so one that holds only known users still leads on to the next.
  return {
    users: [...pages.users, ...more.users.filter(({ userId }) => !known.has(userId))],
    next: more.users.length > 0 ? more.next : null,
  };
}

interface Props {
  userId: string;
  kind: FollowListKind;
  /** The key of the private link by which the viewer came. */
  viewerKey: string | null;
  scrollY: LiveValue<number>;
}

function useFollowList({ userId, kind, viewerKey: key }: Omit<Props, 'scrollY'>) {
  // Keeps its identity until the user, the kind or the key changes; written inline, it would be a
  // new function at every render.
  const read = useCallback(() => getFollowList(userId, kind, { key }), [userId, kind, key]);
  const { answer, change, retry } = useRead(read, usersOf);
  const [loadingMore, setLoadingMore] = useState(false);
  // Guards against a second request at once, before a render could. The state above it serves only
  // to show the placeholder rows.
  const isBusy = useRef(false);

  /** After a failure everything stays as it is, and the next time that the end is reached asks again. */
  async function loadMore() {
    // `instanceof Object` rules out null, 'error' and 'unavailable' in one test, as none of them
    // is an object. A null cursor means that the end is reached.
    if (!(answer instanceof Object) || !answer.next || answer.users.length === 0 || isBusy.current) return;
    isBusy.current = true;
    setLoadingMore(true);
    // Has to come before the request, so that follows changed while it is under way can be told
    // from those that the answer already knows.
    const since = followStamp();
    try {
      const more = await getFollowList(userId, kind, { key, cursor: answer.next });
      // If the list becomes unavailable midway, the users loaded so far stay, and so does the
      // cursor.
      if (more !== 'unavailable') {
        reconcileCards(more.users, since);
        change((pages) => joined(pages, more));
      }
    } catch (error) {
      recordSocialFault(error);
    }
    // Reached after a failure too, because the catch above doesn't throw on. Otherwise the next
    // arrival at the end couldn't ask again.
    isBusy.current = false;
    setLoadingMore(false);
  }

  // Changes only what is held here and sends nothing; callers run it once their own request is
  // through. The parameter hides the outer `userId`, which is the one whose list this is.
  const remove = (userId: string) =>
    change((pages) =>
      pages === 'unavailable'
        ? pages
        : { ...pages, users: pages.users.filter((user) => user.userId !== userId) },
    );
  return { answer, retry, loadMore, loadingMore, remove };
}

export function FollowTab({ scrollY, ...list }: Props) {
  const { t } = useTranslation();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const isOwn = uid === list.userId;
  const { answer, retry, loadMore, loadingMore, remove } = useFollowList(list);
  // While nothing is loaded this is empty, so the list draws its `empty` slot. That is why the
  // skeleton, the error and the unavailable state are chosen there, along with the text for a list
  // that truly has nobody.
  const users = useUnblocked(answer instanceof Object ? answer.users : NOBODY);
  const { confirm, dialog } = useConfirmDialog();
  const block = useBlockConfirm(confirm);
  const removeFollower = useRemoveFollower(confirm);

  // Blocking is offered for each user who gets a menu, but removing only in the viewer's own list
  // of followers: nobody can remove another's followers, and those whom one follows are left by
  // the follow button.
  function actionsFor(user: UserCard): MenuAction[] {
    const name = displayName(user, t);
    const blocking: MenuAction = {
      title: t('screens:profile.block'),
      icon: 'block-helper',
      destructive: true,
      // The callback takes the user out of the loaded pages, so that the row goes without reading
      // the list again.
      onPress: () => block({ userId: user.userId, name }, () => remove(user.userId)),
    };
    if (!isOwn || list.kind !== 'followers') return [blocking];
    const removing: MenuAction = {
      title: t('screens:friendsList.removeFollower'),
      icon: 'account-remove-outline',
      onPress: () => removeFollower({ userId: user.userId, name }, () => remove(user.userId)),
    };
    return [removing, blocking];
  }

  // Followers have one text, whoever's list it is. Only the list of followed users tells the
  // viewer's own from another's.
  const emptyText =
    list.kind === 'followers' ? 'emptyFollowers' : isOwn ? 'emptyFollowing' : 'emptyFollowingOther';
  return (
    <>
      <FlatList
        scrollY={scrollY}
        data={users}
        keyExtractor={({ userId }) => userId}
        rowHeight={60}
        renderItem={(user) => (
          <UserRow
            user={user}
            trailing={
              user.userId === uid ? (
                'none'
              ) : (
                <span className={styles.trailing}>
                  {isOwn && user.isPrivate === true && <PrivatePill />}
                  <FollowButton
                    userId={user.userId}
                    followsViewer={user.followsViewer === true}
                    isPrivate={user.isPrivate === true}
                    username={user.usernameHidden ? null : user.username}
                    size="small"
                  />
                  <ActionMenu
                    icon="dots-vertical"
                    accessibilityLabel={t('screens:friendsList.moreFor', { name: displayName(user, t) })}
                    title={displayName(user, t)}
                    actions={actionsFor(user)}
                  />
                </span>
              )
            }
          />
        )}
        empty={
          answer === null ? (
            <UserRowSkeleton />
          ) : answer === 'error' ? (
            <ErrorRetryState onRetry={retry} />
          ) : answer === 'unavailable' ? (
            <UnavailableState variant="list" />
          ) : (
            <CustomText as="p" className={styles.empty}>
              {t(`screens:friendsList.${emptyText}`)}
            </CustomText>
          )
        }
        footer={loadingMore && <UserRowSkeleton rows={2} />}
        onEndReached={() => void loadMore()}
      />
      {dialog}
    </>
  );
}
