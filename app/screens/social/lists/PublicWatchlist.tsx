/** Another collector's watchlist, with the worth of each watched version. */
import { useMemo, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { AnalyticsItemRow } from '@app/components/analytics/sections/AnalyticsItemRow';
import { watchVersionUsd } from '@app/components/cards/useWatchedVersions';
import { versionLine } from '@app/components/cards/versionTexts';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { displayName, listName } from '@app/components/social/names';
import { ShareLinkMenu, ShareOwnWatchlistButton } from '@app/components/social/ShareLinkMenu';
import { UnavailableState } from '@app/components/social/UnavailableState';
import { useLeave } from '@app/components/social/useLeave';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { IconButton } from '@app/components/ui/IconButton';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { FlatList, ScrollView } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { shareKeyedWatchlist } from '@app/lib/sharing/shareLinks';
import { reportSheet } from '@app/lib/sheets/profile';
import { distinctItemIds } from '@app/lib/social/publicItems';
import type { More } from '@app/lib/social/sharedPages';
import { gradeOfWatchColumns, type WatchVersion } from '@app/lib/userData/fields';
import type { RouteParams } from '@app/navigation/routes';
import type { SocialWatchlistEntry } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import { useWhenLeft } from '@app/utils/hiddenScreens';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { Figures, HeadSkeleton, Missing, OwnerRow, Title } from './Head';
import styles from './lists.module.css';
import { MAX_PAGES, usePublicWatchlist, type PublicWatchlistHead } from './usePublicWatchlist';

/**
 * Unlike a list that is gone, an unavailable watchlist doesn't lead on to its owner's profile: the
 * unavailable state is shown in each case.
 */
export default function PublicWatchlist() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'PublicWatchlist'>>();
  const { watchlistId, k } = params ?? {};
  const { load, retry } = usePublicWatchlist(watchlistId, k);
  // Present only after a successful load. The title falls back to a general one without it, and
  // the actions aren't rendered, so they can rely on having an owner and an access level.
  const head = load.state === 'ok' ? load.head : undefined;
  // Created once by the lazy initializer and kept for the life of the screen. The shadow under the
  // header reads it, and whichever scroller is shown gets the same value, so the link survives the
  // change from skeleton to entries.
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <AppbarHeader flat start={<BackAction />} end={head && <Actions head={head} linkKey={k || null} />}>
        <HeaderTitleBlock
          title={
            head
              ? (listName(head.watchlist) ?? t('screens:publicWatchlist.untitled'))
              : t('navigation.headers.publicWatchlist')
          }
        />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      {load.state === 'ok' ? (
        <Entries {...load} scrollY={scrollY} onRetryMore={retry} />
      ) : (
        <ScrollView scrollY={scrollY}>
          {load.state === 'loading' && <PublicWatchlistSkeleton />}
          {load.state === 'unavailable' && <UnavailableState variant="watchlist" />}
          {load.state === 'error' && <ErrorRetryState onRetry={retry} />}
        </ScrollView>
      )}
    </>
  );
}

/**
 * How the viewer got in decides what they can share. With access 'key', the private link can be
 * passed on, provided that the key and a visible username are there; with 'self', the button for
 * one's own watchlist appears; otherwise there is neither. Reporting is separate from this and is
 * left out only where the viewer is the owner.
 */
function Actions({ head, linkKey }: { head: PublicWatchlistHead; linkKey: string | null }) {
  const { t } = useTranslation();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  // What counts is the object's identity, not its content. The same one goes to `open` and, when
  // the screen is left, to `close`, so it must stay the same from one render to the next.
  const [token] = useState(() => ({}));
  const leave = useLeave();
  useWhenLeft(() => reportSheet.close(token));
  const { watchlist, owner, access } = head;
  // A hidden name becomes null, which also takes away the menu for sharing by key, since that
  // passes the username on.
  const username = owner.usernameHidden ? null : owner.username;
  return (
    <>
      {access === 'key' && linkKey && username && (
        <ShareLinkMenu
          accessibilityLabel={t('social.share.watchlistA11y')}
          onShare={(mode) => void shareKeyedWatchlist({ username }, watchlist.id, linkKey, mode)}
        />
      )}
      {access === 'self' && <ShareOwnWatchlistButton watchlistId={String(watchlist.id)} />}
      {owner.userId !== uid && (
        <IconButton
          icon="flag-outline"
          accessibilityLabel={t('screens:publicWatchlist.reportA11y')}
          onPress={() =>
            reportSheet.open({
              owner: token,
              userId: owner.userId!,
              name: displayName(owner, t),
              lists: [],
              watchlist: { id: watchlist.id, key: linkKey },
              onBlocked: leave,
            })
          }
        />
      )}
    </>
  );
}

/**
 * Renames the entry's grading fields to the column names that `gradeOfWatchColumns` reads. The
 * price and the text of a row both go through here, so they speak of the same version.
 */
