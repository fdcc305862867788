/** How many cards a collection has, and what they are worth. */
import type { ReactNode } from 'react';
import { AnimatedNumber } from '@app/components/ui/AnimatedNumber';
import { Divider, InfoContainer, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { formatConvertedPrice, formatLocaleNumber, getDecimalSeparator, useTranslation } from '@app/lib/i18n';
import type { ListValueStats } from '@app/lib/userData/joins';
import type { ListCounts } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';
import styles from './CollectionStats.module.css';
import { splitCounts } from './splitCounts';
import { HIDDEN_VALUE, ValueEye, ValueFade } from './ValueHiding';

export { CopyRarities } from './CopyRarities';
/**
 * Passed on from here, so that other folders can split counts without reaching into this one.
 */
export { splitCounts };

interface Props {
  /** The id of the list or user whose numbers these are. */
  id: string;
  /**
   * Holds sealed products as well as cards; they are taken apart before anything is shown.
   */
  counts: ListCounts;
  /**
   * Undefined until the values are known. The total then counts as 0, and no copy counts as
   * sealed.
   */
  values: ListValueStats | undefined;
  loading: boolean;
  /** On a dark band over a picture, instead of a card of its own. */
  overlay?: boolean;
  /**
   * Hides the value only; the three counts stay readable.
   */
  hidden?: boolean;
  /** Without it there is no eye that hides the value. */
  onToggleHidden?: () => void;
  /** Beside the value, where it has a card of its own. */
  change?: ReactNode;
}

/**
 * Prepares the numbers once, then hands the same look to the value and to each count, so that they
 * switch between skeleton and number together. Only the frame depends on the overlay flag.
 */
export function CollectionStats({
  id,
  counts,
  values,
  loading,
  overlay = false,
  hidden,
  onToggleHidden,
  change,
}: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Null when the amount can't be given in the user's currency, which is a different case from a
  // total of 0.
  const value = formatConvertedPrice(values?.totalValue ?? 0, currency);
  // The key changes with the list or the currency, as from "a:EUR" to "b:EUR", so numbers of
  // different subjects can be told apart from a changed number of the same one.
  const number = { decimalSeparator: getDecimalSeparator(), resetKey: `${id}:${currency?.code ?? ''}` };
  // With 5 copies of which 3 are sealed, this gives 2 cards and 3 sealed products.
  const { cards, uniqueCards, sealed } = splitCounts(counts, values);
  const look = { number, loading, tone: overlay ? 'media' : 'surface' } as const;
  // While loading, the row is kept for its skeleton. Afterwards a null value removes the row along
  // with the divider, and the counts stand alone.
  const hasValue = loading || value !== null;

  const content = (
    <>
      {hasValue && (
        <div className={styles.top}>
          <Value {...look} value={value ?? ''} hidden={hidden} onToggleHidden={onToggleHidden} />
          {change}
        </div>
      )}
      {hasValue && !overlay && <Divider className={styles.divider} />}
      <div data-same-size="" className={styles.counts}>
        <Count {...look} label={t('components.collectionHeader.totalCards')} count={cards} />
        <Count {...look} label={t('components.collectionHeader.uniqueCards')} count={uniqueCards} />
        <Count {...look} label={t('components.filterCardsModal.productSealed')} count={sealed} />
      </div>
    </>
  );
  // The group wraps the content only while loading. As the element type changes when loading ends,
  // React mounts the content anew, and nothing inside keeps state from the skeleton phase.
  const body = loading ? <SkeletonGroup className={styles.content}>{content}</SkeletonGroup> : content;
  return overlay ? (
    <div className={styles.overlay}>{body}</div>
  ) : (
    <InfoContainer className={styles.card}>{body}</InfoContainer>
  );
}

/**
 * What the value and the counts have in common, spread into each of them.
 */
interface Look {
  number: { decimalSeparator: string; resetKey: string };
  loading: boolean;
  tone: 'media' | 'surface';
}

interface ValueProps extends Look, Pick<Props, 'hidden' | 'onToggleHidden'> {
  /**
   * Already formatted. It may be empty while loading, when the skeleton is drawn instead.
   */
  value: string;
}

/**
 * Draws a skeleton, the dots or the number. The eye waits until loading is over, since before that
 * there is no value to hide.
 */
function Value({ value, hidden, onToggleHidden, number, loading, tone }: ValueProps) {
  const { t } = useTranslation();
  const label = t('components.collectionHeader.totalValue');
  // The spoken label has to follow the hidden flag too, or a screen reader would still read out
  // the amount that the dots cover.
  const spoken = hidden ? t('components.collectionHeader.valueHidden') : value;
  return (
    <div className={styles.value}>
      <div className={styles.valueLabel}>
        <CustomText variant="caption" aria-hidden>
          {label}
        </CustomText>
        {onToggleHidden && !loading && <ValueEye hidden={hidden} onToggle={onToggleHidden} />}
      </div>
      {loading ? (
        <SkeletonLine variant="display" width={132} tone={tone} />
      ) : (
        <ValueFade
          hidden={hidden}
          label={t('components.collectionHeader.countA11y', { label, value: spoken })}
        >
          {hidden ? (
            <CustomText variant="display">{HIDDEN_VALUE}</CustomText>
          ) : (
            <AnimatedNumber {...number} value={value} shrinkToFit variant="display" />
          )}
        </ValueFade>
      )}
    </div>
  );
}

/**
 * Once loaded, the number and its caption form one image with a single label, so a screen reader
 * hears them together. While loading it has neither role nor label, because the count isn't final.
 */
function Count({ label, count, number, loading, tone }: Look & { label: string; count: number }) {
  const { t } = useTranslation();
  const value = formatLocaleNumber(count);
  return (
    <div
      className={styles.count}
      role={loading ? undefined : 'img'}
      aria-label={loading ? undefined : t('components.collectionHeader.countA11y', { label, value })}
    >
      {loading ? (
        <SkeletonLine className={styles.number} width={36} tone={tone} />
      ) : (
        <AnimatedNumber {...number} value={value} className={styles.number} />
      )}
      <CustomText variant="caption" numberOfLines={1} minimumFontScale={0.7}>
        {label}
      </CustomText>
    </div>
  );
}
