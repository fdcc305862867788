/*
 * Shows and edits language, condition or grade, quantity and rescanning in a row of four pills. An
 * edit goes to the whole batch if there is one, else to the single row; without either, only the
 * defaults for later scans change. Each control works out its value from the same sources, the
 * batch's summary, the row or the defaults, and a batch whose rows differ is shown as mixed.
 * Quantity has no default and is locked for a batch. The row itself measures its labels and marks
 * itself as tight when one doesn't fit.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import { languageName, languageShort } from '@app/components/catalog/CardLanguage';
import { conditionNameKey } from '@app/components/catalog/Condition';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { ConditionMenu, LanguageMenu } from '@app/components/scans/ScanOptionMenu';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradeApplies, gradeShortLabel } from '@app/lib/catalog/grading';
import {
  defaultLanguage,
  pickerLanguages,
  shownLanguage,
  storedLanguage,
  type CardLanguage,
} from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { REGION_CODE, regionLabelKey } from '@app/lib/catalog/regionLabels';
import { conditionApplies, REGION_CATEGORY, regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import {
  MOST_BY_TAPS,
  setStickyCondition,
  setStickyGrade,
  setStickyLanguage,
  useScanDefaults,
  useScanListActions,
} from '@app/lib/scanList';
import { scanRowQuantity, type ScanRow } from '@app/lib/scanList/scanRow';
import { shownCondition } from '@app/lib/userData/fields';
import { useAppState } from '@app/store/useAppState';
import type { BatchSummary } from '../binder/batchSummary';
import { QtyInputModal } from '../list/QtyInputModal';
import { ControlPill } from './ControlPill';
import styles from './ScanControlsRow.module.css';

/** The rows of a binder page, which are corrected together. */
export interface ScanControlsBatch {
  readonly ids: readonly number[];
  readonly summary: BatchSummary;
  /**
   * Without repeats, and only of cards that a language applies to. More than one entry disables
   * the language pill.
   */
  readonly categories: readonly CategoryId[];
  readonly languages: readonly CardLanguage[];
}

interface Props {
  /** The card that was scanned last; without one, only what the next scans are taken to be can be set. */
  row?: ScanRow;
  /**
   * For a batch this is the card of its first row, which stands for the page where a category or a
   * grade is asked for.
   */
  item?: CatalogItem;
  batch?: ScanControlsBatch;
  /** Nobody keeps graded copies in a binder. */
  rawOnly?: boolean;
  onRescan: () => void;
}

/** Corrects the last scan. What is chosen here holds for the next scans too. */
export function ScanControlsRow(props: Props) {
  const row = useRef<HTMLDivElement>(null);
  // Measured after every render, since any of the labels may have changed.
  useLayoutEffect(() => {
    const element = row.current!;
    const observer = new ResizeObserver(() => fit(element));
    // A layout effect runs before the browser paints, so a label that is too long isn't seen cut
    // first. The observer takes care of later changes in width.
    fit(element);
    observer.observe(element);
    return () => observer.disconnect();
  });
  return (
    <div ref={row} className={styles.row} data-testid="scan-controls">
      <LanguageControl {...props} />
      <ConditionControl {...props} />
      <QtyControl {...props} />
      <RescanControl {...props} />
    </div>
  );
}

/** Where one of the labels would be cut, the last one is shown in short. */
function fit(row: HTMLElement) {
  // Cleared before measuring, so that the full labels are compared. Otherwise the mark, once set,
  // would stay even after the row had become wide enough.
  delete row.dataset.tight;
  const labels = [...row.querySelectorAll('button > span')];
  // A label that needs 58 pixels and has 50 sets the mark; one that needs exactly 50 doesn't.
  if (labels.some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)) row.dataset.tight = '';
}

function LanguageControl({ row, item, batch }: Props) {
  const { t } = useTranslation();
  const { setLanguage, setLanguageMany, setMenuHold } = useScanListActions();
  const sticky = useScanDefaults().languages;
  const region = useAppState(({ listReducer }) => listReducer.region);
  const isSeveral = (batch?.categories.length ?? 0) > 1;
  // The batch's only category wins, then the card's, then the region's. With nothing scanned yet,
  // the region therefore decides whose default language is shown and set.
  const category =
    batch?.categories.length === 1 ? batch.categories[0]! : (item?.categoryId ?? regionCategory(region));
  const languages = categoryLanguages(category);
  const summary = batch?.summary.language;
  const isMixed = summary?.kind === 'mixed';
  const stored = row ? row.language : sticky[category];
  // The pill is disabled with fewer than two options. On a mixed page a single one is enough,
  // since picking it still makes the rows agree.
  const options =
    batch?.languages ?? (row && item ? pickerLanguages(item, languages, stored) : (languages ?? []));
  const single = batch ? (summary?.kind === 'same' ? summary.value : null) : shownLanguage(languages, stored);
  const shown = isSeveral || isMixed ? null : single;
  // In this category a missing language is shown by the region's code and name instead of a dash.
  const isChinese = !isSeveral && !isMixed && shown === null && category === REGION_CATEGORY.zh;

  const mixed = t('components.scanControls.mixed');
  const name = isMixed
    ? mixed
    : shown !== null
      ? languageName(t, shown)
      : isChinese
        ? t(regionLabelKey('zh'))
        : null;
  const label = isMixed ? mixed : shown !== null ? languageShort(shown) : isChinese ? REGION_CODE.zh : '—';

  function pick(code: CardLanguage) {
    const toStore = storedLanguage(languages, code);
    // The batch gets the code as it was picked, while a single row and the default get the form
    // that storedLanguage makes of it for this category.
    if (batch) setLanguageMany(batch.ids, code);
    else if (row) setLanguage(row.id, toStore);
    // Kept for each category separately, so a choice made for one leaves the defaults of the
    // others as they were.
    setStickyLanguage(category, toStore);
  }

  return (
    <LanguageMenu
      options={options}
      categoryLanguages={languages}
      item={row && item}
      selected={shown}
      onSelect={pick}
      onHold={setMenuHold}
      anchor={(menu) => (
        <ControlPill
          menu={menu}
          label={label}
          filled={shown !== null && shown !== defaultLanguage(languages)}
          disabled={isSeveral || options.length < (isMixed ? 1 : 2)}
          accessibilityLabel={
            name === null
              ? t('components.cardLanguage.label')
              : t('components.bottomSheetCards.languagePillA11y', { language: name })
          }
        />
      )}
    />
  );
}

