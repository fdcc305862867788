/** One full ranking of the items that collectors add, want or own. */
import { useMemo, useState } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { CardsFlatList } from '@app/components/cards/CardList';
import CategoryDownloadGate from '@app/components/catalog/CategoryDownloadGate';
import { CachedImage } from '@app/components/ui/CachedImage';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useSet, useSets } from '@app/lib/catalog/hooks';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import { asCategory, type CatalogSet } from '@app/lib/catalog/queries';
import { toItemId, type CategoryId } from '@app/lib/catalog/regions';
import {
  collectedSets,
  isCardRankingKind,
  rankedIds,
  useCommunityIndex,
  useRareCardKeep,
  yourTrending,
  type CardRankingKind,
  type CommunityKind,
} from '@app/lib/community';
import { useTranslation } from '@app/lib/i18n';
import { useNow } from '@app/lib/market/hooks';
import { useOwnedMap } from '@app/lib/userData/hooks';
import type { RouteParams } from '@app/navigation/routes';
import { logCommunityOpen } from '@app/utils/analytics';
import { liveValue } from '@app/utils/liveValue';
import { ListPage } from './Page';
import styles from './market.module.css';

/**
 * Narrows a free-form route parameter to a known kind. A missing or unknown one falls back to
 * 'trending', so a wrong parameter still leads to a ranking.
 */
const toKind = (kind: string | undefined): CommunityKind =>
  isCardRankingKind(kind) || kind === 'yourTrending' || kind === 'sets' ? kind : 'trending';

/**
 * Turns the route parameters into a category, a kind and possibly a set, sets the title from them
 * and picks the ranking to show. Sets have a list of their own; the other kinds share the list of
 * cards.
 */
export default function CommunityList() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'CommunityList'>>();
  const categoryId = asCategory(params?.categoryId);
  const kind = toKind(params?.kind);
  // Just the 'newest' kind is tied to a set. For the others a set id in the route is ignored, and
  // null is passed on.
  const setId = kind === 'newest' ? toItemId(params?.setId) : null;
  const { set, loading } = useSet(setId);
  // For 'newest' the title needs the name of the set. It stays blank while the set loads, so the
  // general title doesn't flash first, and falls back to that one if no set was found.
  useTitle(
    kind !== 'newest'
      ? t(`screens:communityList.title.${kind}`)
      : set
        ? t('screens:communityList.title.newest', { set: set.name })
        : loading
          ? ''
          : t('components.community.blockTitle'),
  );
  return (
    <CategoryDownloadGate categoryId={categoryId}>
      {kind === 'sets' ? (
        <SetsRanking categoryId={categoryId} />
      ) : (
        <CardsRanking {...{ categoryId, kind, setId }} />
      )}
    </CategoryDownloadGate>
  );
}

interface CardsProps {
  categoryId: CategoryId;
  /**
   * 'sets' is left out because CommunityList has already branched off by then.
   */
  kind: CardRankingKind | 'yourTrending';
  setId: number | null;
}

/**
 * Ranks cards by one of the card kinds, or by the user's own trending items, which also takes the
 * owned items and the current time into account.
 */
