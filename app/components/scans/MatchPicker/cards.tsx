/*
 * Draws the rows of the picker: the search results, which show how often each was added where
 * cards are added, and the card that is chosen now. Both kinds share one summary of picture, name,
 * set and number, and one button for the details. A result whose item isn't there yet shows a
 * skeleton in the same layout. The rows keep no state of their own; picking, removing and opening
 * go out through callbacks.
 */
import { memo } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import styles from './MatchPicker.module.css';

/**
 * Carries its own texts, so that the card can still be named when the catalogue gives no item for
 * its id.
 */
export interface PickedCard {
  readonly id: string;
  readonly name: string;
  readonly setName: string;
  readonly number: string;
}

type Described = { name: string; setName?: string | null; number?: string | null };

/**
 * Drops null, undefined, false and empty texts, so that joining leaves no stray separators: a set
 * "Base" without a number gives "Base", not "Base · ".
 */
const filled = (...parts: (string | null | undefined | false)[]) => parts.filter(Boolean) as string[];

const Summary = ({ name, setName, number, image }: Described & { image: string | null }) => (
  <>
    <CachedImage uri={image} className={styles.picture} />
    <span className={styles.texts}>
      <CustomText dir="auto" numberOfLines={1} className={styles.name}>
        {name}
      </CustomText>
      <CustomText dir="auto" variant="caption" numberOfLines={1} className={styles.subtle}>
        {filled(setName, number).join(' · ')}
      </CustomText>
    </span>
  </>
);

function DetailsButton({ name, onPress }: { name: string; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <IconButton
      icon="chevron-right"
      accessibilityLabel={t('screens:centering.match.viewDetailsA11y', { name })}
      className={styles.details}
      onPress={onPress}
    />
  );
}

interface ResultProps {
  /**
   * Undefined while the row's data is missing; the row then shows a skeleton.
   */
  item: CatalogItem | undefined;
  /** Undefined where cards aren't added but chosen. */
  added?: number;
  onPick: () => void;
  onOpen: () => void;
}

export const ResultRow = memo(function ResultRow({ item, added, onPick, onOpen }: ResultProps) {
  const { t } = useTranslation();
  // Stands after the hook, since hooks must run in the same order on each render and the item may
  // arrive later in this same row.
  if (!item) return <PendingRow />;
  const { name, setName, number } = item;
  // Both undefined and 0 give an empty text, which is dropped from the label, so the count is read
  // out from the first copy on.
  const count = added ? t('screens:scanner.binderAdded', { count: added }) : '';
  return (
    <div className={styles.row} data-added={added ? '' : undefined}>
      <Pressable
        accessibilityLabel={filled(name, setName, number, count).join(', ')}
        aria-description={added === undefined ? undefined : t('screens:scanner.addCards.addHint')}
        className={styles.pick}
        onPress={onPick}
      >
        <Summary name={name} setName={setName} number={number} image={imageUrl(item, 'thumb')} />
        {added !== undefined && <AddStatus count={added} />}
      </Pressable>
      <DetailsButton name={name} onPress={onOpen} />
    </div>
  );
});

/**
 * For 0 it shows a plus, for 1 a check with a plain word, and from 2 on the check with the number
 * of times. The caller leaves it out entirely where cards are chosen rather than added.
 */
function AddStatus({ count }: { count: number }) {
  const { t } = useTranslation();
  if (count === 0) return <MaterialDesignIcons name="plus-circle-outline" color="var(--primary-text)" />;
  return (
    <span className={styles.badge}>
      <MaterialDesignIcons name="check" size={16} />
      {count === 1
        ? t('screens:scanner.addCards.added')
        : t('screens:scanner.addCards.addedTimes', { times: count })}
    </span>
  );
}

/**
 * Has no pressable parts, so nothing can be picked or opened before the item is known.
 */
const PendingRow = () => (
  <div className={styles.row}>
    <div className={styles.pick}>
      <SkeletonBar width={32} height={44} />
      <span className={styles.texts}>
        <SkeletonLine width={140} />
        <SkeletonLine width={90} />
      </span>
    </div>
  </div>
);

interface CurrentProps {
  card: PickedCard;
  onRemove: () => void;
  onOpen: (cardId: string) => void;
}

/** The card that is chosen now. The catalogue may not know it any more. */
export function CurrentCard({ card, onRemove, onOpen }: CurrentProps) {
  const { t } = useTranslation();
  // The name, set and number come from the card itself. The looked-up item serves the picture and
  // decides whether the details can be opened; removing works without it.
  const { item } = useItem(card.id);
  return (
    <div className={styles.current}>
      <div className={styles.pick}>
        <Summary {...card} image={imageUrl(item, 'thumb')} />
      </div>
      <Pressable className={styles.remove} onPress={onRemove}>
        <MaterialDesignIcons name="link-off" size={18} />
        {t('screens:centering.match.remove')}
      </Pressable>
      {item && <DetailsButton name={card.name} onPress={() => onOpen(card.id)} />}
    </div>
  );
}