function ConditionControl({ row, item, batch, rawOnly }: Props) {
  const { t } = useTranslation();
  const { setCondition, setConditionMany, setGrade, setMenuHold } = useScanListActions();
  const defaults = useScanDefaults();
  const summary = batch?.summary.condition;
  // A batch answers through its summary. Without a card the control stays usable, so that the
  // default can be set before the first scan.
  const applies = summary ? summary.kind !== 'none' : !item || conditionApplies(item);
  const isMixed = summary?.kind === 'mixed';
  // A row's own grade counts even if it has none: an ungraded row shows its condition although a
  // default grade is set. The default is read only while there is no row.
  const grade = batch || rawOnly ? null : ((row ? row.grade : defaults.grade) ?? null);
  const single = row ? shownCondition(row.condition) : defaults.condition;
  // On a mixed page this falls back to the row's or default condition, which isMixed then keeps
  // out of the label, the selection and the fill mark.
  const condition = summary?.kind === 'same' ? summary.value : single;

  const mixed = t('components.scanControls.mixed');
  const spoken =
    grade && !isMixed
      ? t('components.grading.entry.gradeA11y', { grade: gradeA11yLabel(grade) })
      : t('components.bottomSheetCards.conditionPillA11y', {
          condition: isMixed ? mixed : t(conditionNameKey(condition)),
        });

  return (
    <ConditionMenu
      selected={isMixed || grade ? null : condition}
      onSelect={(picked) => {
        if (batch) setConditionMany(batch.ids, picked);
        else if (row) setCondition(row.id, picked);
        setStickyCondition(picked);
      }}
      grade={
        rawOnly || batch || (item && !gradeApplies(item))
          ? undefined
          : {
              current: grade,
              shortcut: defaults.lastGrade,
              onPick(picked) {
                if (row) setGrade(row.id, picked);
                setStickyGrade(picked);
              },
            }
      }
      onHold={setMenuHold}
      anchor={(menu) => (
        <ControlPill
          menu={menu}
          label={isMixed ? mixed : grade ? gradeShortLabel(grade) : condition}
          filled={applies && !isMixed && (grade !== null || condition !== 'NM')}
          disabled={!applies}
          accessibilityLabel={spoken}
        />
      )}
    />
  );
}

function QtyControl({ row, batch }: Props) {
  const { t } = useTranslation();
  const { incrementQty, setQty } = useScanListActions();
  const { resetBatterySaverTimer } = useCameraHostContext();
  /** The row that is asked for, which need not be the last one any more when the answer comes. */
  const [asked, setAsked] = useState<ScanRow>();
  // A long press asks for an exact number, but not for a batch, whose quantities can't be edited
  // here.
  const longPress = useLongPress(row && !batch ? () => setAsked(row) : undefined);
  const summary = batch?.summary.qty;
  const qty = summary ? (summary.kind === 'same' ? summary.value : '–') : row ? scanRowQuantity(row) : 1;
  return (
    <>
      <ControlPill
        {...longPress}
        icon={batch && 'lock'}
        label={t('components.bottomSheetCards.qty', { qty })}
        disabled={!row || batch !== undefined}
        accessibilityLabel={t('a11y.quantity', {
          qty: summary?.kind === 'mixed' ? t('components.scanControls.mixed') : qty,
        })}
        aria-description={batch ? undefined : t('a11y.quantityHint')}
        onPress={() => {
          resetBatterySaverTimer();
          if (!row) return;
          // A row with exactly MOST_BY_TAPS copies still goes to incrementQty; only above that
          // does a tap open the input.
          if (scanRowQuantity(row) > MOST_BY_TAPS) setAsked(row);
          else incrementQty(row.id);
        }}
      />
      <QtyInputModal
        visible={asked !== undefined}
        initialQty={asked ? scanRowQuantity(asked) : 1}
        onSubmit={(picked) => asked && setQty(asked.id, picked)}
        onDismiss={() => setAsked(undefined)}
      />
    </>
  );
}

/**
 * With rawOnly the label carries the number of ids in the batch, such as 9, or "-" without a
 * batch, and then the button is disabled. Otherwise it needs a row, and only an explicit false in
 * rescannable blocks it, so a row that lacks the field can be rescanned.
 */
function RescanControl({ row, batch, onRescan, rawOnly }: Props) {
  const { t } = useTranslation();
  const count = batch?.ids.length;
  const label = rawOnly
    ? t('components.bottomSheetCards.rescanCount', { n: count ?? '-' })
    : t('components.bottomSheetCards.rescan');
  return (
    <ControlPill
      icon="refresh"
      label={
        <>
          <span className={styles.long}>{label}</span>
          {count && <span className={styles.short}>{count}</span>}
        </>
      }
      accessibilityLabel={label}
      disabled={rawOnly ? !count : !row || row.rescannable === false}
      onPress={onRescan}
    />
  );
}
