/*
 * Decides which rows can be corrected and shows them: the rows of the last binder batch as a
 * strip, or else the newest row as a card that can be swiped away. The choice comes from the scan
 * list's ids and lastBatchIds, together with local state that remembers the highest id seen. The
 * same row or batch then goes to ScanControlsRow, which makes the edits, while rescanning and
 * deleting are started here. Strip and card can't appear together, since the card needs an empty
 * batch.
 */
import { useState } from 'react';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { SwipeRow } from '@app/components/ui/SwipeRow';
import { CustomText } from '@app/components/ui/Text';
import { SCANNER_MODE } from '@app/config/scannerSettings';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { useAnyValuesVersion, usePeekItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { peekItem } from '@app/lib/catalog/itemCache';
import { languageApplies } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantLabel, getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import {
  getScanRowValue,
  getScanRowValueConvertedWithSymbol,
  useScanListActions,
  useScanListData,
} from '@app/lib/scanList';
import { getBulkLanguageOptions } from '@app/lib/scanList/scanListBulkEdits';
import type { ScanRow } from '@app/lib/scanList/scanRow';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppState } from '@app/store/useAppState';
import { batchSummary } from '../binder/batchSummary';
import { BinderStrip } from '../binder/BinderStrip';
import { useOpenCard } from '../useOpenCard';
import styles from './LastScannedCard.module.css';
import { ScanControlsRow, type ScanControlsBatch } from './ScanControlsRow';

const SEALED = 2;
const NO_IDS: readonly number[] = [];

interface Props {
  /** The camera is to look at its cards as if it had never seen them. */
  onForget: () => void;
}

/**
 * Above the camera's lower edge: the card that was scanned last, or the binder page, and what can be corrected in it.
 * What was in the list when the app started isn't shown.
 */
export function LastScannedCard({ onForget }: Props) {
  const list = useScanListActions();
  const { resetBatterySaverTimer } = useCameraHostContext();
  const isBinder = useScannerSettings().mode === SCANNER_MODE.binder;
  // An empty list has no first id, so -1 is looked up instead and no row is expected to answer to
  // it.
  const newest = useScanListData(({ scanListIds, scanListData }) => scanListData[scanListIds[0] ?? -1]);
  const lastBatchIds = useScanListData((data) => data.lastBatchIds);
  // The other modes correct one card at a time, also the last one of a page.
  const batchIds = isBinder ? lastBatchIds : NO_IDS;
  // Ids only ever grow, so a higher one is a new scan.
  const highest = useScanListData(({ scanListIds }) => Math.max(0, ...scanListIds));
  // The mark starts at the highest id present on mount: with ids 3, 7 and 5 it is 7, so the card
  // stays hidden until an id of 8 or more arrives.
  const [seen, setSeen] = useState({ highest, isShown: false, isOfBinder: false });
  // State is set while rendering, so React renders again at once with the new mark. That makes
  // this condition false and ends the loop. isOfBinder notes whether the row came as a single card
  // in binder mode, with no batch open.
  if (highest > seen.highest)
    setSeen({ highest, isShown: true, isOfBinder: isBinder && batchIds.length === 0 });
  // The highest id is kept, so the card comes back only for a newer scan and not for the one just
  // hidden.
  const hide = () => setSeen({ ...seen, isShown: false });

  // Over a binder page only what was added to it since stands, and not the last card of another mode.
  const isLast = seen.isShown && batchIds.length === 0 && (!isBinder || seen.isOfBinder);
  const row = isLast ? newest : undefined;
  const item = usePeekItem(row?.cardId);
  const page = useBinderPage(batchIds);

  function rescan() {
    resetBatterySaverTimer();
    // The page goes first. If neither exists, because every row of the batch was deleted, only the
    // timer and the local state change.
    if (page) list.rescanLastBatch(onForget);
    else if (row) list.rescanById(row.id, onForget);
    hide();
  }

  return (
    <div className={styles.stack}>
      {page && (
        <BinderStrip
          rows={page.rows}
          totalText={page.totalText}
          onHide={() => {
            resetBatterySaverTimer();
            hide();
            // The strip depends on lastBatchIds and not on the local state, so hide() alone would
            // leave it standing.
            list.endBatch();
          }}
        />
      )}
      {row && item && (
        <Spotlight
          key={row.id}
          row={row}
          item={item}
          onGone={(isDeleted) => {
            resetBatterySaverTimer();
            // Hidden before the row is deleted, because the next older row then becomes the newest
            // and would otherwise take its place on the screen.
            hide();
            list.endBatch();
            if (isDeleted) list.deleteById(row.id);
          }}
        />
      )}
      <ScanControlsRow
        row={row}
        item={item ?? (page && peekItem(page.rows[0]?.cardId))}
        batch={page?.batch}
        rawOnly={isBinder && !row}
        onRescan={rescan}
      />
    </div>
  );
}

