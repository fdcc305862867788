/**
 * The condition, grade and language that the next scans get: what the user has chosen for one card holds for those
 * after it, until the app is restarted.
 */
import { SCANNER_MODE } from '@app/config/scannerSettings';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradeApplies, sameGradeKey } from '@app/lib/catalog/grading';
import { sameLanguage, storedLanguage, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies, type CategoryId } from '@app/lib/catalog/regions';
import { mapV3VariantSetting, resolveDefaultVariant } from '@app/lib/catalog/variantTypes';
import type { Condition, WatchGrade } from '@app/lib/userData/fields';
import type { AppState } from '@app/store/handle';
import { liveValue, useLiveValue } from '@app/utils/liveValue';
import type { ScanRow } from './scanRow';

export interface ScanDefaults {
  readonly condition: Condition;
  /** Takes precedence over the condition. */
  readonly grade: WatchGrade | null;
  /** Offered again with one tap. */
  readonly lastGrade: WatchGrade | null;
  /** As rows store them. */
  readonly languages: Readonly<Partial<Record<CategoryId, CardLanguage | null>>>;
}

const defaults = liveValue<ScanDefaults>({ condition: 'NM', grade: null, lastGrade: null, languages: {} });

export const getScanDefaults = (): ScanDefaults => defaults.value;

export const useScanDefaults = (): ScanDefaults => useLiveValue(defaults);

export function setStickyCondition(condition: Condition): void {
  const { value } = defaults;
  if (value.condition !== condition || value.grade) defaults.set({ ...value, condition, grade: null });
}

export function setStickyGrade(grade: WatchGrade): void {
  const { value } = defaults;
  if (sameGradeKey(value.grade, grade) && sameGradeKey(value.lastGrade, grade)) return;
  defaults.set({ ...value, grade, lastGrade: grade });
}

/** Offers the grade again, without giving it to the next scans. */
export function noteLastGrade(grade: WatchGrade): void {
  if (!sameGradeKey(defaults.value.lastGrade, grade)) defaults.set({ ...defaults.value, lastGrade: grade });
}

export function setStickyLanguage(category: CategoryId, language: CardLanguage | null): void {
  const { value } = defaults;
  const stored = storedLanguage(categoryLanguages(category), language);
  if (sameLanguage(value.languages[category], stored)) return;
  defaults.set({ ...value, languages: { ...value.languages, [category]: stored } });
}

export const stickyLanguageOf = (category: CategoryId | null): CardLanguage | null =>
  (category !== null && defaults.value.languages[category]) || null;

export interface ScanAddOptions {
  /** Cards from a binder page get no grade, since nobody keeps graded copies in a binder. */
  readonly binder: boolean;
  /** The printing that the user usually has, or "primary". */
  readonly defaultVariant: string;
}

export const scanAddOptions = ({ cardScannerReducer: { settings } }: AppState): ScanAddOptions => ({
  binder: settings.mode === SCANNER_MODE.binder,
  defaultVariant: mapV3VariantSetting(settings.defaultVariant),
});

/** The fields of a card's new row, except its language. */
export function pendingScanRow(
  cardId: string,
  item: CatalogItem,
  { grade, condition }: ScanDefaults,
  { binder, defaultVariant }: ScanAddOptions,
): Pick<ScanRow, 'cardId' | 'variant' | 'grade' | 'condition'> {
  const isGraded = grade !== null && !binder && gradeApplies(item);
  const isWorn = !isGraded && condition !== 'NM' && conditionApplies(item);
  const variant = resolveDefaultVariant(item, defaultVariant);
  return {
    cardId,
    ...(variant !== null && { variant }),
    ...(isGraded && { grade }),
    ...(isWorn && { condition }),
  };
}
