/** The feed of the collectors whom the user follows, day by day. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { appState } from '@platform/appState';
import { EmptyState } from '@app/components/social/EmptyState';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { useShareDialogs } from '@app/components/social/useShareDialogs';
import { Button } from '@app/components/ui/Button';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { SectionList, useScrollToTop } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { shareOwnProfile } from '@app/lib/sharing/shareLinks';
import { digestSheet, type DigestEvent } from '@app/lib/sheets/digestSheet';
import { groupByDay } from '@app/lib/social/daySections';
import { createFeed, type Feed, type FeedState } from '@app/lib/social/feed';
import { onFollowGraphChange, useFollowingSet } from '@app/lib/social/followStore';
import type { FeedItem } from '@app/services/social';
import { useWhenLeft } from '@app/utils/hiddenScreens';
import { liveValue, useLiveValue, type LiveValue } from '@app/utils/liveValue';
import { TradesRow } from '../trades/TradesRow';
import { FeedItemCard, FeedItemCardSkeleton } from './FeedItemCard';
import styles from './feed.module.css';

/**
 * The keys are the titles that groupByDay gives its sections, which also serve as section keys in
 * the list. A new day group needs an entry here, and a decision in renderItem on whether its cards
 * show their dates.
 */
const TITLES = {
  today: 'screens:social.feedToday',
  yesterday: 'screens:social.feedYesterday',
  thisWeek: 'screens:social.feedThisWeek',
  earlier: 'screens:social.feedEarlier',
} as const;

/** The feed is read again by itself only above this scroll position, so that the list doesn't move under a reader. */
const NEAR_TOP = 48;
/** The usual height of an event with its cards. */
const ROW_HEIGHT = 168;

const keyOf = ({ id }: FeedItem) => String(id);

interface Props {
  /** Leads a user whose feed is empty to other collectors. */
  onFind: () => void;
  /**
   * Read through its value inside callbacks, so scrolling doesn't render the list again on that
   * account.
   */
  scrollY: LiveValue<number>;
}

export function FeedList({ onFind, scrollY }: Props) {
  const { t } = useTranslation();
  // The function itself is passed, so React calls it once for the first render and this list keeps
  // one feed for as long as it is mounted.
  const [feed] = useState(createFeed);
  const state = useLiveValue(feed.state);
  const seenAt = useLastSeen(feed, scrollY);
  const openDigest = useOpenDigest();
  const scroller = useRef<HTMLDivElement>(null);
  useScrollToTop(scroller);

  // Events are filtered by the current set of followed users, so those of a collector who was just
  // unfollowed disappear at once, without reading the feed again.
  const following = useFollowingSet();
  const { items, loadedAt } = state;
  // Days are reckoned from the later of the two times. If the feed was loaded at 23:58 and the
  // user returns at 00:05, seenAt is later and an event of 23:50 belongs to yesterday, though
  // nothing was reloaded. After a refresh during the visit, loadedAt is the later one.
  const sections = useMemo(
    () =>
      groupByDay(
        items.filter(({ user }) => following.has(user.userId!)),
        Math.max(loadedAt, seenAt),
      ).map(({ title, items }) => ({ key: title, data: items })),
    [items, loadedAt, seenAt, following],
  );
  // Loads more by itself when all events are hidden, since an empty list can't be scrolled to its end.
  const isAllHidden = items.length > 0 && sections.length === 0;
  // The item count and loadedAt are dependencies so that this runs again after a further page
  // whose events are all hidden too: isAllHidden stays true then and would not trigger it. A page
  // that adds nothing changes neither value, so the effect doesn't repeat endlessly.
  useEffect(() => {
    if (isAllHidden) feed.loadMore();
  }, [feed, isAllHidden, items.length, loadedAt]);
  // Dates are shown only under the two headings that span several days. The feed's functions are
  // passed on without their object, so they must not depend on "this".
  return (
    <SectionList
      ref={scroller}
      scrollY={scrollY}
      contentClassName={styles.content}
      header={<TradesRow />}
      sections={sections}
      keyExtractor={keyOf}
      rowHeight={ROW_HEIGHT}
      renderSectionHeader={({ key }) => (
        <CustomText as="h2" variant="title" numberOfLines={1} className={styles.heading}>
          {t(TITLES[key])}
        </CustomText>
      )}
      renderItem={(item, _, { key }) => (
        <div className={styles.entry}>
          <FeedItemCard
            item={item}
            showDate={key === 'thisWeek' || key === 'earlier'}
            onOpenDigest={openDigest}
          />
        </div>
      )}
      empty={<InPlaceOfEvents status={state.status} onRetry={feed.retry} onFind={onFind} />}
      footer={<More state={state} onRetry={feed.retryMore} />}
      onEndReached={feed.loadMore}
      onRefresh={feed.refresh}
      refreshing={state.refreshing}
      onMomentumScrollEnd={({ offset }) => offset <= NEAR_TOP && feed.refreshIfStale()}
    />
  );
}

