/*
 * Shows the social page of a signed-in user as two panes, discover and feed, under a shared header
 * and tab control. The first pane is picked from the number of people followed and the stored
 * choice; after that the user switches through select, which also stores the choice. Panes that
 * were opened stay mounted inside Activity and are only hidden, each with its own scroll position,
 * and the header shadow follows the one in view.
 */
import { Activity, useEffect, useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { ScrollView, useHideComponent, useScrollToTop } from '@app/components/ui/scroll';
import { SegmentedControl } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { isFollowingLoaded, loadFollowing, useFollowingCount } from '@app/lib/social/followStore';
import { useRefresh } from '@app/lib/social/useRefresh';
import { useSyncedUserId } from '@app/lib/userData/joinHooks';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { FeedList } from '../feed/FeedList';
import { LeaderboardPreview } from '../leaderboard/LeaderboardPreview';
import { DiscoverCommunity } from './CommunityBlock';
import { SocialHeader } from './SocialHeader';
import { SuggestedCollectors } from './SuggestedCollectors';
import { YourProfileCard } from './YourProfileCard';
import styles from './home.module.css';

/**
 * The order matters: it is the order of the tabs, and the control reports an index that is looked
 * up here.
 */
const SEGMENTS = ['discover', 'feed'] as const;
type Segment = (typeof SEGMENTS)[number];

export const SOCIAL_SEGMENT_KEY = 'social.segment';
/**
 * The guard accepts only keys in SEGMENTS, so renaming a key makes choices stored under the old
 * one invalid.
 */
const storedSegment = storedChoice(
  SOCIAL_SEGMENT_KEY,
  (value): value is Segment => SEGMENTS.includes(value as Segment),
  'discover',
);

export function SignedInSocial({ uid }: { uid: string }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const tabBarHidden = useHideComponent();
  // Created once, so that each pane keeps the same scroll value over all renders.
  const [scrolled] = useState(() => ({ discover: liveValue(0), feed: liveValue(0) }));
  const [segment, setSegment] = useSegment();
  // A pane that was shown once stays, with what it has loaded and where it was scrolled to.
  const [panes, setPanes] = useState<readonly Segment[]>([]);
  // Setting state while rendering makes React render again before it goes on to the children, and
  // the includes check ends the repetition. Opening discover and then feed gives ['discover',
  // 'feed'].
  if (segment && !panes.includes(segment)) setPanes([...panes, segment]);
  // Discover is drawn while the segment is undecided, but no tab is marked and the pane isn't
  // added to panes. If feed is then picked, discover is unmounted until it is chosen.
  const shown = segment ?? 'discover';

  // Used by the tabs and by the feed's onFind. The tab bar comes back only on a real change of
  // pane, since the other pane has its own scroll position.
  function select(next: Segment) {
    if (next !== shown) tabBarHidden.set(false);
    setSegment(next);
    storedSegment.set(next);
  }

  return (
    <>
      <SocialHeader
        end={
          <>
            <IconButton
              icon="magnify"
              accessibilityLabel={t('screens:social.search')}
              onPress={() => navigate('SearchUsers')}
            />
            <IconButton
              icon="account-multiple"
              accessibilityLabel={t('screens:social.friends')}
              onPress={() => navigate('FriendsList', { userId: uid, kind: 'followers' })}
            />
          </>
        }
      />
      <div className={styles.tabs}>
        <SegmentedControl
          size="large"
          widths="fill"
          fill="var(--primary-fill)"
          onFill="var(--on-primary)"
          role="tab"
          segments={SEGMENTS.map((key) => {
            const label = t(`screens:social.${key}`);
            return { key, label, accessibilityLabel: label };
          })}
          selectedIndex={segment ? SEGMENTS.indexOf(segment) : -1}
          onSelect={(index) => select(SEGMENTS[index]!)}
        />
      </div>
      <HeaderScrollShadow scrollY={scrolled[shown]} />
      {panes.includes('feed') && (
        <Activity mode={shown === 'feed' ? 'visible' : 'hidden'}>
          <FeedList scrollY={scrolled.feed} onFind={() => select('discover')} />
        </Activity>
      )}
      {(!segment || panes.includes('discover')) && (
        <Activity mode={shown === 'discover' ? 'visible' : 'hidden'}>
          <DiscoverPane scrollY={scrolled.discover} />
        </Activity>
      )}
    </>
  );
}

/**
 * Null until it is known whether the user follows anybody: without that the feed is empty, and those who chose it last
 * time are better off meeting others.
 */
function useSegment(): [Segment | null, (segment: Segment) => void] {
  const [segment, setSegment] = useState<Segment | null>(null);
  const count = useFollowingCount();
  // Runs until a segment is set: 0 followed gives discover, 3 gives the stored choice. The result
  // isn't written back, so a stored 'feed' outlasts a visit that opened on discover.
  if (!segment && count !== null) setSegment(count > 0 ? storedSegment.value : 'discover');
  const userId = useSyncedUserId();
  useEffect(() => {
    // Success needs no handling here, since the count read above then decides. On failure discover
    // is taken, and the updater form keeps a tab the user has picked in the meantime.
    if (!userId || isFollowingLoaded()) return;
    void loadFollowing(userId).then((isLoaded) => {
      if (!isLoaded) setSegment((segment) => segment ?? 'discover');
    });
  }, [userId]);
  return [segment, setSegment];
}

/** How many parts of the page read anew when it is pulled down. */
const REFRESHING_PARTS = 2;

function DiscoverPane({ scrollY }: { scrollY: LiveValue<number> }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  // The number must match the children that receive refresh, here the suggestions and the
  // leaderboards. The remaining values belong to the scroll view.
  const { refresh, ...pull } = useRefresh(REFRESHING_PARTS);
  const scroller = useRef<HTMLDivElement>(null);
  useScrollToTop(scroller);
  return (
    <ScrollView ref={scroller} scrollY={scrollY} contentClassName={styles.content} {...pull}>
      <Pressable className={styles.searchRow} onPress={() => navigate('SearchUsers')}>
        <MaterialDesignIcons name="magnify" size={20} />
        <CustomText numberOfLines={1}>{t('screens:social.searchPlaceholder')}</CustomText>
      </Pressable>
      <YourProfileCard />
      <SuggestedCollectors refresh={refresh} />
      <LeaderboardPreview refresh={refresh} />
      <DiscoverCommunity />
    </ScrollView>
  );
}
