/** A list of another collector's, with their copies and what these are worth. */
import { useEffect, useEffectEvent, useMemo } from 'react';
import {
  StackActions,
  useNavigation,
  useRoute,
  type NavigationProp,
  type RouteProp,
} from '@react-navigation/core';
import { CardsFlatList } from '@app/components/cards/CardList';
import { ListImage } from '@app/components/lists/ListImage';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { listName } from '@app/components/social/names';
import { ShareLinkMenu } from '@app/components/social/ShareLinkMenu';
import { UnavailableState } from '@app/components/social/UnavailableState';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { ScrollView } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { useToUsd } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { sharePublicList } from '@app/lib/sharing/shareLinks';
import { distinctItemIds, valuePublicItems } from '@app/lib/social/publicItems';
import type { More } from '@app/lib/social/sharedPages';
import type { RouteParams } from '@app/navigation/routes';
import type { PublicListItem, SocialProfile } from '@app/services/social';
import { Figures, HeadSkeleton, Missing, OwnerRow, Title } from './Head';
import styles from './lists.module.css';
import { MAX_PAGES, usePublicList, type PublicListHead } from './usePublicList';

/**
 * The skeleton uses it too, and derives its cover's height from it in the ratio 3 to 2: 72 wide
 * gives 48 high.
 */
const COVER_WIDTH = 72;

/**
 * The header stays in place through all states and changes from a general title to the list's own
 * once the head is there. Below it come either the cards or a scroll view with the state that
 * stands in for them.
 */
export default function PublicList() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'PublicList'>>();
  // A route without params leaves both undefined. `useShared` then finds no valid id and reports
  // 'unavailable' without sending a request.
  const { listId, k } = params ?? {};
  const { load, retry } = usePublicList(listId, k);
  // Has to agree with the condition for `UnavailableState` below: where the route names the owner,
  // that state is held back, so it doesn't flash up before the profile takes this screen's place.
  useWayToOwner(load.state === 'unavailable');

  // Until the load succeeds both are undefined, which keeps the share menu away and leaves the
  // general title.
  const { list, profile } = load.state === 'ok' ? load.head : {};
  // Sharing goes by the owner's name, so it is offered only if that name may be shown and the
  // profile is public. Otherwise this is null and the menu isn't rendered.
  const sharedName = profile && !profile.isPrivate && !profile.usernameHidden ? profile.username : null;
  return (
    <>
      <AppbarHeader
        start={<BackAction />}
        end={
          list &&
          sharedName && (
            <ShareLinkMenu
              accessibilityLabel={t('social.share.listA11y')}
              onShare={(mode) => void sharePublicList({ username: sharedName }, list.id, mode)}
            />
          )
        }
      >
        <HeaderTitleBlock
          title={
            list ? (listName(list) ?? t('screens:profile.untitledList')) : t('navigation.headers.publicList')
          }
        />
      </AppbarHeader>
      {load.state === 'ok' ? (
        <Cards {...load} onRetryMore={retry} />
      ) : (
        <ScrollView>
          {load.state === 'loading' && <PublicListSkeleton />}
          {load.state === 'unavailable' && !ownerOf(params) && <UnavailableState variant="list" />}
          {load.state === 'error' && <ErrorRetryState onRetry={retry} />}
        </ScrollView>
      )}
    </>
  );
}

/**
 * The type promises nothing about a route that was built from a link, hence the check at run time.
 * `'  ann '` gives `'ann'`; a blank name is left empty, which both callers take as no owner.
 */
const ownerOf = (params: RouteParams['PublicList'] | undefined): string =>
  typeof params?.username === 'string' ? params.username.trim() : '';

/** In place of a list that is gone comes its owner's profile, where the route names them. */
function useWayToOwner(isGone: boolean) {
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParams, 'PublicList'>>();
  // As an effect event it reads the current params and navigation without being a dependency, so a
  // re-render doesn't repeat the notice. The screen is replaced, not covered: otherwise going back
  // from the profile would lead to the list that is gone.
  const leave = useEffectEvent(() => {
    const username = ownerOf(params);
    // Without a name there is nowhere to go. The screen stays, and the unavailable state is shown
    // on it.
    if (!username) return;
    notify({ messageKey: 'social.listUnavailable' });
    navigation.dispatch(StackActions.replace('Profile', { username, ...(params?.k && { k: params.k }) }));
  });
  useEffect(() => {
    if (isGone) leave();
  }, [isGone]);
}

