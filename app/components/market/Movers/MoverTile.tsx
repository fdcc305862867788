/*
 * Draws a market mover as a narrow tile with picture, name, price and change, and the placeholder
 * for it. Both take their width from `ROOMY_WIDTH`, so they stay equally wide at any text size.
 * While the item is missing, price and change are shown already and only the name is a bar.
 */
import { memo } from 'react';
import { ChangePill } from '@app/components/market/ChangePill';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine, SkeletonPill } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import type { MoverItem } from '@app/lib/market/movers';
import { moverLabel } from './spoken';
import styles from './Movers.module.css';

/**
 * In pixels at a root text size of 16. `ROOMY_WIDTH` makes max(80px, 5rem) of it, so at a root
 * size of 20 the tile is 100 pixels wide.
 */
export const TILE_WIDTH = 80;
/**
 * Stays fixed when the tile grows wider with the text.
 */
export const TILE_IMAGE_HEIGHT = 112;
/** Grows with the user's text, which wouldn't fit otherwise. */
const ROOMY_WIDTH = `max(${TILE_WIDTH}px, ${TILE_WIDTH / 16}rem)`;

interface Props {
  item: CatalogItem | undefined;
  mover: Pick<MoverItem, 'changePct'>;
  /**
   * Null leaves out the line and its mention in the label.
   */
  priceText: string | null;
  onPress: () => void;
}

export const MoverTile = memo(function MoverTile({ item, mover, priceText, onPress }: Props) {
  const { t } = useTranslation();
  const uri = imageUrl(item, 'grid');
  return (
    <Pressable
      accessibilityLabel={moverLabel(t, item?.name, mover.changePct, priceText)}
      onPress={onPress}
      className={styles.tile}
      style={{ inlineSize: ROOMY_WIDTH }}
    >
      <span className={styles.picture} style={{ blockSize: TILE_IMAGE_HEIGHT }}>
        {uri && <CachedImage uri={uri} />}
      </span>
      {item ? (
        <CustomText numberOfLines={1} className={styles.tileName}>
          {item.name}
        </CustomText>
      ) : (
        <SkeletonLine className={styles.tileName} />
      )}
      {priceText && (
        <CustomText tabular numberOfLines={1} className={styles.tilePrice}>
          {priceText}
        </CustomText>
      )}
      <ChangePill pct={mover.changePct} />
    </Pressable>
  );
});

/**
 * Has no `SkeletonGroup` around it, so whoever shows these tiles has to provide one for screen
 * readers to hear of the loading.
 */
export const MoverTileSkeleton = () => (
  <div className={styles.tile} style={{ inlineSize: ROOMY_WIDTH }}>
    <SkeletonBar width={TILE_WIDTH} height={TILE_IMAGE_HEIGHT} radius={SKELETON_RADIUS.media} />
    <SkeletonLine className={styles.tileName} />
    <SkeletonLine className={styles.tilePrice} width={48} />
    <SkeletonPill sample="+00.0%" />
  </div>
);
