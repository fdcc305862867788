import { useEffect, useRef, useState, type ReactNode } from 'react';
import { fetchInTurn, isMoving } from '@platform/spareTime';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import styles from './picture.module.css';
import { imagePlaceholderFill, type CardRowView } from './rowView';

interface Props {
  card: CardRowView;
  image: string | null;
  width: number;
  height: number;
  /** Stands in the picture's place until that is there. */
  text?: string;
  rank?: number;
  /** Says that the item is a sealed product. */
  sealedLabel?: string;
  /** The picture is too small for badges of the usual size. */
  compact?: boolean;
  children?: ReactNode;
}

/** An item's picture with its badges. Hidden from screen readers, since the cell's label tells all of it. */
export function CardPicture({
  card,
  image,
  width,
  height,
  text,
  rank,
  sealedLabel,
  compact,
  children,
}: Props) {
  const place = useRef<HTMLDivElement>(null);
  // A list at rest has time for its pictures; in one that moves they wait for their turn.
  const [waits, setWaits] = useState(isMoving);
  const [fetched, setFetched] = useState<string>();
  useEffect(() => {
    if (!image || !waits) return;
    return fetchInTurn(place.current!, image, (isThere) => {
      setWaits(false);
      if (isThere) setFetched(image);
    });
  }, [image, waits]);

  const [failed, setFailed] = useState<string>();
  const expected = image === failed ? null : image;
  const lacksPicture = card.missing || (card.hydrated && !expected);
  return (
    <div
      ref={place}
      aria-hidden
      className={styles.picture}
      data-pending={(!card.hydrated && !card.missing) || undefined}
      style={{ inlineSize: width, blockSize: height }}
    >
      {image && !waits && (
        <CachedImage
          uri={image}
          isLoaded={image === fetched}
          onError={() => setFailed(image)}
          className={styles.image}
        />
      )}
      <div
        dir="auto"
        className={styles.placeholder}
        data-lacking={lacksPicture || undefined}
        style={{ backgroundColor: imagePlaceholderFill(card, expected) }}
      >
        {text ?? (lacksPicture && <MaterialDesignIcons name="image-outline" size={20} />)}
      </div>
      {rank !== undefined && <RankBadge rank={rank} compact={compact} />}
      {card.isSealed && sealedLabel && <span className={styles.sealed}>{sealedLabel}</span>}
      {children}
    </div>
  );
}

/** In the corner of a picture. */
export const RankBadge = ({ rank, compact }: { rank: number; compact?: boolean }) => (
  <span aria-hidden className={styles.rank} data-compact={compact || undefined}>
    #{rank}
  </span>
);

/** The user owns the card. */
export const CollectionCheck = () => (
  <span aria-hidden className={styles.corner}>
    <MaterialDesignIcons name="check-circle" size={18} color="var(--success)" />
  </span>
);

export const SelectionMark = ({ isSelected, size = 22 }: { isSelected: boolean; size?: number }) => (
  <MaterialDesignIcons
    name={isSelected ? 'check-circle' : 'checkbox-blank-circle-outline'}
    size={size}
    color={isSelected ? 'var(--primary)' : undefined}
  />
);

/** How a picture shows that its card is selected, or can be. */
export const PictureSelection = ({ isSelected }: { isSelected: boolean }) => (
  <>
    {isSelected && <span className={styles.tint} />}
    <span className={styles.corner}>
      <SelectionMark isSelected={isSelected} />
    </span>
  </>
);