function CardsRanking({ categoryId, kind, setId }: CardsProps) {
  const { index, loading } = useCommunityIndex(categoryId);
  const keep = useRareCardKeep(categoryId);
  const owned = useOwnedMap();
  const now = useNow();
  // Without a ranked index or the filter for rare cards the list stays empty, as the ranking
  // functions need both. The ranks are set for 'yourTrending' alone and undefined otherwise.
  const { ids, ranks } = useMemo(() => {
    if (!index?.ranked || !keep) return { ids: [] };
    // Infinity lifts the limit, since this screen shows the full ranking. The card list works with
    // string ids, hence the conversion.
    if (kind !== 'yourTrending') return { ids: rankedIds(index, kind, setId, Infinity, keep).map(String) };
    // Own items come with a rank that is separate from their place in this list: an item with id
    // 25 and rank 7 is stored as '25' with 7, even if it comes first. The map's keys are strings
    // so that they match the ids.
    const own = yourTrending(index, keep, owned, Infinity, now);
    return {
      ids: own.map(({ id }) => String(id)),
      ranks: new Map(own.map(({ id, rank }) => [String(id), rank])),
    };
  }, [index, keep, kind, setId, owned, now]);
  const [scrollY] = useState(() => liveValue(0));
  // An index that is ranked but still lacks the filter counts as loading, because its ids are
  // empty just for now. An index without a ranking doesn't, so the list can settle on being empty
  // instead of loading forever.
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <CardsFlatList
        cardsArray={ids}
        ranks={ranks}
        loading={(!index && loading) || (index?.ranked === true && !keep)}
        scrollY={scrollY}
        relevanceOrder
        showRank
        hideSort
        hideSearch
        hideStuckEdge
      />
    </>
  );
}

const ROW_HEIGHT = 64;

/**
 * Ranks whole sets. The index supplies the order and the catalog supplies the sets' details, so
 * the skeleton stays until neither is awaited any more.
 */
function SetsRanking({ categoryId }: { categoryId: CategoryId }) {
  const { navigate } = useNavigation();
  const { index, loading } = useCommunityIndex(categoryId);
  const { byId, loading: setsLoading } = useSets(categoryId);
  // The rows have to refer to sets that byId contains, as renderItem looks each one up without a
  // check for undefined.
  const rows = useMemo(() => collectedSets(index, byId, Infinity), [index, byId]);
  return (
    <ListPage
      rowHeight={ROW_HEIGHT}
      data={rows}
      keyExtractor={({ setId }) => String(setId)}
      renderItem={({ setId, rank }) => (
        <SetRankRow
          set={byId.get(setId)!}
          rank={rank}
          onPress={() => {
            logCommunityOpen('sets');
            navigate('Set', { setId });
          }}
        />
      )}
      empty={((!index && loading) || setsLoading) && <RankingSkeleton />}
    />
  );
}

/**
 * Shows the rank, logo, name and year of a set. The logo's box is rendered even without an image,
 * so the names stay aligned from row to row.
 */
function SetRankRow({ set, rank, onPress }: { set: CatalogSet; rank: number; onPress: () => void }) {
  const { t } = useTranslation();
  const logo = resolveStoredImageUrl(set.logo);
  // Takes the year from the front of the date text: '1999-01-09' gives '1999'. Without a date it
  // is undefined and drops out of both the label and the row.
  const year = set.releaseDate?.slice(0, 4);
  const spoken = [set.name, t('components.community.rankA11y', { rank }), year].filter(Boolean);
  return (
    <Pressable accessibilityLabel={spoken.join(', ')} onPress={onPress} className={styles.set}>
      <CustomText tabular className={styles.rank}>{`#${rank}`}</CustomText>
      <span className={styles.setLogo}>{logo && <CachedImage uri={logo} />}</span>
      <span className={styles.setTexts}>
        <CustomText variant="section" numberOfLines={1}>
          {set.name}
        </CustomText>
        {year && (
          <CustomText variant="caption" className={styles.subtle}>
            {year}
          </CustomText>
        )}
      </span>
    </Pressable>
  );
}

/**
 * Reuses the class names of the real rows, so the layout shifts little when they arrive. The index
 * is good enough as a key, because these rows never change order.
 */
const RankingSkeleton = () => (
  <SkeletonGroup>
    {Array.from({ length: 8 }, (_, place) => (
      <div key={place} className={styles.set}>
        <SkeletonLine className={styles.rank} width={36} />
        <SkeletonBar width={72} height={40} />
        <span className={styles.setTexts}>
          <SkeletonLine variant="section" width="70%" />
          <SkeletonLine variant="caption" width={36} />
        </span>
      </div>
    ))}
  </SkeletonGroup>
);