const versionOf = ({ variant, ...entry }: SocialWatchlistEntry): WatchVersion => ({
  variant,
  grade: gradeOfWatchColumns({
    grading_company: entry.gradingCompany,
    grade_name: entry.gradeName,
    grade_number: entry.gradeNumber,
  }),
});

/** The entries with what each is worth; null where that isn't known or not shown. */
function useValued(entries: readonly SocialWatchlistEntry[], hideValues: boolean) {
  // Entries may name one item in several versions. The lookup works on ids, while the entries
  // themselves stay separate.
  const ids = useMemo(() => distinctItemIds(entries), [entries]);
  const { rows, loading } = useItems(ids);
  const valued = useMemo(
    () =>
      entries.map((entry) => {
        // The rows are keyed by string, and a map doesn't treat 7 and '7' as the same key, hence
        // the conversion.
        const item = rows.get(String(entry.itemId));
        // The item is undefined while the catalogue is loading or where it has none by this id.
        // The entry stays in the list all the same, only without a worth.
        return { entry, item, unitUsd: item && !hideValues ? watchVersionUsd(item, versionOf(entry)) : null };
      }),
    [entries, rows, hideValues],
  );
  // An unknown worth adds nothing: 5, null and 7.5 make 12.5. Hidden values give null and not 0,
  // so that `Figures` drops the line and doesn't claim that the watchlist is worth nothing.
  const totalUsd = hideValues ? null : valued.reduce((sum, { unitUsd }) => sum + (unitUsd ?? 0), 0);
  return { ids, valued, totalUsd, loading };
}

interface EntriesProps {
  head: PublicWatchlistHead;
  items: readonly SocialWatchlistEntry[];
  more: More;
  scrollY: LiveValue<number>;
  onRetryMore: () => void;
}

/**
 * A row's worth has three forms: null where the owner hides values, a dash where there is no price
 * to format, and otherwise the price in the viewer's currency. The text for the version is also
 * told whether the item has more than one variant; an item that isn't there counts as having none.
 */
function Entries({ head, items, more, scrollY, onRetryMore }: EntriesProps) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<RouteParams, 'PublicWatchlist'>>();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { watchlist, owner, hideValues } = head;
  // `loading` serves twice. It keeps the total partial, and it holds back the mark for missing
  // items: an absent item is reported as missing only after the lookup has ended, not while it is
  // still on its way.
  const { ids, valued, totalUsd, loading } = useValued(items, hideValues);
  return (
    <FlatList
      scrollY={scrollY}
      contentClassName={styles.column}
      data={valued}
      keyExtractor={({ entry }) => String(entry.id)}
      rowHeight={80}
      header={
        <div className={styles.head}>
          <OwnerRow owner={owner} onPress={() => navigation.navigate('Profile', { userId: owner.userId! })} />
          <Title name={listName(watchlist)} untitled={t('screens:publicWatchlist.untitled')} />
          <Figures count={watchlist.itemCount} totalUsd={totalUsd} partial={more !== 'done' || loading} />
          <Missing
            more={more}
            maxPages={MAX_PAGES}
            failed={t('screens:publicWatchlist.partialError')}
            onRetryMore={onRetryMore}
          />
        </div>
      }
      renderItem={({ entry, item, unitUsd }) => (
        <AnalyticsItemRow
          item={item}
          missing={!loading}
          detail={versionLine(t, versionOf(entry), (item?.variants.length ?? 0) > 1)}
          valueText={hideValues ? null : (formatConvertedPrice(unitUsd, currency) ?? '–')}
          onPress={() => {
            // `indexOf` compares strictly, so the id has to be a string like those in `ids`; a
            // number would give -1. The index is a place in `ids`, not the row's own: if item 7 is
            // watched in two versions, both rows open the card at the same index.
            const itemId = String(entry.itemId);
            navigation.navigate('Card', { itemId, index: ids.indexOf(itemId), ids });
          }}
        />
      )}
      empty={
        <CustomText as="p" className={styles.empty}>
          {t('screens:publicWatchlist.empty')}
        </CustomText>
      }
    />
  );
}

/**
 * Uses the same column class as the loaded list, so the content keeps its width when it replaces
 * these six rows.
 */
const PublicWatchlistSkeleton = () => (
  <SkeletonGroup className={styles.column}>
    <HeadSkeleton>
      <SkeletonLine className={styles.title} width="60%" />
      <SkeletonLine width={80} />
      {Array.from({ length: 6 }, (_, row) => (
        <div key={row} className={styles.list}>
          <SkeletonBar width={40} height={56} radius={SKELETON_RADIUS.media} />
          <div className={styles.texts}>
            <SkeletonLine width="60%" />
            <SkeletonLine variant="bodySmall" width="40%" />
          </div>
          <SkeletonLine width={48} />
        </div>
      ))}
    </HeadSkeleton>
  </SkeletonGroup>
);
