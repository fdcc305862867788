/*
 * Draws a market mover as a row of picture, name, place in the catalog, badges, price and change,
 * along with the placeholder rows for a whole list. Price and change arrive as finished text; the
 * raw percentage only feeds the spoken label and the mark for a fall. Placeholders use the same
 * classes and row parts as the real rows.
 */
import { memo, type ReactNode } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody, RowFigures } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import type { MoverItem } from '@app/lib/market/movers';
import { moverLabel } from './spoken';
import styles from './Movers.module.css';

interface Props {
  /** Missing until it has loaded. */
  item: CatalogItem | undefined;
  mover: Pick<MoverItem, 'changePct'>;
  /**
   * Null leaves the price out of the row and out of the spoken label.
   */
  priceText: string | null;
  /**
   * Shown as it stands, while the label speaks `changePct` to one decimal, so both have to come
   * from the same change.
   */
  changeText: string;
  /** Short marks: that the user has it, wants it, or how it moved. */
  badges?: readonly string[];
  onPress: () => void;
}

export const MoverRow = memo(function MoverRow({
  item,
  mover,
  priceText,
  changeText,
  badges,
  onPress,
}: Props) {
  const { t } = useTranslation();
  const uri = imageUrl(item, 'thumb');
  // Empty parts are dropped before joining, so no separator is left hanging: a number 12 in a set
  // gives "12 · set name", and product type 2 gives the set name alone.
  const place = item && [item.productType === 2 ? null : item.number, item.setName].filter(Boolean);
  // `data-fall` is undefined rather than false when the price hasn't fallen, since React would
  // write false out as text and a selector for the bare attribute would match. Badges serve as
  // their own keys, so a row must not hold the same one twice.
  return (
    <Pressable
      accessibilityLabel={moverLabel(t, item?.name, mover.changePct, priceText, badges)}
      onPress={onPress}
      className={styles.row}
    >
      <span className={styles.thumb}>{uri && <CachedImage uri={uri} />}</span>
      <RowBody>
        <span className={styles.texts}>
          {item ? (
            <CustomText numberOfLines={1} className={styles.name}>
              {item.name}
            </CustomText>
          ) : (
            <SkeletonLine className={styles.name} width="60%" />
          )}
          {place && place.length > 0 && (
            <CustomText numberOfLines={1} className={styles.place}>
              {place.join(' · ')}
            </CustomText>
          )}
          {badges && badges.length > 0 && (
            <span className={styles.badges}>
              {badges.map((badge) => (
                <span key={badge}>{badge}</span>
              ))}
            </span>
          )}
        </span>
        <RowFigures>
          {priceText && (
            <CustomText tabular className={styles.price}>
              {priceText}
            </CustomText>
          )}
          <CustomText tabular className={styles.change} data-fall={mover.changePct < 0 || undefined}>
            {changeText}
          </CustomText>
        </RowFigures>
      </RowBody>
    </Pressable>
  );
});

/** Rows that reach from edge to edge of the card that they stand in. */
export const CardRows = ({ children, testID }: { children: ReactNode; testID?: string }) => (
  <div className={styles.cardRows} data-testid={testID}>
    {children}
  </div>
);

interface SkeletonProps {
  count?: number;
  /** False inside a `SkeletonGroup`, which tells screen readers that it is loading. */
  grouped?: boolean;
}

export function MoverRowsSkeleton({ count = 6, grouped = true }: SkeletonProps) {
  // The position can serve as key because these rows hold no state and never change places.
  const rows = Array.from({ length: count }, (_, place) => (
    <div key={place} className={styles.row}>
      <SkeletonBar width={40} height={56} />
      <RowBody>
        <span className={styles.texts}>
          <SkeletonLine className={styles.name} width="60%" />
          <SkeletonLine className={styles.place} width="40%" />
        </span>
        <RowFigures>
          <SkeletonLine className={styles.price} width={56} />
          <SkeletonLine className={styles.change} width={84} />
        </RowFigures>
      </RowBody>
    </div>
  ));
  return grouped ? <SkeletonGroup>{rows}</SkeletonGroup> : rows;
}
