/** The top of each ranking of what collectors in the user's region have and want, with buttons to the full rankings. */
import { memo, useMemo, useState, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { windowSize } from '@platform/windowSize';
import { TILE_WIDTH } from '@app/components/market/Movers';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { Button } from '@app/components/ui/Button';
import { Chip } from '@app/components/ui/Chip';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useCategoryReady, useItems, useSets } from '@app/lib/catalog/hooks';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import {
  collectedSets,
  communityStrips,
  pickNewestSets,
  STRIP_LIMIT,
  useCommunityIndex,
  useRareCardKeep,
  yourTrending,
  type CommunityIndex,
  type CommunityKind,
} from '@app/lib/community';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useNow } from '@app/lib/market/hooks';
import { useOwnedMap } from '@app/lib/userData/hooks';
import { useAppState } from '@app/store/useAppState';
import { logCommunityOpen, logCommunitySeeAll } from '@app/utils/analytics';
import { useStableIds } from '@app/utils/useStableIds';
import { CommunitySetTile, CommunityTile, CommunityTileSkeleton } from './tiles';
import styles from './CommunityBlock.module.css';

/** Nothing before the region's cards are on the device. */
export function DiscoverCommunity() {
  const categoryId = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  const isReady = useCategoryReady(categoryId);
  // The key mounts a new block when the region leads to another category, so a set chosen in the
  // old region isn't carried over.
  return isReady && <RegionCommunity key={categoryId} categoryId={categoryId} />;
}

function RegionCommunity({ categoryId }: { categoryId: CategoryId }) {
  const { sets, loading } = useSets(categoryId);
  return <CommunityBlock categoryId={categoryId} sets={sets} live={!loading} />;
}

interface CardStrip {
  kind: CommunityKind;
  /** The ids through which the card screen steps. */
  ids: readonly string[];
  /**
   * Runs parallel to ids: ranks[i] is the rank of ids[i], so both must be built from the same list
   * in the same order.
   */
  ranks: readonly number[];
  setId?: number;
}

/** The rankings of cards that are worth showing; those of the user's own cards first. */
function useCardStrips(
  index: CommunityIndex | null,
  keep: ((itemId: number) => boolean) | null,
  newestSet: CatalogSet | undefined,
): readonly CardStrip[] {
  const owned = useOwnedMap();
  const now = useNow();
  return useMemo(() => {
    // Without the filter there are no strips at all, rather than unfiltered ones. The block relies
    // on this and shows its skeleton while a ranked index still waits for the filter.
    if (!keep) return [];
    // These carry their own ranks, which need not be consecutive: two owned cards may show as 4
    // and 17. The strips below are numbered by position instead, so three ids get 1, 2 and 3.
    const own = yourTrending(index, keep, owned, STRIP_LIMIT, now);
    const strips = communityStrips(index, newestSet, STRIP_LIMIT, now, keep).map(
      ({ ids, ...strip }): CardStrip => ({
        ...strip,
        ids: ids.map(String),
        ranks: ids.map((_, place) => place + 1),
      }),
    );
    // Put in front only when there is at least one card, so a user without matching cards sees no
    // empty ranking.
    if (own.length)
      strips.unshift({
        kind: 'yourTrending',
        ids: own.map(({ id }) => String(id)),
        ranks: own.map(({ rank }) => rank),
      });
    return strips;
  }, [index, keep, newestSet, owned, now]);
}

const NO_SETS: readonly CatalogSet[] = [];

interface BlockProps {
  categoryId: CategoryId;
  sets: readonly CatalogSet[];
  /** False while the sets are still loading. */
  live: boolean;
}

const CommunityBlock = memo(function CommunityBlock({ categoryId, sets, live }: BlockProps) {
  // While the sets are loading, this hook and the next get null in place of the category.
  const { index, loading, error, retry } = useCommunityIndex(live ? categoryId : null);
  const keep = useRareCardKeep(live ? categoryId : null);
  const now = useNow();
  // The day is cut from the ISO string and is therefore the UTC date: at 23:30 in a zone five
  // hours behind UTC it is already tomorrow's. Until both the index and the filter are there, the
  // shared empty list is returned.
  const newestSets = useMemo(() => {
    if (!index || !keep) return NO_SETS;
    return pickNewestSets(sets, index, new Date(now).toISOString().slice(0, 10), keep);
  }, [sets, index, keep, now]);
  const [chosenSet, setChosenSet] = useState<number>();
  // The choice is stored as an id and looked up on each render. If nothing was chosen, or the
  // chosen set is no longer among the newest, the first one takes its place without any reset.
  // With no newest sets this is undefined.
  const newestSet = newestSets.find(({ id }) => id === chosenSet) ?? newestSets[0];
  const strips = useCardStrips(index, keep, newestSet);
  // Sets looks these ids up in the same sets list and asserts that they are found, so the ranking
  // must be built from that list and no other.
  const rankedSets = useMemo(
    () => collectedSets(index, new Map(sets.map((set) => [set.id, set])), STRIP_LIMIT),
    [index, sets],
  );
  // One request serves all strips, and a card that occurs in several is asked for once: ids a, b
  // in one strip and b, c in another give a, b, c.
  const { rows: items } = useItems(useStableIds([...new Set(strips.flatMap(({ ids }) => ids))]));

  // Waits in three cases: the sets are loading, there is no index yet, or the index has rankings
  // but the filter is missing. Without the last one, the strips would be empty for a moment and
  // the block would look as if it had nothing to show. An index already present stays visible
  // during a reload.
  if (!live || (!index && loading) || (index?.ranked && !keep)) return <CommunityBlockSkeleton />;
  if (error) return <ErrorRetryState onRetry={retry} />;
  // Must come after the checks above, since empty lists mean "nothing to show" only once loading
  // and errors are ruled out.
  if (strips.length === 0 && rankedSets.length === 0) return null;
  // The chips appear only with two or more newest sets, which also guarantees that newestSet
  // exists where it is asserted.
  return (
    <div className={styles.block}>
      {strips.map((strip) => (
        <Strip key={strip.kind} {...{ categoryId, setId: strip.setId }} kind={strip.kind} set={newestSet}>
          {strip.kind === 'newest' && newestSets.length > 1 && (
            <SetChips sets={newestSets} chosen={newestSet!.id} onChoose={setChosenSet} />
          )}
          {/* The key scrolls back to the first card when the set changes. */}
          <Cards key={strip.setId} strip={strip} items={items} />
        </Strip>
      ))}
      {rankedSets.length > 0 && (
        <Strip categoryId={categoryId} kind="sets">
          <Sets ranked={rankedSets} sets={sets} />
        </Strip>
      )}
    </div>
  );
});

