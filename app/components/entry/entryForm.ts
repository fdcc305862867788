/**
 * One entry of the collection while it is edited: how a stored one becomes a form, what is wrong with what was typed,
 * and the change that a finished form stands for. Numbers stay as they were typed until then.
 */
import { GRADING_SCALES, type GradingCompany } from '@app/lib/catalog/grading';
import {
  languageApplies,
  storedLanguage,
  type CardLanguage,
  type LanguageList,
} from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { amountText, parseAmount } from '@app/lib/prices/money';
import {
  NO_PURCHASE,
  sameGrade,
  shownCondition,
  type Condition,
  type Grade,
  type PurchaseFields,
} from '@app/lib/userData/fields';
import type { CollectionRow, RowWrite } from '@app/lib/userData/records';
import { parseDecimal } from '@app/utils/parseDecimal';

export const MAX_NOTE_LENGTH = 250;
export const MAX_ENTRY_QTY = 999;
export const MAX_CERT_LENGTH = 32;

// The backend refuses more, and would do so when the sheet has closed and what was typed is gone.
const MAX_AMOUNT = 1e12;
const MAX_PERCENT = 1e6;

export interface CollectionEntryForm {
  /** The number of the request that the form was made for. */
  seq: number;
  variant: VariantCode;
  quantity: number;
  /** The condition of an ungraded copy. It is kept while the form is graded. */
  condition: Condition;
  /** Null is the category's default. */
  language: CardLanguage | null;
  graded: boolean;
  company: string | null;
  gradeName: string | null;
  gradeNumber: number | null;
  certText: string;
  /** The owner values the copy, and not the market alone. */
  overrideOn: boolean;
  kind: 'fixed' | 'modifier';
  fixedText: string;
  fixedCurrency: string;
  modifierText: string;
  purchaseText: string;
  purchaseCurrency: string;
  purchaseDate: string | null;
  notesText: string;
}

export interface EntryFormDefaults extends Pick<
  CollectionEntryForm,
  'seq' | 'variant' | 'condition' | 'language'
> {
  displayCurrency: string;
}

export interface EntryWriteOptions {
  clientId: string;
  itemId: string;
  /** Conditions and grades apply. */
  isCard: boolean;
  /** Null where the catalogue doesn't have it any more. */
  item: CatalogItem | null;
  categoryLanguages: LanguageList | null;
  /** The language and grade that the edited entry had. A new one has neither. */
  seededLanguage?: CardLanguage | null;
  seededGrade?: Grade | null;
  /** Left out where purchases aren't recorded. */
  purchase?: { seeded: PurchaseFields | null };
}

export type ValueError = 'mustBeNumber' | 'cantBeNegative' | 'mustBeAboveMinus100' | 'tooLarge';
export type GradeError = 'chooseGrader';

/** By characters: half of one would be no text that the backend takes. */
const trimmedTo = (length: number, text: string): string => [...text.trim()].slice(0, length).join('').trim();

export const normalizeCert = (text: string): string => trimmedTo(MAX_CERT_LENGTH, text);

export const noteOf = (text: string): string | null => trimmedTo(MAX_NOTE_LENGTH, text) || null;

export const clampEntryQty = (quantity: number): number =>
  Number.isFinite(quantity) ? Math.max(1, Math.floor(quantity)) : 1;

/** Preselects a 9, the most frequent grade. */
export function pickCompany(
  company: string,
): Pick<CollectionEntryForm, 'company' | 'gradeName' | 'gradeNumber'> {
  const scale = Object.hasOwn(GRADING_SCALES, company) ? GRADING_SCALES[company as GradingCompany] : [];
  const nine = scale.find(({ number }) => number === 9);
  return { company, gradeName: nine?.name ?? null, gradeNumber: nine?.number ?? null };
}

export function formGrade({
  graded,
  company,
  gradeName,
  gradeNumber,
  certText,
}: CollectionEntryForm): Grade | null {
  if (!graded || !company || !gradeName) return null;
  return { company, name: gradeName, number: gradeNumber, cert: normalizeCert(certText) || null };
}

/** A certificate belongs to one copy. */
export const certLocksQty = ({ graded, certText }: CollectionEntryForm): boolean =>
  graded && normalizeCert(certText) !== '';

export const validateGrade = (form: CollectionEntryForm): GradeError | null =>
  form.graded && !formGrade(form) ? 'chooseGrader' : null;

export function validateFixed(text: string): ValueError | null {
  if (!text.trim()) return null;
  const value = parseAmount(text);
  if (!Number.isFinite(value)) return 'mustBeNumber';
  if (value > MAX_AMOUNT) return 'tooLarge';
  return value < 0 ? 'cantBeNegative' : null;
}

/** Nobody means a thousand percent by "1,500". */
const parsePercent = (text: string): number => parseDecimal(text, { grouping: false });

export function validateModifier(text: string): ValueError | null {
  if (!text.trim()) return null;
  const percent = parsePercent(text);
  if (!Number.isFinite(percent)) return 'mustBeNumber';
  if (percent > MAX_PERCENT) return 'tooLarge';
  return percent <= -100 ? 'mustBeAboveMinus100' : null;
}

