/** The friends whom the user could trade cards with. */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { EmptyState } from '@app/components/social/EmptyState';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { displayName } from '@app/components/social/names';
import { UserRowSkeleton } from '@app/components/social/UserRow';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { Pressable } from '@app/components/ui/Pressable';
import { FlatList } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useRefresh } from '@app/lib/social/useRefresh';
import type { TradeFriend } from '@app/services/social';
import { liveValue } from '@app/utils/liveValue';
import { cappedCount } from './cappedCount';
import styles from './trades.module.css';
import { useTradeFriends } from './useTradeFriends';

/**
 * Lists the friends with possible trades and opens the matches of the one pressed. When the list
 * is empty, the failure is checked first, because `summary` is null after a failure too and would
 * otherwise show the skeleton. A summary without friends left shows `NoTrades`, and no summary yet
 * shows the skeleton.
 */
export default function Trades() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { refresh, ...pull } = useRefresh();
  // `friends` is already narrowed to those still followed, so it can be empty although
  // `summary.friends` isn't. Passing `refresh` ties this read to the pull gesture, whose other
  // half is spread into the list.
  const { friends, summary, hasFailed, retry } = useTradeFriends(refresh);
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <AppbarHeader flat start={<BackAction />}>
        <HeaderTitleBlock title={t('navigation.headers.trades')} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList
        {...pull}
        scrollY={scrollY}
        contentClassName={styles.column}
        data={friends}
        keyExtractor={({ user }) => user.userId!}
        rowHeight={64}
        renderItem={(friend) => (
          <TradeFriendRow
            friend={friend}
            onPress={() => navigate('TradeMatches', { userId: friend.user.userId! })}
          />
        )}
        empty={
          hasFailed ? (
            <ErrorRetryState onRetry={retry} />
          ) : summary ? (
            <NoTrades hasMutuals={summary.hasMutuals} />
          ) : (
            <UserRowSkeleton />
          )
        }
      />
    </>
  );
}

/**
 * Tells two reasons for an empty list apart: there are mutual friends but no matching cards, or
 * there are no mutual friends at all.
 */
function NoTrades({ hasMutuals }: { hasMutuals: boolean }) {
  const { t } = useTranslation();
  // Becomes part of the translation keys, as in "noMatchesTitle" and "noMatchesBody". A search for
  // the full key doesn't lead here, so renaming one means changing this too.
  const kind = hasMutuals ? 'noMatches' : 'noMutuals';
  return <EmptyState title={t(`screens:trades.${kind}Title`)} body={t(`screens:trades.${kind}Body`)} />;
}

/**
 * In a summary `theyHave` and `theyWant` are numbers, unlike in the answer for a single friend,
 * where they are lists of cards.
 */
function TradeFriendRow({ friend, onPress }: { friend: TradeFriend; onPress: () => void }) {
  const { t } = useTranslation();
  const { user, theyHave, theyWant } = friend;
  // A count of zero yields false and is filtered out together with its separator. With 3 and 0
  // only the first text is left; with 500 and 2 both appear, the first as "500+".
  const counts = [
    theyHave > 0 && t('screens:trades.friendHas', { value: cappedCount(theyHave) }),
    theyWant > 0 && t('screens:trades.friendWants', { value: cappedCount(theyWant) }),
  ]
    .filter(Boolean)
    .join(' · ');
  // Used for the visible text and the spoken label alike. If the username is hidden or missing,
  // the text is also marked with `data-hidden` for the styles; otherwise `undefined` keeps that
  // attribute off the element.
  const name = displayName(user, t);
  return (
    <Pressable
      accessibilityLabel={[name, counts].filter(Boolean).join(', ')}
      className={styles.friend}
      testID={`trade-friend-${user.userId}`}
      onPress={onPress}
    >
      <AvatarBasic photoURL={user.avatar} size={44} />
      <span className={styles.texts}>
        <CustomText
          dir="auto"
          numberOfLines={1}
          className={styles.name}
          data-hidden={user.usernameHidden || !user.username || undefined}
        >
          {name}
        </CustomText>
        <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
          {counts}
        </CustomText>
      </span>
    </Pressable>
  );
}
