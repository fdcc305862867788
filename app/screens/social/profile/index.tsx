/** Another collector as the user sees them, or the user as others do. */
import { useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { displayName } from '@app/components/social/names';
import { ShareLinkMenu } from '@app/components/social/ShareLinkMenu';
import { UnavailableState } from '@app/components/social/UnavailableState';
import { useLeave } from '@app/components/social/useLeave';
import { Chip } from '@app/components/ui/Chip';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { ScrollView } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { shareProfile } from '@app/lib/sharing/shareLinks';
import { overlapSheet, reportSheet } from '@app/lib/sheets/profile';
import { useIsFollowing } from '@app/lib/social/followStore';
import type { RouteParams } from '@app/navigation/routes';
import { useAppState } from '@app/store/useAppState';
import { useWhenLeft } from '@app/utils/hiddenScreens';
import { liveValue } from '@app/utils/liveValue';
import { PublicListRows, ProfileWatchlistRows } from './Lists';
import type { LoadedProfile } from './loadProfile';
import styles from './Profile.module.css';
import { ProfileHeader } from './ProfileHeader';
import { ProfileMenu } from './ProfileMenu';
import { ProfileSkeleton } from './ProfileSkeleton';
import { ShowcaseRow } from './ShowcaseRow';
import { StatsStrip } from './StatsStrip';
import { useProfile } from './useProfile';

/** The backend names no more cards than this. */
const OVERLAP_CAP = 500;

/**
 * Shows the skeleton, the unavailable note or the retry block by `state`, and the sections by
 * `loaded`. These are separate conditions: if the query reports an error while it still holds a
 * profile, the retry block stands above the old sections. The header's share and menu buttons
 * depend on the loaded profile alone.
 */
export default function Profile() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'Profile'>>();
  const navigation = useNavigation<NavigationProp<RouteParams, 'Profile'>>();
  // Without route params both names come out empty, which `loadProfile` answers with "unavailable"
  // before it asks the backend. `patchProfile` edits the profile on screen without a reload. After
  // a follower is removed, `followsViewer` turns false, which also takes the trade chip and the
  // watchlists from `Sections`, and `followingCount` drops by one but not below 0. A count that is
  // null or undefined is left alone.
  const { state, loaded, retry, patchProfile } = useProfile(params ?? {});
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Created once per mount, since the header's shadow and the scroll view must hold the same live
  // value across renders.
  const [scrollY] = useState(() => liveValue(0));
  // An empty object that serves only as an identity: the sheets are opened and closed with it. It
  // has to stay the same object from render to render, or closing would name another owner than
  // opening did.
  const [owner] = useState(() => ({}));
  const leave = useLeave();
  // The two sheets are opened through imported objects and aren't part of this screen's tree, so
  // leaving the screen has to close them explicitly.
  useWhenLeft(() => {
    reportSheet.close(owner);
    overlapSheet.close(owner);
  });

  const profile = loaded?.profile;
  const name = profile && displayName(profile, t);
  // Undefined both before anything has loaded and for the user's own profile, so one check hides
  // the menu and sharing in either case.
  const other = profile?.isSelf ? undefined : profile;
  // Only a public profile with a visible username can be shared, which is why the share call below
  // can pass `isPrivate: false` as a constant. A private profile, a hidden name or an empty one
  // each leave a falsy value, and the button isn't rendered.
  const sharedName = other && !other.isPrivate && !other.usernameHidden ? other.username : null;
  // Cards carry numeric ids while the route takes text, so item 6 is opened as "6". The showcase
  // and the overlap sheet both open cards through this.
  const openCard = (itemId: number) => navigation.navigate('Card', { itemId: String(itemId) });
  return (
    <>
      <AppbarHeader
        flat
        start={<BackAction onPress={leave} />}
        end={
          <>
            {sharedName && (
              <ShareLinkMenu
                accessibilityLabel={t('social.share.profileA11y')}
                onShare={(mode) => void shareProfile({ username: sharedName, isPrivate: false }, mode)}
              />
            )}
            {other && (
              <IconButton
                icon="dots-vertical"
                accessibilityLabel={t('screens:profile.more')}
                aria-haspopup="dialog"
                onPress={() => setMenuOpen(true)}
              />
            )}
          </>
        }
      >
        <HeaderTitleBlock title={name ?? (params?.username || t('navigation.headers.profile'))} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView scrollY={scrollY} contentClassName={styles.page}>
        {state === 'loading' && <ProfileSkeleton />}
        {state === 'unavailable' && <UnavailableState />}
        {state === 'error' && <ErrorRetryState onRetry={retry} />}
        {loaded && (
          <Sections
            loaded={loaded}
            linkKey={params?.k ? { k: params.k } : {}}
            onPressCard={openCard}
            onPressOverlap={() => overlapSheet.open({ owner, items: loaded.overlap, onPressCard: openCard })}
          />
        )}
      </ScrollView>
      {other && name && (
        <ProfileMenu
          profile={other}
          name={name}
          visible={isMenuOpen}
          onDismiss={() => setMenuOpen(false)}
          onReport={() =>
            reportSheet.open({
              owner,
              userId: other.userId,
              name,
              lists: loaded?.lists ?? [],
              onBlocked: leave,
            })
          }
          onRemovedFollower={() =>
            patchProfile({
              followsViewer: false,
              ...(other.followingCount != null && {
                followingCount: Math.max(0, other.followingCount - 1),
              }),
            })
          }
          onBlocked={leave}
        />
      )}
    </>
  );
}