interface StripProps {
  categoryId: CategoryId;
  kind: CommunityKind;
  setId?: number;
  set?: CatalogSet;
  children: ReactNode;
}

/** A ranking under its title, with a link to the complete list. */
function Strip({ categoryId, kind, setId, set, children }: StripProps) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  // Every card strip is given the newest set, whatever its kind; the translation for the kind
  // decides whether the name is used. Without a set the name is an empty text.
  const title = t(`components.community.strip.${kind}`, { set: set?.name ?? '' });
  return (
    <section className={styles.strip}>
      <div className={styles.head}>
        <CustomText as="h2" variant="title" numberOfLines={2}>
          {title}
        </CustomText>
        <Button
          compact
          accessibilityLabel={t('screens:social.seeAllA11y', { board: title })}
          onPress={() => {
            logCommunitySeeAll(kind);
            // Tested against undefined and not for truth, so an id of 0 would be passed on too.
            // For rankings that don't concern one set, the route has no setId key.
            navigate('CommunityList', { categoryId, kind, ...(setId !== undefined && { setId }) });
          }}
          className={styles.seeAll}
        >
          {t('components.community.seeAll')}
        </Button>
      </div>
      {children}
    </section>
  );
}

interface ChipsProps {
  sets: readonly CatalogSet[];
  chosen: number;
  onChoose: (setId: number) => void;
}

function SetChips({ sets, chosen, onChoose }: ChipsProps) {
  const { t } = useTranslation();
  return (
    <div role="group" aria-label={t('components.community.setChipsA11y')} className={styles.chips}>
      {sets.map(({ id, name }) => (
        <Chip key={id} selected={id === chosen} onPress={() => onChoose(id)}>
          {name}
        </Chip>
      ))}
    </div>
  );
}

function Cards({ strip, items }: { strip: CardStrip; items: ReadonlyMap<string, CatalogItem> }) {
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { kind, ids, ranks } = strip;
  return (
    <div className={styles.tiles}>
      {ids.map((itemId, index) => {
        // Undefined until the card is loaded. The tile is rendered all the same with its rank and
        // can be pressed, because opening it needs only the id.
        const item = items.get(itemId);
        return (
          <CommunityTile
            key={itemId}
            item={item}
            rank={ranks[index]!}
            priceText={formatConvertedPrice(item?.headline, currency)}
            onPress={() => {
              logCommunityOpen(kind);
              // The position and the whole list of ids go along, so the card screen can step
              // through this ranking in its order.
              navigate('Card', { itemId, index, ids });
            }}
          />
        );
      })}
    </div>
  );
}

interface SetsProps {
  ranked: readonly { setId: number; rank: number }[];
  sets: readonly CatalogSet[];
}

function Sets({ ranked, sets }: SetsProps) {
  const { navigate } = useNavigation();
  return (
    <div className={styles.tiles}>
      {ranked.map(({ setId, rank }) => (
        <CommunitySetTile
          key={setId}
          set={sets.find(({ id }) => id === setId)!}
          rank={rank}
          onPress={() => {
            logCommunityOpen('sets');
            navigate('Set', { setId });
          }}
        />
      ))}
    </div>
  );
}

const TILE_GAP = 12;

function CommunityBlockSkeleton() {
  // Rounds up so that a tile cut off at the edge is drawn as well. With a tile width of 120 and a
  // window of 390, 374 / 132 is about 2.8 and gives three tiles. The lower bound of one covers
  // very narrow windows, where the quotient would be zero or negative.
  const tiles = Math.max(1, Math.ceil((windowSize.current.width - 16) / (TILE_WIDTH + TILE_GAP)));
  return (
    <SkeletonGroup className={styles.strip}>
      <div className={styles.head}>
        <SkeletonLine variant="title" width={160} />
      </div>
      <div className={styles.tiles}>
        {Array.from({ length: tiles }, (_, place) => (
          <CommunityTileSkeleton key={place} />
        ))}
      </div>
    </SkeletonGroup>
  );
}
