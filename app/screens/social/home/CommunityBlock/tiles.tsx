/*
 * Draws ranked tiles for single cards and for sets, each a picture or logo with its place, a name,
 * and a price or year where there is one. The tiles hold no state: everything but the translations
 * comes in through props, and a tap goes back out through onPress. Each tile joins its visible
 * texts into one label on the pressable for screen readers. A card tile can be drawn before its
 * item is there, with a placeholder for the name.
 */
import { TILE_IMAGE_HEIGHT } from '@app/components/market/Movers';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl, resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import styles from './CommunityBlock.module.css';

const Rank = ({ rank }: { rank: number }) => (
  <CustomText tabular numberOfLines={1} className={styles.rank}>{`#${rank}`}</CustomText>
);

interface CardProps {
  /** Missing until it has loaded. */
  item: CatalogItem | undefined;
  rank: number;
  /**
   * Null leaves the price out of both the tile and the spoken label.
   */
  priceText: string | null;
  onPress: () => void;
}

export function CommunityTile({ item, rank, priceText, onPress }: CardProps) {
  const { t } = useTranslation();
  const uri = imageUrl(item, 'grid');
  // Empty parts are dropped before joining, so a null price leaves no trailing comma. While the
  // item is missing, only the loading text is spoken, although the rank is already visible.
  const spoken = item
    ? [item.name, t('components.community.rankA11y', { rank }), priceText].filter(Boolean).join(', ')
    : t('common.loading');
  return (
    <Pressable accessibilityLabel={spoken} onPress={onPress} className={styles.card}>
      <span className={styles.picture} style={{ blockSize: TILE_IMAGE_HEIGHT }}>
        {uri && <CachedImage uri={uri} />}
        <Rank rank={rank} />
      </span>
      {item ? (
        <CustomText numberOfLines={1} className={styles.name}>
          {item.name}
        </CustomText>
      ) : (
        <SkeletonLine className={styles.name} width="80%" />
      )}
      {priceText && (
        <CustomText tabular numberOfLines={1} className={styles.price}>
          {priceText}
        </CustomText>
      )}
    </Pressable>
  );
}

/**
 * Takes the class names and image height of the real tile, so that the row keeps its layout when
 * the tiles replace it.
 */
export const CommunityTileSkeleton = () => (
  <div className={styles.card}>
    <SkeletonBar width="100%" height={TILE_IMAGE_HEIGHT} radius={SKELETON_RADIUS.media} />
    <SkeletonLine className={styles.name} width="80%" />
    <SkeletonLine className={styles.price} width="55%" />
  </div>
);

interface SetProps {
  set: CatalogSet;
  rank: number;
  onPress: () => void;
}

export function CommunitySetTile({ set, rank, onPress }: SetProps) {
  const { t } = useTranslation();
  const logo = resolveStoredImageUrl(set.logo);
  // Cuts the year out of the text, so '1999-01-09' gives '1999' without any time zone shifting it.
  // This relies on dates that start with the year.
  const year = set.releaseDate?.slice(0, 4);
  const spoken = [set.name, t('components.community.rankA11y', { rank }), year].filter(Boolean);
  return (
    <Pressable accessibilityLabel={spoken.join(', ')} onPress={onPress} className={styles.set}>
      <Rank rank={rank} />
      <span className={styles.logo}>{logo && <CachedImage uri={logo} />}</span>
      <CustomText numberOfLines={1} className={styles.setName}>
        {set.name}
      </CustomText>
      {year && (
        <CustomText tabular className={styles.year}>
          {year}
        </CustomText>
      )}
    </Pressable>
  );
}
