/** Possible trades between the user and a friend: cards that one of them has and the other is looking for. */
import { useCallback, useMemo, useState } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { watchVersionUsd } from '@app/components/cards/useWatchedVersions';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { displayName } from '@app/components/social/names';
import { SocialCardRow, SocialCardRowSkeleton } from '@app/components/social/SocialCardRow';
import { UnavailableState } from '@app/components/social/UnavailableState';
import { UserRow, UserRowSkeleton } from '@app/components/social/UserRow';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { ScrollView, SectionList } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { useTranslation } from '@app/lib/i18n';
import { useIsFollowing } from '@app/lib/social/followStore';
import { distinctItemIds } from '@app/lib/social/publicItems';
import { useDiscoverRead } from '@app/lib/social/useDiscoverRead';
import { useRefresh } from '@app/lib/social/useRefresh';
import type { RouteParams } from '@app/navigation/routes';
import {
  getTradeMatches,
  type SocialCardRef,
  type TradeMatchResult,
  type Unavailable,
  type UserCard,
} from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { cappedCount } from './cappedCount';
import styles from './trades.module.css';

/**
 * The users that an answer contains, handed to `useDiscoverRead` along with the read.
 * "unavailable" is a plain string and has none.
 */
const peopleIn = (answer: TradeMatchResult | Unavailable): UserCard[] =>
  answer === 'unavailable' ? [] : [answer.user];

/**
 * Shows the matches with one friend, a skeleton while the answer is null, or else the retry block
 * or the unavailable note. Pulling to refresh works in each of these except the skeleton, which
 * isn't given the handlers.
 */
export default function TradeMatches() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'TradeMatches'>>();
  const userId = params?.userId ?? '';
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  // Keeps its identity until the friend changes, so that a render alone doesn't hand the hook a
  // new function.
  const read = useCallback(() => getTradeMatches(userId), [userId]);
  // `refresh` goes to the read below; what remains, `refreshing` and `onRefresh`, is spread into
  // whichever scroll container is shown. Both halves must come from the same call for a pull to
  // reach this read.
  const { refresh, ...pull } = useRefresh();
  // The key holds the viewer and the friend, so switching accounts or opening another friend gives
  // a different key.
  const { answer, retry } = useDiscoverRead(read, `${uid}:${userId}`, peopleIn, refresh);
  const isFriend = useIsFollowing(userId);
  // `instanceof Object` tells a result from null and from the strings "error" and "unavailable".
  // If the user unfollows the friend while matches are on screen, this turns null although the
  // answer is still there, so the screen falls through to the unavailable note and the title to
  // the general one.
  const matches = isFriend && answer instanceof Object ? answer : null;
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <AppbarHeader flat start={<BackAction />}>
        <HeaderTitleBlock title={matches ? displayName(matches.user, t) : t('navigation.headers.trades')} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      {matches ? (
        <Matches {...pull} matches={matches} scrollY={scrollY} />
      ) : answer === null ? (
        <ScrollView scrollY={scrollY} contentClassName={styles.column}>
          <MatchesSkeleton />
        </ScrollView>
      ) : (
        <ScrollView {...pull} scrollY={scrollY} contentClassName={styles.column}>
          {answer === 'error' ? <ErrorRetryState onRetry={retry} /> : <UnavailableState />}
        </ScrollView>
      )}
    </>
  );
}

/**
 * Heading and empty text for each section. The names must equal the `key` values of the sections
 * in `Matches`, which looks its texts up by them.
 */
const SECTIONS = {
  have: { title: 'screens:trades.theyHaveTitle', none: 'screens:trades.noneTheyHave' },
  want: { title: 'screens:trades.theyWantTitle', none: 'screens:trades.noneTheyWant' },
} as const;

/**
 * The same item can be matched in several variants, so the id alone wouldn't be unique. Item 6
 * without a variant gives "6-", and with a variant "holo" it gives "6-holo".
 */
const keyOf = ({ itemId, variant }: SocialCardRef): string => `${itemId}-${variant ?? ''}`;

interface MatchesProps {
  matches: TradeMatchResult;
  scrollY: LiveValue<number>;
  refreshing: boolean;
  onRefresh: () => void;
}

/**
 * Everything but `matches` is passed on to the list untouched: scroll position, refresh state and
 * refresh handler.
 */
function Matches({ matches, ...scrolling }: MatchesProps) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { user, theyHave, theyWant } = matches;
  // Both sections are there even when one has no cards, because the heading then carries the line
  // that says so. Memoised so the list gets the same array until the matches change.
  const sections = useMemo(
    () => [{ key: 'have', data: theyHave } as const, { key: 'want', data: theyWant } as const],
    [theyHave, theyWant],
  );
  // Both directions go into one lookup, so a single `rows` map and one `loading` flag serve the
  // whole list.
  const ids = useMemo(() => distinctItemIds([...theyHave, ...theyWant]), [theyHave, theyWant]);
  const { rows, loading } = useItems(ids);
  return (
    <SectionList
      {...scrolling}
      contentClassName={styles.column}
      // Without the friend this screen has nothing to show: unfollowing asks first, whatever their profile is.
      header={<UserRow user={{ ...user, isPrivate: user.isPrivate || null }} />}
      sections={sections}
      keyExtractor={keyOf}
      rowHeight={77}
      renderSectionHeader={({ key, data }) => (
        <>
          <div className={styles.heading}>
            <CustomText as="h2" numberOfLines={1} className={styles.cardTitle}>
              {t(SECTIONS[key].title)}
            </CustomText>
            {data.length > 0 && (
              <CustomText tabular className={styles.count}>
                {cappedCount(data.length)}
              </CustomText>
            )}
          </div>
          {data.length === 0 && (
            <CustomText as="p" className={styles.none}>
              {t(SECTIONS[key].none)}
            </CustomText>
          )}
        </>
      )}
      renderItem={(match) => {
        // `rows` is keyed by text and the card route takes text, while a match carries a number.
        const itemId = String(match.itemId);
        const item = rows.get(itemId);
        // Priced for the matched variant and without a grade. Until the item is found, the price
        // is null and `loading` tells the row whether it may still come.
        const unitUsd = item ? watchVersionUsd(item, { variant: match.variant ?? null, grade: null }) : null;
        return (
          <SocialCardRow
            card={{ itemId: match.itemId, variant: match.variant, unitUsd }}
            item={item}
            loading={loading}
            priced
            onPress={() => navigate('Card', { itemId })}
          />
        );
      }}
    />
  );
}

/**
 * Follows the layout of the real list, with one user, one heading and a few cards, so that little
 * moves when the answer arrives.
 */
const MatchesSkeleton = () => (
  <SkeletonGroup testID="trade-matches-skeleton">
    <UserRowSkeleton rows={1} />
    <SkeletonLine className={styles.heading} width={160} />
    {Array.from({ length: 4 }, (_, row) => (
      <SocialCardRowSkeleton key={row} />
    ))}
  </SkeletonGroup>
);
