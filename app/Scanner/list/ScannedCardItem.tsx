/*
 * Draws one scanned card as a row: picture, name, set and value, with pills for variant, condition
 * or grade, language and quantity. A row looks itself up in the scan list by id, and the pills
 * write changes through the scan list's actions with that id, so the new values come back down as
 * props from the lookup. Catalog data arrives separately and may be absent, in which case
 * placeholders stand in. In select mode a tap toggles the row, while swiping and the pills are
 * switched off.
 */
import { memo, useState } from 'react';
import { SelectionMark } from '@app/components/cards/CardPicture';
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import { languageName, languageShort } from '@app/components/catalog/CardLanguage';
import { conditionNameKey } from '@app/components/catalog/Condition';
import { ConditionMenu, LanguageMenu } from '@app/components/scans/ScanOptionMenu';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { SwipeRow } from '@app/components/ui/SwipeRow';
import { CustomText } from '@app/components/ui/Text';
import { useBulkSelectActions, useBulkSelectMode, useCardSelected } from '@app/lib/bulkSelect';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradeApplies, gradeShortLabel } from '@app/lib/catalog/grading';
import { useAnyValuesVersion, usePeekItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { pickerLanguages, shownLanguage, storedLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies, toItemId } from '@app/lib/catalog/regions';
import { getVariantLabel, getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import {
  getScanRowValueConvertedWithSymbol,
  MOST_BY_TAPS,
  noteLastGrade,
  useScanDefaults,
  useScanListActions,
  useScanListData,
} from '@app/lib/scanList';
import { scanRowQuantity, type ScanRow } from '@app/lib/scanList/scanRow';
import { shownCondition } from '@app/lib/userData/fields';
import { useOpenCard } from '../useOpenCard';
import { QtyInputModal } from './QtyInputModal';
import styles from './ScannedCardItem.module.css';

/**
 * The list that draws these rows is given this number as its fixed row height, so the row's
 * styling has to agree with it.
 */
export const ROW_HEIGHT = 66;

/** One row of the scan list. */
export const ScannedCardItem = memo(function ScannedCardItem({ id }: { id: number }) {
  const row = useScanListData(({ scanListData }) => scanListData[id]);
  const { deleteById } = useScanListActions();
  const isSelecting = useBulkSelectMode();
  // An id without a row draws nothing, which covers a row that is deleted while its id is still
  // being rendered.
  if (!row) return null;
  // A swipe to either side deletes the row with no question first; the side only decides how the
  // uncovered background is marked.
  return (
    <SwipeRow
      disabled={isSelecting}
      onSwipe={() => deleteById(id)}
      behind={(side) => (
        <div className={styles.gone} data-side={side < 0 ? 'left' : 'right'}>
          <MaterialDesignIcons name="trash-can-outline" size={26} />
        </div>
      )}
    >
      <Row row={row} isSelecting={isSelecting} />
    </SwipeRow>
  );
});

function Row({ row, isSelecting }: { row: ScanRow; isSelecting: boolean }) {
  const { t } = useTranslation();
  const item = usePeekItem(row.cardId);
  // The result is not used. The price below comes from a plain function, not from a hook, so this
  // call is what makes the row render again when values change.
  useAnyValuesVersion();
  const openCard = useOpenCard();
  const selection = useBulkSelectActions();
  // The selection works with string keys while the scan list uses numbers, so row 7 is '7' there.
  // SheetHead turns the keys back into numbers.
  const key = String(row.id);
  const isSelected = useCardSelected(key);
  // Outside select mode a long press starts it with this row already selected; inside, it does the
  // same as a tap.
  const longPress = useLongPress(() =>
    isSelecting ? selection.toggleCard(key) : selection.enterSelectModeWithCard(key),
  );

  // The order of the cases matters: selecting works even for a row whose card data is absent, and
  // only opening the card needs the item.
  function press() {
    if (isSelecting) selection.toggleCard(key);
    else if (item) openCard(row.cardId);
    else notify({ messageKey: 'screens:card.cardNotFound' });
  }

  // A card id that yields no item id is reported as not found, while any other missing item is
  // taken to be still loading.
  const waiting = toItemId(row.cardId) === null ? t('screens:card.cardNotFound') : t('common.loading');
  const name = item?.name ?? waiting;
  // There are three outcomes: no item gives no value, an item without a price gives a dash, and
  // otherwise the formatted price is shown. The accessibility label leaves the dash out, so it
  // reads "name, set" instead of ending in a dash.
  const value = item && (getScanRowValueConvertedWithSymbol(row) ?? '—');
  return (
    <div className={styles.row}>
      <Pressable
        {...longPress}
        role={isSelecting ? 'checkbox' : undefined}
        aria-checked={isSelecting ? isSelected : undefined}
        accessibilityLabel={[name, item?.setName, value === '—' ? null : value].filter(Boolean).join(', ')}
        aria-description={isSelecting ? undefined : t('components.bottomSheetCards.rowHint')}
        className={styles.card}
        onPress={press}
      >
        <CachedImage uri={imageUrl(item, 'thumb')} className={styles.picture} />
        <span className={styles.texts}>
          <CustomText dir="auto" numberOfLines={1} className={styles.name}>
            {name}
          </CustomText>
          <CustomText dir="auto" numberOfLines={1} className={styles.set}>
            {item?.setName}
          </CustomText>
          <CustomText tabular className={styles.value}>
            {value}
          </CustomText>
        </span>
      </Pressable>
      <div className={styles.pills}>
        <VariantPill row={row} item={item} disabled={isSelecting} />
        {item && conditionApplies(item) ? (
          <ConditionPill row={row} item={item} disabled={isSelecting} />
        ) : (
          <span />
        )}
        {item ? <LanguagePill row={row} item={item} disabled={isSelecting} /> : <span />}
        <QtyPill row={row} disabled={isSelecting} />
      </div>
      {isSelecting && <SelectionMark isSelected={isSelected} size={24} />}
    </div>
  );
}

interface PillProps {
  row: ScanRow;
  item: CatalogItem;
  disabled: boolean;
}

/**
 * The class comes after the spread, so a className passed in by a caller is overridden.
 */
const Pill = (props: PressableProps) => <Pressable {...props} className={styles.pill} />;

function VariantPill({ row, item, disabled }: Omit<PillProps, 'item'> & { item: CatalogItem | undefined }) {
  const { t } = useTranslation();
  const { incrementVariant } = useScanListActions();
  const hasChoice = (item?.variants.length ?? 0) > 1;
  // An empty span fills the slot, so the pills after it keep their places among the siblings. A
  // single variant is still shown, but its pill is disabled and marked as fixed.
  if (!item || !row.variant) return <span />;
  const variant = getVariantLabel(row.variant);
  return (
    <Pill
      accessibilityLabel={t('a11y.variant', { variant })}
      aria-description={hasChoice && !disabled ? t('a11y.doubleTapToChange') : undefined}
      disabled={disabled || !hasChoice}
      data-fixed={hasChoice ? undefined : ''}
      onPress={() => incrementVariant(row.id)}
    >
      <CustomText numberOfLines={1}>{getVariantShortLabel(row.variant)}</CustomText>
    </Pill>
  );
}

function ConditionPill({ row, item, disabled }: PillProps) {
  const { t } = useTranslation();
  const { setCondition, setGrade } = useScanListActions();
  const { lastGrade } = useScanDefaults();
  const condition = shownCondition(row.condition);
  // The grade wins over the condition: a graded row shows its grade on the pill, and no condition
  // is marked as selected in the menu.
  const label = row.grade
    ? t('components.grading.entry.gradeA11y', { grade: gradeA11yLabel(row.grade) })
    : t('components.bottomSheetCards.conditionPillA11y', { condition: t(conditionNameKey(condition)) });
  return (
    <ConditionMenu
      selected={row.grade ? null : condition}
      onSelect={(picked) => setCondition(row.id, picked)}
      grade={
        gradeApplies(item)
          ? {
              current: row.grade ?? null,
              shortcut: lastGrade,
              onPick(grade) {
                setGrade(row.id, grade);
                // Besides changing this row, the picked grade is noted for the shortcut that the
                // menu offers, so the same grade is quick to give to the next card.
                noteLastGrade(grade);
              },
            }
          : undefined
      }
      anchor={({ expanded, onOpen }) => (
        <Pill
          accessibilityLabel={label}
          aria-haspopup="menu"
          aria-expanded={expanded}
          disabled={disabled}
          onPress={onOpen}
        >
          <CustomText numberOfLines={1}>{row.grade ? gradeShortLabel(row.grade) : condition}</CustomText>
        </Pill>
      )}
    />
  );
}

function LanguagePill({ row, item, disabled }: PillProps) {
  const { t } = useTranslation();
  const { setLanguage } = useScanListActions();
  const languages = categoryLanguages(item.categoryId);
  const options = pickerLanguages(item, languages, row.language);
  const shown = shownLanguage(languages, row.language);
  // No language to show means no pill, just the empty slot. Hooks have to stay above this return,
  // because React needs the same hooks on every render.
  if (shown === null) return <span />;
  // A menu needs at least two options. With one, the pill only informs: it is disabled and marked
  // as fixed.
  const hasChoice = options.length > 1;
  // The menu deals in shown codes, so a pick goes through storedLanguage before it is saved.
  // Saving the code directly would skip the counterpart of shownLanguage above.
  return (
    <LanguageMenu
      options={options}
      categoryLanguages={languages}
      item={item}
      selected={shown}
      onSelect={(code) => setLanguage(row.id, storedLanguage(languages, code))}
      anchor={({ expanded, onOpen }) => (
        <Pill
          accessibilityLabel={t('components.bottomSheetCards.languagePillA11y', {
            language: languageName(t, shown),
          })}
          aria-haspopup="menu"
          aria-expanded={expanded}
          disabled={disabled || !hasChoice}
          data-fixed={hasChoice ? undefined : ''}
          onPress={onOpen}
        >
          {languageShort(shown)}
        </Pill>
      )}
    />
  );
}

function QtyPill({ row, disabled }: Omit<PillProps, 'item'>) {
  const { t } = useTranslation();
  const { incrementQty, setQty } = useScanListActions();
  const [isAsking, setAsking] = useState(false);
  const qty = scanRowQuantity(row);
  // A long press opens the dialog at any quantity. A tap adds one copy up to and including
  // MOST_BY_TAPS; above that it opens the dialog too, since larger numbers are quicker to type
  // than to tap. While the pill is disabled there is no long-press handler at all.
  const longPress = useLongPress(disabled ? undefined : () => setAsking(true));
  return (
    <>
      <Pill
        {...longPress}
        accessibilityLabel={t('a11y.quantity', { qty })}
        aria-description={disabled ? undefined : t('a11y.quantityHint')}
        disabled={disabled}
        onPress={() => (qty > MOST_BY_TAPS ? setAsking(true) : incrementQty(row.id))}
      >
        {t('components.bottomSheetCards.qty', { qty })}
      </Pill>
      <QtyInputModal
        visible={isAsking}
        initialQty={qty}
        onDismiss={() => setAsking(false)}
        onSubmit={(picked) => setQty(row.id, picked)}
      />
    </>
  );
}
