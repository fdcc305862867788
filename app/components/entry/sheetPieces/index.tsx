/*
 * Lays out parts that a sheet about one card is put together from: the list that cards go to, the
 * card itself, and the closing pair of buttons. The components decide nothing about saving: what
 * they show comes in as props, and presses go straight to the caller's handlers. Only their fixed
 * texts are looked up here, through `useTranslation`. The stepper is passed on from its own file,
 * so that sheets can import it from the same place.
 */
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { isSealed } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import styles from './sheetPieces.module.css';

export { QuantityStepper } from './QuantityStepper';

/** Classes for what sheets lay out themselves: their content, title row, labelled blocks and small notes. */
export const sheetStyles = {
  content: styles.content,
  titleRow: styles.titleRow,
  title: styles.title,
  section: styles.section,
  label: styles.label,
  hint: styles.hint,
};

interface PillProps {
  /** The name of the list that the cards go to. */
  name: string;
  onPress: () => void;
  a11yLabel: string;
  testID?: string;
}

/**
 * The list's name is held to one line, and the label for screen readers is the caller's, not put
 * together from the two texts shown.
 */
export function AddingToPill({ name, onPress, a11yLabel, testID }: PillProps) {
  const { t } = useTranslation();
  return (
    <Pressable onPress={onPress} accessibilityLabel={a11yLabel} testID={testID} className={styles.pill}>
      <span className={styles.pillTexts}>
        <CustomText numberOfLines={1} className={styles.pillLabel}>
          {t('components.collectionContainer.addingTo')}
        </CustomText>
        <CustomText numberOfLines={1} className={styles.pillName}>
          {name}
        </CustomText>
      </span>
      <MaterialDesignIcons name="chevron-down" size={18} />
    </Pressable>
  );
}

type Tile = Pick<CatalogItem, 'name' | 'number' | 'setName' | 'productType' | 'image'>;

/** The card that a sheet is about. */
export function ItemTile({ item }: { item: Tile }) {
  const picture = imageUrl(item, 'thumb');
  // Missing parts are dropped before joining, so no separator is left hanging: number "12" in set
  // "Base" gives "12 · Base", a sealed product just "Base". With neither, the line isn't rendered.
  const meta = [isSealed(item) ? null : item.number, item.setName].filter(Boolean);
  return (
    <div className={styles.tile}>
      {picture && (
        <div className={styles.thumb}>
          <CachedImage uri={picture} />
        </div>
      )}
      <div className={styles.tileText}>
        <CustomText as="p" numberOfLines={2} className={styles.tileName}>
          {item.name}
        </CustomText>
        {meta.length > 0 && (
          <CustomText as="p" variant="bodySmall" numberOfLines={2} className={styles.tileMeta}>
            {meta.join(' · ')}
          </CustomText>
        )}
      </div>
    </div>
  );
}

interface ActionsProps {
  onCancel: () => void;
  onSave: () => void;
  /**
   * Left out, Save can be pressed. Cancel is never disabled here.
   */
  saveDisabled?: boolean;
  cancelTestID?: string;
  saveTestID?: string;
}

/**
 * Neither handler's result is used, so a sheet that must stay open after a refused save has to see
 * to that in `onSave`.
 */
export function SheetActions({ onCancel, onSave, saveDisabled, cancelTestID, saveTestID }: ActionsProps) {
  const { t } = useTranslation();
  return (
    <ActionRow className={styles.actions}>
      <Button mode="outlined" onPress={onCancel} testID={cancelTestID}>
        {t('buttons.cancel')}
      </Button>
      <Button mode="contained" onPress={onSave} disabled={saveDisabled} testID={saveTestID}>
        {t('buttons.save')}
      </Button>
    </ActionRow>
  );
}
