import { useEffect, useState } from 'react';
import { ConditionChips, conditionApplies } from '@app/components/catalog/Condition';
import { LanguageSelect } from '@app/components/catalog/CardLanguage';
import { QuantityStepper, sheetStyles } from '@app/components/entry/sheetPieces';
import { MatchPickerModal, type PickResult } from '@app/components/scans/MatchPicker';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { BottomSheetCustom } from '@app/components/ui/BottomSheet';
import { Button } from '@app/components/ui/Button';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Chip } from '@app/components/ui/Chip';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { useAnyValuesVersion, usePeekItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { pickerLanguages } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { getScanRowValueConvertedWithSymbol, useScanListActions, useScanListData } from '@app/lib/scanList';
import { scanRowQuantity, type ScanRow } from '@app/lib/scanList/scanRow';
import { shownCondition } from '@app/lib/userData/fields';
import { useLiveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';
import { useNavigation } from '@react-navigation/core';
import { useOpenCard } from '../useOpenCard';
import styles from './BinderCardSheet.module.css';
import { binderEditorRow } from './binderEditor';

const close = () => binderEditorRow.set(null);

/** Corrects one card of the binder page. Every change takes effect at once. */
export function BinderCardSheet() {
  const { t } = useTranslation();
  const asked = useLiveValue(binderEditorRow);
  const row = useScanListData(({ scanListData, lastBatchIds }) =>
    asked !== null && lastBatchIds.includes(asked) ? scanListData[asked] : undefined,
  );
  const item = usePeekItem(row?.cardId);
  const isGone = asked !== null && !row;
  useEffect(() => {
    if (isGone) close();
  }, [isGone]);
  // Leaving the camera or binder mode ends the correction.
  useEffect(() => close, []);
  return (
    <BottomSheetCustom
      index={row && item ? 0 : -1}
      accessibilityLabel={t('components.bottomSheetCards.scannedCards')}
      onChange={(index) => index < 0 && close()}
      testID="binder-card"
    >
      {row && item && <Editor row={row} item={item} />}
    </BottomSheetCustom>
  );
}

function Editor({ row, item }: { row: ScanRow; item: CatalogItem }) {
  const { t } = useTranslation();
  const list = useScanListActions();
  const languages = categoryLanguages(item.categoryId);
  return (
    <div className={sheetStyles.content}>
      <Head row={row} item={item} />
      <WrongCard row={row} item={item} />
      {item.variants.length > 1 && (
        <div className={sheetStyles.section}>
          <CustomText className={sheetStyles.label}>{t('components.collectionEntry.variant')}</CustomText>
          <div className={styles.chips}>
            {item.variants.map((code) => (
              <Chip
                key={code}
                selected={code === row.variant}
                onPress={() => void list.setVariantMany([row.id], code)}
              >
                {getVariantLabel(code)}
              </Chip>
            ))}
          </div>
        </div>
      )}
      {conditionApplies(item) && (
        <ConditionChips
          header
          value={row.grade ? null : shownCondition(row.condition)}
          onChange={(condition) => list.setCondition(row.id, condition)}
        />
      )}
      <LanguageSelect
        options={pickerLanguages(item, languages, row.language)}
        categoryLanguages={languages}
        value={row.language ?? null}
        onChange={(language) => list.setLanguage(row.id, language)}
      />
      <div className={styles.line}>
        <CustomText className={sheetStyles.label}>{t('components.collectionEntry.quantity')}</CustomText>
        <QuantityStepper
          key={row.id}
          value={scanRowQuantity(row)}
          min={1}
          max={99}
          keepsEmptied
          onChange={(quantity) => list.setQty(row.id, quantity)}
        />
      </div>
      <div className={styles.line}>
        <Button textColor="var(--destructive-text)" onPress={() => list.deleteById(row.id)}>
          {t('buttons.delete')}
        </Button>
        <Button mode="contained" className={styles.done} onPress={close}>
          {t('buttons.done')}
        </Button>
      </div>
    </div>
  );
}

function Head({ row, item }: { row: ScanRow; item: CatalogItem }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const openCard = useOpenCard();
  useAnyValuesVersion();
  const { name, number, setName, setId } = item;
  const place = [number, setName].filter(Boolean).join(' · ');
  return (
    <div className={styles.head}>
      <CachedImage uri={imageUrl(item, 'grid')} className={styles.picture} />
      <div className={styles.texts}>
        <Pressable
          role="link"
          aria-description={t('screens:centering.match.openCard')}
          onPress={() => {
            close();
            openCard(row.cardId);
          }}
        >
          <CustomText as="h2" variant="title" dir="auto" numberOfLines={2}>
            {name}
          </CustomText>
        </Pressable>
        {setId === null ? (
          <CustomText dir="auto">{place}</CustomText>
        ) : (
          <Pressable
            role="link"
            aria-description={t('components.binderCardSheet.openSetHint')}
            className={styles.set}
            onPress={() => {
              close();
              navigate('Set', { setId });
            }}
          >
            <CustomText dir="auto" numberOfLines={1}>
              {place}
            </CustomText>
          </Pressable>
        )}
        <CustomText variant="section" tabular>
          {getScanRowValueConvertedWithSymbol(row) ?? '—'}
        </CustomText>
      </div>
    </div>
  );
}

function WrongCard({ row, item }: { row: ScanRow; item: CatalogItem }) {
  const { t } = useTranslation();
  const { deleteById, replaceCard } = useScanListActions();
  const openCard = useOpenCard();
  const [isPicking, setPicking] = useState(false);
  usePausedScanner(isPicking);

  async function take(result: PickResult) {
    setPicking(false);
    if (result.kind === 'remove') return deleteById(row.id);
    await ensureItems([result.cardId]).catch(recordErrorOnce);
    if (peekItem(result.cardId)) replaceCard(row.id, result.cardId);
    else notify({ messageKey: 'toasts:scanner.replaceFailed' }, 'error');
  }

  return (
    <>
      <Button compact className={styles.wrong} onPress={() => setPicking(true)}>
        {t('components.binderCardSheet.wrongCard')}
      </Button>
      <MatchPickerModal
        visible={isPicking}
        current={{ id: row.cardId, name: item.name, setName: item.setName ?? '', number: item.number ?? '' }}
        initialRegion={CATEGORY_REGION[item.categoryId]}
        initialQuery={item.name}
        onClose={() => setPicking(false)}
        onResult={(result) => void take(result)}
        onOpenCard={openCard}
      />
    </>
  );
}
