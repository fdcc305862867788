/*
 * Builds the part above a set's items from several sources that arrive independently: the set's
 * record, the collected counts, the community ranking and the sign-in state. Each section shows as
 * soon as its own source is there, and the logo, the caption and the rarities have placeholders
 * until then. The shown product type belongs to the parent: the tabs report a choice, and the new
 * type comes back as a prop together with its items. Filter state is passed through to the
 * rarities in the same way.
 */
import { memo, useMemo, useState } from 'react';
import { AnalyticsEntryRow, EntryRows } from '@app/components/analytics/EntryRows';
import { CachedImage } from '@app/components/ui/CachedImage';
import type { ListHeaderProps } from '@app/components/cards/CardList';
import { getCollectedStats, StatsRarities, StatsRaritiesSkeleton } from '@app/components/cards';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { SegmentedTabs } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useSet } from '@app/lib/catalog/hooks';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet, ProductType } from '@app/lib/catalog/queries';
import { formatSetReleaseMonthYear } from '@app/lib/catalog/browsing/setDates';
import { labelText, setLabel, useCommunityIndex } from '@app/lib/community';
import { useTranslation } from '@app/lib/i18n';
import { useOwnedMap } from '@app/lib/userData/hooks';
import { useAppState } from '@app/store/useAppState';
import styles from './Set.module.css';
import { CARDS, hasBothTypes, SEALED } from './setParams';
import { SetValueCard } from './SetValueCard';

/**
 * The inherited props bring the filter with its setter, and the list keys whose readiness decides
 * when the counts can be made.
 */
interface Props extends ListHeaderProps {
  setId: number;
  /** The set's items of the type that is shown. */
  cardsArray: readonly string[];
  productType: ProductType;
  onProductTypeChange: (type: ProductType) => void;
  /**
   * While this is true, cardsArray isn't counted, as it may not be the final list yet.
   */
  itemsLoading: boolean;
}

/** The header of a set: its logo, the user's progress, and the rarities as filters. */
export const HeaderSet = memo(function HeaderSet(props: Props) {
  const { setId, cardsArray, productType, itemsLoading, filter, setFilter } = props;
  const { t, currentLanguage } = useTranslation();
  const isSignedIn = useAppState(({ loginReducer }) => loginReducer.uid !== null);
  const { set } = useSet(setId);
  // Falsy both before the set is there and for a set without a usable logo. The markup tells these
  // apart: the first gets a placeholder, the second no logo at all.
  const logo = set && resolveStoredImageUrl(set.logo);

  const stats = useStats(props);
  // Ends once the set is known and its items have loaded as an empty list. Without that last
  // condition, a set that has no cards would show the skeleton for good. With cards present it
  // goes on until their keys are ready.
  const awaitsStats = productType === CARDS && !stats && (!set || itemsLoading || cardsArray.length > 0);

  const { index } = useCommunityIndex(set && set.categoryId);
  const rank = setLabel(index, setId);
  // The filter takes out null and nothing else, so a part that is missing has to be null: an empty
  // string would leave a stray separator.
  const caption = [
    formatSetReleaseMonthYear(set, currentLanguage),
    stats && t('a11y.collectedOf', { collected: stats.countsCollected, total: stats.countsTotal }),
    rank && labelText(t, rank),
  ].filter((part) => part !== null);
  // One finished part is enough to drop the placeholder. A set with a release date shows that at
  // once, and the collected count joins the line later.
  const awaitsCaption = caption.length === 0 && (!set || awaitsStats);

  return (
    <div className={styles.header}>
      {!set ? (
        <LogoPlaceholder isSilent={awaitsStats} />
      ) : (
        logo && (
          <CachedImage
            uri={logo}
            alt={t('components.headerSet.setLogo', { name: set.name })}
            className={styles.logo}
          />
        )
      )}
      {caption.length > 0 && (
        <CustomText as="p" variant="bodyMedium" aria-label={caption.join(', ')} className={styles.caption}>
          {caption.join(' · ')}
        </CustomText>
      )}
      {awaitsCaption && (
        <div className={styles.caption} aria-hidden>
          <SkeletonLine width={190} />
        </div>
      )}
      {isSignedIn && (
        <div className={styles.entry}>
          <EntryRows>
            <AnalyticsEntryRow setId={setId} />
          </EntryRows>
        </div>
      )}
      {set && hasBothTypes(set) && (
        <div className={styles.tabs}>
          <ProductTabs set={set} value={productType} onChange={props.onProductTypeChange} />
        </div>
      )}
      <SetValueCard setId={setId} product={productType === SEALED ? 'sealed' : 'cards'} />
      {stats && (
        <StatsRarities
          collectedStats={stats}
          filter={filter}
          setFilter={setFilter}
          autoExpandVariants
          layoutKey={`set:${setId}`}
        />
      )}
      {awaitsStats && <StatsRaritiesSkeleton layoutKey={`set:${setId}`} autoExpandVariants />}
    </div>
  );
});

/** While the cards load anew, the last counts stay. Sealed products have none. */
function useStats({ productType, itemsLoading, cardsArray, listKeys, keysReady }: Props) {
  const owned = useOwnedMap();
  // Counting needs the cards, not the sealed products, and waits for both the items and their
  // keys. An empty list gives no counts instead of 0 of 0.
  const isReady = productType === CARDS && keysReady && !itemsLoading && cardsArray.length > 0;
  const fresh = useMemo(
    () => (isReady ? getCollectedStats(cardsArray, owned, listKeys) : null),
    [isReady, cardsArray, owned, listKeys],
  );
  // Holds the latest counts through a reload and through a visit to the sealed tab, so they are
  // there at once on the way back.
  const [last, setLast] = useState(fresh);
  // Setting state while rendering makes React start this component over before it goes on to the
  // children. The comparison stops that from repeating, and it relies on the memo above returning
  // the same object for unchanged inputs.
  if (fresh && fresh !== last) setLast(fresh);
  return productType === CARDS ? (fresh ?? last) : null;
}

/** Readers hear once that the header is loading. */
function LogoPlaceholder({ isSilent }: { isSilent: boolean }) {
  // The same block is drawn either way. When the rarity skeleton is on the screen as well, this
  // one is hidden from readers. For sealed products, which have no rarity skeleton, it takes over
  // the role of the loading group.
  const block = <SkeletonBar width="100%" height="100%" radius={SKELETON_RADIUS.media} />;
  return isSilent ? (
    <div aria-hidden className={styles.logo}>
      {block}
    </div>
  ) : (
    <SkeletonGroup className={styles.logo}>{block}</SkeletonGroup>
  );
}

interface TabsProps {
  set: CatalogSet;
  value: ProductType;
  onChange: (type: ProductType) => void;
}

/**
 * Keeps no choice of its own: the marked tab follows value, so it moves when the parent has taken
 * over the new type.
 */
function ProductTabs({ set, value, onChange }: TabsProps) {
  const { t } = useTranslation();
  // The numbers come from the set's record, so both tabs have theirs whichever type's items are
  // loaded.
  const counted = (label: string, n: number) => t('screens:set.tabCount', { label, n });
  return (
    <SegmentedTabs<ProductType>
      options={[
        { value: CARDS, label: counted(t('screens:set.cards'), set.itemCountCards), icon: 'cards-outline' },
        {
          value: SEALED,
          label: counted(t('screens:set.sealed'), set.itemCountSealed),
          icon: 'package-variant-closed',
        },
      ]}
      value={value}
      onChange={onChange}
    />
  );
}
