/*
 * Draws a card as one row out of two sources. The reference tells the printing, the number of
 * copies and the price; the catalogue item gives the name, set, number and picture. Until the item
 * is there a skeleton line stands in for its name, while the reference's own details can already
 * show. The label for screen readers is joined from the same values as the visible texts, so a
 * change to one reaches both.
 */
import { CachedImage } from '@app/components/ui/CachedImage';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody, RowFigures } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import type { SocialCardRef } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import styles from './SocialCardRow.module.css';

interface Props {
  card: SocialCardRef;
  /** The item in this device's catalogue, which may not know it. */
  item: CatalogItem | undefined;
  /** The catalogue is still being asked. */
  loading: boolean;
  /** Shows a dash for an unknown price. Without it nothing is shown, since the owner may keep prices to themselves. */
  priced?: boolean;
  onPress: () => void;
}

/** A card of somebody else's: what it is, and what one copy is worth and how many there are where that was told. */
export function SocialCardRow({ card, item, loading, priced, onPress }: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // A reference that doesn't tell a quantity counts as one copy.
  const { variant, quantity = 1, unitUsd } = card;
  // An item that is already known is shown even while others load. Once loading is over without
  // one, the row is drawn with no name.
  const isAwaited = !item && loading;
  // Missing parts are dropped before joining, so no separator is left dangling: a set "Base" with
  // number "4" and no variant gives "Base · 4".
  const details = [item?.setName, item?.number, variant && getVariantShortLabel(variant)]
    .filter(Boolean)
    .join(' · ');
  // The price is for one copy and isn't multiplied: three copies at 2 dollars each show the
  // equivalent of 2. The dash waits until the catalogue has answered, so a loading row doesn't
  // claim that the price is unknown.
  const price = formatConvertedPrice(unitUsd, currency) ?? (priced && !isAwaited ? '—' : null);
  // A single copy goes without saying; the count appears from two upwards.
  const copies = quantity > 1 ? t('screens:social.feedCopies', { count: quantity }) : null;
  const picture = imageUrl(item, 'thumb');
  return (
    <Pressable
      accessibilityLabel={[isAwaited ? t('common.loading') : item?.name, details, copies, price]
        .filter(Boolean)
        .join(', ')}
      onPress={onPress}
      className={styles.row}
    >
      <span className={styles.thumb}>{picture && <CachedImage uri={picture} fit="cover" />}</span>
      <RowBody>
        <span className={styles.texts}>
          {isAwaited ? (
            <SkeletonLine variant="section" width="60%" />
          ) : (
            <CustomText variant="section" numberOfLines={1}>
              {item?.name}
            </CustomText>
          )}
          {details && (
            <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
              {details}
            </CustomText>
          )}
        </span>
        {(price || copies) && (
          <RowFigures>
            {price && (
              <CustomText variant="section" tabular>
                {price}
              </CustomText>
            )}
            {copies && (
              <CustomText variant="bodySmall" tabular className={styles.subtle}>
                {copies}
              </CustomText>
            )}
          </RowFigures>
        )}
      </RowBody>
    </Pressable>
  );
}

/**
 * Uses the row's own classes and line variants, so that little shifts when the real card takes its
 * place.
 */
export const SocialCardRowSkeleton = () => (
  <div className={styles.row}>
    <SkeletonBar width={44} height={61} radius={SKELETON_RADIUS.media} />
    <span className={styles.texts}>
      <SkeletonLine variant="section" width="60%" />
      <SkeletonLine variant="bodySmall" width="40%" />
    </span>
  </div>
);