/**
 * Reads the feed and keeps it current. Returns when the user last came to it: the days of its events are reckoned from
 * there.
 */
function useLastSeen(feed: Feed, scrollY: LiveValue<number>): number {
  // Kept in a live value so that setting it renders the list again and regroups the events by day,
  // even if the feed itself is unchanged.
  const [seenAt] = useState(() => liveValue(Date.now()));
  // The feed is started before the first look, which may already ask it to refresh. The cleanup
  // ends only the two subscriptions; stopping the feed is left to useWhenLeft below.
  useEffect(() => {
    feed.start();
    const look = () => {
      if (scrollY.value <= NEAR_TOP) feed.refreshIfStale();
    };
    // The watcher can also report that the app goes to the background, which must not count as a
    // visit; hence the check for the active state. The direct call below counts the arrival
    // itself.
    const see = () => {
      if (appState.current !== 'active') return;
      seenAt.set(Date.now());
      look();
    };
    // A change in the follow graph calls look and not see: it may refresh the feed but doesn't
    // move the time of the last visit.
    see();
    // A follow may be confirmed only after the user has come here.
    const stops = [appState.watch(see), onFollowGraphChange(look)];
    return () => stops.forEach((stop) => stop());
  }, [feed, scrollY, seenAt]);
  useWhenLeft(feed.stop);
  return useLiveValue(seenAt);
}

function useOpenDigest(): (event: DigestEvent) => void {
  const { navigate } = useNavigation();
  // An object with no content, used only for its identity. The same one is given on opening and on
  // closing, which tells the sheet who asked.
  const [owner] = useState(() => ({}));
  useWhenLeft(() => digestSheet.close(owner));
  // The outer arrow is the initializer that React calls, the inner one is the value kept. The
  // handler thus has one identity for the life of the list, which the memo of FeedItemCard relies
  // on. It keeps the navigate of the first render.
  const [open] = useState(
    () => (event: DigestEvent) =>
      digestSheet.open({
        owner,
        event,
        onPressCard: (itemId) => navigate('Card', { itemId: String(itemId) }),
      }),
  );
  return open;
}

interface InsteadProps {
  status: FeedState['status'];
  onRetry: () => void;
  onFind: () => void;
}

/**
 * Stands where the events would be when there are no sections. Any status other than error and
 * ready shows the skeleton. Ready covers an empty feed as well as one whose loaded events are all
 * hidden by the follow filter.
 */
function InPlaceOfEvents({ status, onRetry, onFind }: InsteadProps) {
  if (status === 'error') return <ErrorRetryState onRetry={onRetry} />;
  if (status === 'ready') return <FeedEmpty onFind={onFind} />;
  return (
    <SkeletonGroup testID="feed-skeleton">
      <SkeletonLine variant="title" width={72} className={styles.heading} />
      {Array.from({ length: 3 }, (_, place) => (
        <div key={place} className={styles.entry}>
          <FeedItemCardSkeleton />
        </div>
      ))}
    </SkeletonGroup>
  );
}

function FeedEmpty({ onFind }: { onFind: () => void }) {
  const { t } = useTranslation();
  // The dialog has to be rendered along with the buttons, as it is below, for the questions asked
  // during sharing to appear.
  const { asksFor, dialog } = useShareDialogs();
  return (
    <EmptyState title={t('screens:social.feedEmptyTitle')} body={t('screens:social.feedEmptyBody')}>
      <div className={styles.ways}>
        <Button mode="contained" onPress={onFind}>
          {t('screens:social.findCollectors')}
        </Button>
        <Button
          mode="outlined"
          icon="share-variant"
          onPress={() => void shareOwnProfile(asksFor('sheet').confirmKeyed, 'sheet')}
        >
          {t('screens:social.shareProfile')}
        </Button>
      </div>
      {dialog}
    </EmptyState>
  );
}

function More({ state, onRetry }: { state: FeedState; onRetry: () => void }) {
  const { t } = useTranslation();
  // A failure takes precedence over loadingMore, so the retry button and the skeleton are never
  // shown together. With neither, the result is false and React renders nothing.
  if (state.moreError)
    return (
      <div className={styles.more} role="status">
        <CustomText variant="bodyMedium">{t('screens:social.feedMoreFailed')}</CustomText>
        <Button compact testID="feed-more-retry" onPress={onRetry}>
          {t('social.retry')}
        </Button>
      </div>
    );
  return (
    state.loadingMore && (
      <SkeletonGroup testID="feed-more-skeleton">
        <FeedItemCardSkeleton />
      </SkeletonGroup>
    )
  );
}