interface CardsProps {
  head: PublicListHead;
  items: readonly PublicListItem[];
  more: More;
  onRetryMore: () => void;
}

function Cards({ head, items, more, onRetryMore }: CardsProps) {
  const { hideValues = false } = head.profile;
  // The catalogue lookup and the card list get the same array, whose identity holds until other
  // items arrive.
  const ids = useMemo(() => distinctItemIds(items), [items]);
  const { rows, loading } = useItems(ids);
  const toUsd = useToUsd();
  // Runs again as pages, catalogue rows or exchange rates come in, so the total can change while
  // the user watches. The setting to hide values goes into the valuation as well as to the list
  // below, not just to one of them.
  const { totalUsd, byItem } = useMemo(
    () => valuePublicItems(items, rows, toUsd, hideValues),
    [items, rows, toUsd, hideValues],
  );
  // The worth counts as partial until the last page is in and the catalogue has answered. Even
  // with `more` at 'done', a lookup under way keeps it partial; 'capped' and 'failed' leave it so
  // for good, unless the user retries.
  return (
    <CardsFlatList
      cardsArray={ids}
      foreignHoldings={byItem}
      hideValues={hideValues}
      showCount
      ListHeaderComponent={PublicListHeader}
      headerProps={
        { ...head, totalUsd, partial: more !== 'done' || loading, more, onRetryMore } satisfies HeaderProps
      }
    />
  );
}

/**
 * These props travel through the card list's `headerProps`, and `satisfies` at that place checks
 * them against this type. The header component is defined at module level, so new figures update
 * it and don't mount it anew.
 */
interface HeaderProps extends PublicListHead {
  totalUsd: number | null;
  partial: boolean;
  more: More;
  onRetryMore: () => void;
}

function PublicListHeader({ list, profile, totalUsd, partial, more, onRetryMore }: HeaderProps) {
  const { t } = useTranslation();
  const openOwner = useOpenOwner(profile);
  return (
    <div className={styles.head}>
      <OwnerRow owner={profile} onPress={openOwner} testID="public-list-owner" />
      <div className={styles.list}>
        <ListImage imageUrl={list.image} size={COVER_WIDTH} />
        <div className={styles.texts}>
          <Title name={listName(list)} untitled={t('screens:profile.untitledList')} />
          <Figures count={list.cardCount} totalUsd={totalUsd} partial={partial} />
        </div>
      </div>
      {!list.textHidden && list.description && (
        <CustomText as="p" dir="auto" className={styles.description}>
          {list.description}
        </CustomText>
      )}
      <Missing
        more={more}
        maxPages={MAX_PAGES}
        failed={t('screens:publicList.partialError')}
        onRetryMore={onRetryMore}
      />
    </div>
  );
}

/** Opens the owner's profile, by the private link if the viewer came by one. */
function useOpenOwner({ userId }: SocialProfile): () => void {
  const navigation = useNavigation<NavigationProp<RouteParams, 'PublicList'>>();
  const { params } = useRoute<RouteProp<RouteParams, 'PublicList'>>();
  // Goes by the id, which the loaded profile supplies; `useWayToOwner` has to go by the username,
  // as no profile is loaded there. Without a key, `k` is left out of the params altogether.
  return () => navigation.navigate('Profile', { userId, ...(params?.k && { k: params.k }) });
}

/**
 * Follows the layout of the loaded header, with the cover beside two lines of text, and adds three
 * rows for the first cards.
 */
const PublicListSkeleton = () => (
  <SkeletonGroup testID="public-list-skeleton">
    <HeadSkeleton>
      <div className={styles.list}>
        <SkeletonBar width={COVER_WIDTH} height={(COVER_WIDTH * 2) / 3} radius={SKELETON_RADIUS.media} />
        <div className={styles.texts}>
          <SkeletonLine className={styles.title} width="70%" />
          <SkeletonLine width={80} />
        </div>
      </div>
      {Array.from({ length: 3 }, (_, row) => (
        <div key={row} className={styles.list}>
          <SkeletonBar width={48} height={67} radius={SKELETON_RADIUS.media} />
          <div className={styles.texts}>
            <SkeletonBar width="60%" height={16} />
            <SkeletonBar width="35%" height={12} />
          </div>
        </div>
      ))}
    </HeadSkeleton>
  </SkeletonGroup>
);
