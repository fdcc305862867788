/*
 * Draws one candidate with its picture, name, number, set and worth, ending in a button for the
 * details or, once picked, a check mark. The item is looked up by its id, and without one the row
 * draws nothing. The worth is the card's usual value or, with pricing, that of a scan row made
 * from the caller's defaults and options. Which card is picked is the caller's state; the row only
 * reports taps.
 */
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import { useAnyValuesVersion, usePeekItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { getValueConvertedWithSymbol } from '@app/lib/prices/cardValues';
import {
  getScanRowValueConvertedWithSymbol,
  pendingScanRow,
  type ScanAddOptions,
  type ScanDefaults,
} from '@app/lib/scanList';
import styles from './MultiMatchChooser.module.css';

/**
 * Both parts are needed to make a scan row from a card, so they are passed as one or not at all.
 */
export interface ChooserPricing {
  readonly defaults: ScanDefaults;
  readonly options: ScanAddOptions;
}

/** The worth that the card would have in the list. */
function valueOf(item: CatalogItem, pricing: ChooserPricing | undefined): string | null {
  const cardId = String(item.id);
  if (!pricing) return getValueConvertedWithSymbol(cardId);
  // The row is made only to ask for its value, and is dropped afterwards.
  const row = pendingScanRow(cardId, item, pricing.defaults, pricing.options);
  // A graded row without a value shows "?", so that the gap is seen. An ungraded one gives null,
  // which leaves the price out of both the row and its label.
  return getScanRowValueConvertedWithSymbol(row) ?? (row.grade ? '?' : null);
}

interface Props {
  cardId: string;
  /**
   * Also told to screen readers, as the pressed state of the row.
   */
  isPicked: boolean;
  pricing?: ChooserPricing;
  onSelect: () => void;
  onOpenCard: () => void;
}

export function ChooserRow({ cardId, isPicked, pricing, onSelect, onOpenCard }: Props) {
  const { t } = useTranslation();
  const item = usePeekItem(cardId);
  // The result isn't used. The call renders the row again when values change, since valueOf reads
  // them through plain functions that React doesn't follow.
  useAnyValuesVersion();
  // Must stay below the hooks, which have to run on each render whether or not the item is there.
  if (!item) return null;
  const { name, number, setName, setReleaseDate, setType } = item;
  const value = valueOf(item, pricing);
  // A missing or empty number stays as it is, so no lone "#" shows.
  const shownNumber = number && `#${number}`;
  const set = setName && formatSetNameWithYear({ name: setName, releaseDate: setReleaseDate, setType });
  // Name and number are joined by a space, then the set and the value by commas, and missing parts
  // drop out. A card "A" with number "4", no set and a value of "$2" is read as "A #4, $2".
  const label = [[name, shownNumber].filter(Boolean).join(' '), set, value].filter(Boolean).join(', ');
  return (
    <div className={styles.row} data-picked={isPicked ? '' : undefined}>
      <Pressable
        aria-pressed={isPicked}
        accessibilityLabel={label}
        className={styles.pick}
        onPress={onSelect}
      >
        <CachedImage uri={imageUrl(item, 'thumb')} className={styles.picture} />
        <RowBody>
          <span>
            <CustomText dir="auto" numberOfLines={2}>
              <strong>{name}</strong> <span className={styles.subtle}>{shownNumber}</span>
            </CustomText>
            <CustomText dir="auto" variant="bodySmall" numberOfLines={2} className={styles.subtle}>
              {set}
            </CustomText>
          </span>
          {value && (
            <CustomText tabular className={styles.value}>
              {value}
            </CustomText>
          )}
        </RowBody>
      </Pressable>
      {isPicked ? (
        <span className={styles.end}>
          <MaterialDesignIcons name="check-circle" color="var(--primary-text)" />
        </span>
      ) : (
        <IconButton
          icon="information-outline"
          size={20}
          accessibilityLabel={t('components.multiMatchModal.viewCardA11y', { name })}
          className={styles.end}
          onPress={onOpenCard}
        />
      )}
    </div>
  );
}