/**
 * The two callbacks come from the screen because it holds the sheet's owner. Every other
 * navigation is done by `Sections` itself.
 */
interface SectionsProps {
  loaded: LoadedProfile;
  /** A private profile that was opened by its link opens its lists by the same key. */
  linkKey: { k?: string };
  onPressCard: (itemId: number) => void;
  onPressOverlap: () => void;
}

/**
 * Lays out a profile that has loaded. `linkKey` is spread into the routes to the friends list and
 * the public lists, so that those screens get the key as well; without a key it is an empty object
 * and adds no param.
 */
function Sections({ loaded, linkKey, onPressCard, onPressOverlap }: SectionsProps) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams, 'Profile'>>();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { profile, lists, overlap, watchlists } = loaded;
  const { userId, username, usernameHidden, isSelf } = profile;
  // The viewer's side of the friendship comes from the follow store, so unfollowing removes the
  // chip and the watchlists without a reload; the other side comes from the loaded profile. The
  // hook stands first in the condition because it has to run on every render, whatever the rest
  // says.
  const isFriend = useIsFollowing(userId) && !isSelf && profile.followsViewer === true;
  // From 500 cards on, the chip shows the text for the maximum, since the real number may be
  // higher: 499 is shown as it is, 500 as the cap.
  const hasOverlap = !isSelf && overlap.length > 0;
  return (
    <div className={styles.body}>
      {isSelf && (
        <div className={styles.self}>
          <MaterialDesignIcons name="eye-outline" size={18} />
          <CustomText variant="bodySmall">{t('screens:profile.selfBanner')}</CustomText>
        </div>
      )}
      <ProfileHeader
        profile={profile}
        onPressCount={(kind) => navigation.navigate('FriendsList', { userId, kind, ...linkKey })}
      />
      <StatsStrip stats={profile.stats} hideValues={profile.hideValues} currency={currency} />
      <ShowcaseRow showcase={profile.showcase ?? []} onPressCard={onPressCard} />
      {(hasOverlap || isFriend) && (
        <div className={styles.chips}>
          {hasOverlap && (
            <Chip icon="star-outline" onPress={onPressOverlap}>
              {overlap.length >= OVERLAP_CAP
                ? t('screens:profile.overlapChipMax', { count: OVERLAP_CAP })
                : t('screens:profile.overlapChip', { count: overlap.length })}
            </Chip>
          )}
          {isFriend && (
            <Chip
              icon="swap-horizontal"
              accessibilityLabel={t('screens:trades.chipA11y')}
              onPress={() => navigation.navigate('TradeMatches', { userId })}
            >
              {t('screens:trades.chip')}
            </Chip>
          )}
        </div>
      )}
      <PublicListRows
        lists={lists}
        onPress={({ id }) => navigation.navigate('PublicList', { listId: id, userId, ...linkKey })}
      />
      {isFriend && watchlists.length > 0 && (
        <ProfileWatchlistRows
          watchlists={watchlists}
          onPress={({ id }) =>
            navigation.navigate('PublicWatchlist', {
              watchlistId: id,
              ...(!usernameHidden && username && { username }),
            })
          }
        />
      )}
    </div>
  );
}
