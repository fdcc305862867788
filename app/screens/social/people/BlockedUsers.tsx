/** Whom the user has blocked, with the way back. */
import { useRef, useState } from 'react';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { displayName } from '@app/components/social/names';
import { UserRow, UserRowSkeleton } from '@app/components/social/UserRow';
import { Button } from '@app/components/ui/Button';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { socialFailure } from '@app/lib/social/blocking';
import { useRead } from '@app/lib/social/useDiscoverRead';
import { getBlockedUsers, unblockUser, type UserCard } from '@app/services/social';
import { liveValue } from '@app/utils/liveValue';
import styles from './people.module.css';

/**
 * Tells `useRead` where the users are in the answer; here the answer is the list itself. At module
 * level the function keeps its identity between renders.
 */
const everybody = (users: UserCard[]) => users;

export default function BlockedUsers() {
  const { t } = useTranslation();
  // `users` is null while loading and 'error' after a failure, and only otherwise an array, which
  // is why the markup tests with `Array.isArray` before it counts or maps.
  const { answer: users, change, retry } = useRead(getBlockedUsers, everybody);
  const { confirm, dialog } = useConfirmDialog();
  const [scrollY] = useState(() => liveValue(0));
  // A ref changes at once, whereas state would wait for the next render and could let a second
  // call through. The one flag covers the whole list: while one user is being unblocked, a
  // confirmed request for another is dropped.
  const isBusy = useRef(false);

  async function unblock({ userId }: UserCard) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      // The row goes only after this has succeeded. If it throws, the list stays as it was and the
      // failure is reported.
      await unblockUser(userId);
      // Filters the list as it is when the answer arrives, not the one from the render in which
      // the button was pressed.
      change((users) => users.filter((user) => user.userId !== userId));
      notify({ messageKey: 'toasts:social.unblocked' });
    } catch (error) {
      socialFailure(error, 'toasts:social.unblockFailed');
    } finally {
      // Also runs after a failure; without that, the flag would stay set and block further
      // attempts until the screen is mounted again.
      isBusy.current = false;
    }
  }

  // Nothing is sent before the user confirms. The question appears through `dialog`, which
  // therefore has to be rendered with the screen.
  const ask = (user: UserCard) =>
    confirm({
      title: t('screens:blockedUsers.unblockTitle', { name: displayName(user, t) }),
      body: t('screens:blockedUsers.unblockBody'),
      confirmText: t('screens:blockedUsers.unblock'),
      cancelText: t('buttons.cancel'),
      onConfirm: () => void unblock(user),
    });

  return (
    <>
      <AppbarHeader flat start={<BackAction />}>
        <HeaderTitleBlock title={t('navigation.headers.blockedUsers')} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      <Scroller scrollY={scrollY}>
        {users === null && <UserRowSkeleton />}
        {users === 'error' && <ErrorRetryState onRetry={retry} />}
        {Array.isArray(users) && users.length === 0 && (
          <CustomText as="p" className={styles.empty}>
            {t('screens:blockedUsers.empty')}
          </CustomText>
        )}
        {Array.isArray(users) &&
          users.map((user) => (
            <UserRow
              key={user.userId}
              user={user}
              onPress={null}
              trailing={
                <Button
                  compact
                  mode="outlined"
                  className={styles.unblock}
                  accessibilityLabel={t('screens:blockedUsers.unblockA11y', { name: displayName(user, t) })}
                  onPress={() => ask(user)}
                >
                  {t('screens:blockedUsers.unblock')}
                </Button>
              }
            />
          ))}
      </Scroller>
      {dialog}
    </>
  );
}
