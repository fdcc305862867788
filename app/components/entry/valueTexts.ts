/** The entry sheet's texts about the value that an entry will have. */
import { GRADED_SOURCE_NAME, gradedPriceLabel } from '@app/components/cards/gradeLabels';
import { gradedPriceOf, gradeShortLabel } from '@app/lib/catalog/grading';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, type Translate } from '@app/lib/i18n';
import { marketPriceOf, roundMarket } from '@app/lib/userData/valuation';
import { effectivePercent, formGrade, type CollectionEntryForm } from './entryForm';

/**
 * Both exported functions take the same bundle, so their texts speak of the same variant, grade
 * and currency.
 */
interface Subject {
  t: Translate;
  form: CollectionEntryForm;
  item: CatalogItem;
  currency: DisplayCurrency;
}

/**
 * A real minus sign, not a hyphen. It goes before an absolute value, so the number must not bring
 * a sign of its own.
 */
const MINUS = '−';

/**
 * Looks up the price of the form's variant in the form's grade. Null means that there is no such
 * price and is passed on, so it can't be mistaken for a price of 0. Rounding happens here, so the
 * value text and the modifier start from the same amount.
 */
const gradedPrice = (item: CatalogItem, form: CollectionEntryForm): number | null => {
  const price = gradedPriceOf(item.gradedPrices[form.variant], formGrade(form));
  return price === null ? null : roundMarket(price);
};

/** Empty as long as no grade is chosen. */
export function gradeValueText({ t, form, item, currency }: Subject): string {
  const grade = formGrade(form);
  if (!grade || !conditionApplies(item)) return '';
  // With an override the graded price isn't looked up, so the text is the short grade alone.
  if (form.overrideOn) return gradeShortLabel(grade);
  const price = gradedPrice(item, form);
  if (price === null) return t('components.grading.entry.noPrice');
  return t('components.grading.entry.value', {
    grade: gradedPriceLabel(t, grade),
    price: formatConvertedPrice(price, currency) ?? '–',
    source: GRADED_SOURCE_NAME,
  });
}

interface ModifierTexts {
  /** Names the price that the percentage is taken of. */
  note?: string;
  /** The resulting value. */
  preview?: string;
}

/**
 * Picks the price that the percentage applies to, then explains it. A graded card without a grade
 * gets no texts, and one without a graded price gets only a note, rather than falling back to the
 * plain price.
 */
export function modifierTexts({ t, form, item, currency }: Subject): ModifierTexts {
  const isCard = conditionApplies(item);
  // The graded flag counts only where a condition applies; any other item is priced plainly even
  // if the flag is set.
  const isGraded = isCard && form.graded;
  const grade = formGrade(form);
  if (isGraded && !grade) return {};
  const base = isGraded ? gradedPrice(item, form) : plainPrice(item, form);
  if (isGraded && base === null) return { note: t('components.grading.entry.modifierNeedsPrice') };

  const baseText = formatConvertedPrice(base, currency);
  const note = (key: string) =>
    t(`components.collectionEntry.modifierNote.${key}`, {
      base: baseText,
      grade: grade && gradeShortLabel(grade),
    });
  // Reached without a plain price, or when the price can't be shown in this currency. Past this
  // line both are known, so the preview has a number to work with.
  if (base === null || baseText === null) return { note: note('noPrice') };
  return {
    note: note(isGraded ? 'graded' : isCard ? 'raw' : 'sealed'),
    preview: preview(t, base, effectivePercent(form.modifierText), currency),
  };
}

function plainPrice(item: CatalogItem, form: CollectionEntryForm): number | null {
  const market = marketPriceOf(itemPriceInput(item, form.variant));
  return market === null ? null : roundMarket(market);
}

function preview(
  t: Translate,
  base: number,
  percent: number | null,
  currency: DisplayCurrency,
): string | undefined {
  // With a base of 20 and a percent of -10 this is 20 * (1 - 0.1) = 18, shown with the minus sign
  // and a pct of 10.
  const result = percent === null ? null : formatConvertedPrice(base * (1 + percent / 100), currency);
  if (percent === null || result === null) return undefined;
  return t('components.collectionEntry.modifierPreview', {
    base: formatConvertedPrice(base, currency),
    sign: percent > 0 ? '+' : MINUS,
    pct: Math.abs(percent),
    result,
  });
}