interface BinderPage {
  rows: readonly ScanRow[];
  totalText: string;
  batch: ScanControlsBatch;
}

function useBinderPage(ids: readonly number[]): BinderPage | undefined {
  const data = useScanListData(({ scanListData }) => scanListData);
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  useAnyValuesVersion();
  // Rows deleted since the scan drop out: of ids 4, 5 and 6 without a row 5, two rows remain. The
  // batch below still carries all three ids.
  const rows = ids.flatMap((id) => data[id] ?? []);
  if (rows.length === 0) return undefined;
  const summary = batchSummary(rows, peekItem, getScanRowValue);
  const items = rows.flatMap(({ cardId }) => peekItem(cardId) ?? []);
  // Cards without a language, and those not in the item cache, have no say here. Two cards of one
  // category and one of another give two entries, which is enough to lock the language control.
  const categories = items
    .filter((item) => languageApplies(item, categoryLanguages(item.categoryId)))
    .map(({ categoryId }) => categoryId);
  return {
    rows,
    totalText: formatConvertedPrice(summary.totalUsd, currency) ?? '—',
    batch: {
      ids,
      summary,
      categories: [...new Set(categories)],
      languages: getBulkLanguageOptions(data, ids, peekItem).map(({ code }) => code),
    },
  };
}

interface SpotlightProps {
  row: ScanRow;
  item: CatalogItem;
  onGone: (isDeleted: boolean) => void;
}

/**
 * Keyed by the row's id where it is used, so a new scan gets a fresh SwipeRow and doesn't inherit
 * a swipe that was under way.
 */
function Spotlight({ row, item, onGone }: SpotlightProps) {
  const { t } = useTranslation();
  const { incrementVariant } = useScanListActions();
  const openCard = useOpenCard();
  useAnyValuesVersion();
  const value = getScanRowValueConvertedWithSymbol(row);
  const variant = row.variant && getVariantLabel(row.variant);
  const hasChoice = item.variants.length > 1;
  // A null number is filtered out together with its separator: "12" and "Base" are shown as "12 ·
  // Base", a sealed product just as "Base".
  const number = item.productType === SEALED ? null : item.number;
  return (
    // A swipe to the left deletes the card from the scan list, one to the right only hides it here.
    <SwipeRow
      className={styles.spotlight}
      onSwipe={(side) => onGone(side < 0)}
      rightLabel={t('a11y.dismiss')}
      behind={(side) =>
        side < 0 && (
          <div className={styles.gone}>
            <MaterialDesignIcons name="trash-can-outline" size={26} />
          </div>
        )
      }
    >
      <div className={styles.card} data-testid="last-scanned">
        <Pressable
          accessibilityLabel={[item.name, item.setName, value].filter(Boolean).join(', ')}
          className={styles.open}
          onPress={() => openCard(row.cardId)}
        >
          <CachedImage uri={imageUrl(item, 'thumb')} className={styles.picture} />
          <span className={styles.texts}>
            <CustomText dir="auto" numberOfLines={2} minimumFontScale={0.8} className={styles.name}>
              {item.name}
            </CustomText>
            <CustomText dir="auto" numberOfLines={1} minimumFontScale={0.85} className={styles.set}>
              {[number, item.setName].filter(Boolean).join(' · ')}
            </CustomText>
          </span>
        </Pressable>
        <div className={styles.end}>
          <CustomText tabular className={styles.value} data-missing={value ? undefined : ''}>
            {value ?? '—'}
          </CustomText>
          {variant && (
            <Pressable
              disabled={!hasChoice}
              accessibilityLabel={t('a11y.variant', { variant })}
              aria-description={hasChoice ? t('a11y.doubleTapToChange') : undefined}
              className={styles.variant}
              onPress={() => incrementVariant(row.id)}
            >
              {getVariantShortLabel(row.variant!)}
            </Pressable>
          )}
        </div>
      </div>
    </SwipeRow>
  );
}
