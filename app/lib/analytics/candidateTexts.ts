/*
 * Turns a grading candidate into the visible and spoken texts of its row. Prices are converted
 * first; where one that a text needs can't be written, a shorter text with only the multiple and
 * the grade takes its place.
 */
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, type Translate } from '@app/lib/i18n';
import type { GradingCandidate } from './gradingCandidates';

const ONE_DIGIT = { minimumFractionDigits: 1, maximumFractionDigits: 1 };

/** The texts beside the card in the row of a grading candidate. */
export function candidateTexts(
  t: Translate,
  { variant, qty, rawUsd, targetUsd, upsideUsd }: GradingCandidate,
  grade: string,
  currency: DisplayCurrency,
) {
  const text = (key: string, options: Record<string, string | number>) =>
    t(`screens:portfolioAnalytics.grading.row.${key}`, options);
  const [raw, target, upside] = [rawUsd, targetUsd, upsideUsd].map((usd) =>
    formatConvertedPrice(usd, currency),
  );
  // Taken from the dollar amounts, so it is the same in every display currency: 50 raw and 120
  // graded give 2.4.
  const multiple = formatLocaleNumber(targetUsd / rawUsd, ONE_DIGIT);
  const name = getVariantLabel(variant);
  // A label equal to the code is no real name, so the printing goes unmentioned.
  const printing = name === variant ? null : name;
  const copies = qty > 1 ? text('copies', { count: qty }) : null;
  const short = text('multipleOnly', { multiple, grade });
  // Drops missing parts before joining, so that no separator is left dangling.
  const join = (parts: readonly (string | null)[], by: string) => parts.filter(Boolean).join(by);
  return {
    valueText: upside ? `+${upside}` : null,
    note: join([printing, raw && target ? text('detail', { raw, target, multiple }) : short], ' · '),
    secondaryText: copies,
    spokenValue: join(
      [
        printing,
        raw && target && upside ? text('a11y', { raw, target, grade, upside, multiple }) : short,
        copies,
      ],
      ', ',
    ),
  };
}
