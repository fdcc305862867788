/** The same card in other sets and languages. Renders nothing where there are none. */
import { memo, useEffect, useRef, useState } from 'react';
import { StackActions, useNavigation } from '@react-navigation/core';
import { CachedImage } from '@app/components/ui/CachedImage';
import {
  InfoContainer,
  SKELETON_RADIUS,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
} from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { useOtherVersions } from '@app/lib/catalog/otherVersions';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { REGION_CODE } from '@app/lib/catalog/regionLabels';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import styles from './OtherVersions.module.css';

/**
 * The joined ids are the key, so another set of versions mounts a new Carousel. Its memory of
 * having loaded then starts from false, and the new tiles get their skeletons.
 */
export const OtherVersions = memo(function OtherVersions({ itemId }: { itemId: string }) {
  const { ids } = useOtherVersions(itemId);
  return ids.length > 0 ? <Carousel key={ids.join()} ids={ids} /> : null;
});

/**
 * Keeps the order of the ids and fills in the items as they arrive, so tiles don't change places
 * while loading.
 */
function Carousel({ ids }: { ids: readonly string[] }) {
  const { t } = useTranslation();
  const { rows, loading } = useItems(ids);
  const [everLoaded, setEverLoaded] = useState(false);
  // Set during render, which React answers by rendering this component again before its children.
  // It only ever goes to true, so a later reload doesn't bring skeletons back for ids without a
  // row.
  if (!loading && !everLoaded) setEverLoaded(true);
  const open = useOpenCard();
  // Until the first load ends, each id has a place; afterwards ids without a row are dropped. With
  // ids a, b, c and rows for a and c, the strip goes from three places to two. If no row was
  // found, the section goes away.
  const shown = everLoaded ? ids.filter((id) => rows.has(id)) : ids;
  if (shown.length === 0) return null;
  return (
    <InfoContainer title={t('components.otherVersions.title')}>
      <div className={styles.strip}>
        {shown.map((id) => {
          const item = rows.get(id);
          return item ? <Tile key={id} item={item} onOpen={() => open(id)} /> : <TileSkeleton key={id} />;
        })}
      </div>
    </InfoContainer>
  );
}

/** A second tap on the way to a card would open another above it. */
function useOpenCard(): (itemId: string) => void {
  const navigation = useNavigation();
  // A ref and not state, since a second tap may come before the next render.
  const isOpening = useRef(false);
  // The lock is lifted when this screen gets the focus again, that is, when the user comes back
  // from the opened card. Without this the tiles would stay dead after the first visit.
  useEffect(() => navigation.addListener('focus', () => void (isOpening.current = false)), [navigation]);
  return (itemId) => {
    if (isOpening.current) return;
    isOpening.current = true;
    // A push adds a new Card screen even though one is already open, so going back leads to the
    // card that the user came from.
    navigation.dispatch(StackActions.push('Card', { itemId }));
  };
}

function Tile({ item, onOpen }: { item: CatalogItem; onOpen: () => void }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { name, number, setName, headline } = item;
  // Two lookups: the category gives the region, and the region gives the short code drawn over the
  // picture.
  const region = REGION_CODE[CATEGORY_REGION[item.categoryId]];
  // A null headline means that no price is known and gets its own words; a dash appears if there
  // is a price but formatting yields nothing. Only the first case is marked as unknown for the
  // stylesheet.
  const value =
    headline === null
      ? t('components.marketValue.noData')
      : (formatConvertedPrice(headline, currency) ?? '–');
  const uri = imageUrl(item, 'grid');
  return (
    <Pressable
      className={styles.tile}
      onPress={onOpen}
      accessibilityLabel={t('components.otherVersions.tileA11y', {
        name,
        region,
        value,
        set: setName ?? '',
        number: number ?? '',
      })}
    >
      <span className={styles.picture}>
        {uri && <CachedImage uri={uri} />}
        <span className={styles.region}>{region}</span>
      </span>
      <CustomText numberOfLines={1} className={styles.value} data-unknown={headline === null || undefined}>
        {value}
      </CustomText>
      <CustomText numberOfLines={1} className={styles.line}>
        {number ?? '\u00a0'}
      </CustomText>
      <CustomText numberOfLines={1} className={styles.line} data-subtle>
        {setName ?? '\u00a0'}
      </CustomText>
    </Pressable>
  );
}

/**
 * Uses the tile's own class names for the box and its text lines, so a tile takes over the place
 * with little shift.
 */
const TileSkeleton = () => (
  <SkeletonGroup className={styles.tile}>
    <SkeletonBar width={86} height={120} radius={SKELETON_RADIUS.media} />
    <SkeletonLine className={styles.value} width={40} />
    <SkeletonLine className={styles.line} width={36} />
    <SkeletonLine className={styles.line} width={48} />
  </SkeletonGroup>
);