/** Null for what leaves the value as it is. */
export function effectivePercent(text: string): number | null {
  const percent = parsePercent(text);
  return Number.isFinite(percent) && percent !== 0 && percent > -100 ? percent : null;
}

/** Null for what is no amount of money. */
export function amountOf(text: string): number | null {
  const value = parseAmount(text);
  return Number.isFinite(value) && value >= 0 ? value : null;
}

type Overrides = Required<Pick<RowWrite, 'customValue' | 'customValueCurrency' | 'modifierPercent'>>;

export function formOverrides(form: CollectionEntryForm): Overrides {
  const isFixed = form.overrideOn && form.kind === 'fixed';
  const isModifier = form.overrideOn && form.kind === 'modifier';
  const customValue = isFixed ? amountOf(form.fixedText) : null;
  return {
    customValue,
    customValueCurrency: customValue === null ? null : form.fixedCurrency,
    modifierPercent: isModifier ? effectivePercent(form.modifierText) : null,
  };
}

export const rowPurchaseOf = ({
  purchasePrice,
  purchasePriceCurrency,
  purchaseDate,
  notes,
}: PurchaseFields): PurchaseFields => ({ purchasePrice, purchasePriceCurrency, purchaseDate, notes });

/** The fields of the purchase, as they are typed. */
export type PurchaseForm = Pick<
  CollectionEntryForm,
  'purchaseText' | 'purchaseCurrency' | 'purchaseDate' | 'notesText'
>;

export function formPurchase(form: PurchaseForm): PurchaseFields {
  const purchasePrice = amountOf(form.purchaseText);
  return {
    purchasePrice,
    purchasePriceCurrency: purchasePrice === null ? null : form.purchaseCurrency,
    purchaseDate: form.purchaseDate,
    notes: noteOf(form.notesText),
  };
}

/** Only the fields that were changed: others may have been changed on another device. */
export function purchaseKeys(form: PurchaseForm, seeded: PurchaseFields | null): Partial<PurchaseFields> {
  const before = seeded ?? NO_PURCHASE;
  const { purchasePrice, purchasePriceCurrency, purchaseDate, notes } = formPurchase(form);
  const isPriced =
    purchasePrice !== before.purchasePrice || purchasePriceCurrency !== before.purchasePriceCurrency;
  return {
    ...(isPriced && { purchasePrice, purchasePriceCurrency }),
    ...(purchaseDate !== before.purchaseDate && { purchaseDate }),
    ...(notes !== before.notes && { notes }),
  };
}

export function initialFormState(
  row: CollectionRow | null,
  { displayCurrency, ...defaults }: EntryFormDefaults,
): CollectionEntryForm {
  const customValue = row?.customValue ?? null;
  const modifierPercent = row?.modifierPercent ?? null;
  return {
    seq: defaults.seq,
    variant: row ? row.variant : defaults.variant,
    quantity: row ? row.quantity : 1,
    condition: row ? shownCondition(row.condition) : defaults.condition,
    language: row ? row.language : defaults.language,
    graded: Boolean(row?.grade),
    company: row?.grade?.company ?? null,
    gradeName: row?.grade?.name ?? null,
    gradeNumber: row?.grade?.number ?? null,
    certText: row?.grade?.cert ?? '',
    overrideOn: customValue !== null || modifierPercent !== null,
    // A fixed value is what counts where an entry has both.
    kind: customValue === null && modifierPercent !== null ? 'modifier' : 'fixed',
    fixedText: amountText(customValue),
    // Values without a currency are in US dollars, whatever the user sees prices in.
    fixedCurrency: customValue === null ? displayCurrency : (row!.customValueCurrency ?? 'USD'),
    modifierText: modifierPercent === null ? '' : String(modifierPercent),
    ...purchaseForm(row, displayCurrency),
  };
}

export const purchaseForm = (paid: PurchaseFields | null, displayCurrency: string): PurchaseForm => ({
  purchaseText: amountText(paid?.purchasePrice),
  purchaseCurrency: paid?.purchasePriceCurrency ?? displayCurrency,
  purchaseDate: paid?.purchaseDate ?? null,
  notesText: paid?.notes ?? '',
});

/** The form must have been found valid. */
export function buildRowWrite(form: CollectionEntryForm, options: EntryWriteOptions): RowWrite {
  const { clientId, itemId, isCard, item, categoryLanguages, seededLanguage, seededGrade, purchase } =
    options;
  const grade = isCard ? formGrade(form) : null;
  const write: RowWrite = {
    clientId,
    itemId,
    variant: form.variant,
    condition: isCard && !grade ? form.condition : null,
    quantity: certLocksQty(form) ? 1 : clampEntryQty(form.quantity),
    ...formOverrides(form),
  };

  if (item && languageApplies(item, categoryLanguages)) {
    const language = storedLanguage(categoryLanguages, form.language);
    const isNew = seededLanguage === undefined;
    if (isNew || language !== storedLanguage(categoryLanguages, seededLanguage)) write.language = language;
  }
  if (isCard && !sameGrade(grade, seededGrade ?? null)) write.grade = grade;
  return purchase ? { ...write, ...purchaseKeys(form, purchase.seeded) } : write;
}
