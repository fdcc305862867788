/** How profits, losses and amounts of several currencies read, and how typed ones are read. */
import { currencyEntry, isSupportedCurrency, type DisplayCurrency } from '@app/lib/currency';
import { convertUsd, formatConvertedPrice, formatLocaleNumber } from '@app/lib/i18n';
import { parseDecimal } from '@app/utils/parseDecimal';

const MISSING = '—';

/** An amount that would read as 0.00 has no sign. */
function showsSign(usd: number, currency: DisplayCurrency): boolean {
  const size = convertUsd(Math.abs(usd), currency);
  return size !== null && Math.round(size * 100) !== 0;
}

/** Such as "+$3.00" or "-$3.00"; null without an amount or a rate. */
export function signedMoney(usd: number | null, currency: DisplayCurrency): string | null {
  if (usd === null) return null;
  const text = formatConvertedPrice(Math.abs(usd), currency);
  if (text === null || !showsSign(usd, currency)) return text;
  return (usd < 0 ? '-' : '+') + text;
}

/** An amount that is only marked when it is a loss. */
export function signedUsdText(usd: number | null, currency: DisplayCurrency): string {
  const text = usd === null ? null : formatConvertedPrice(Math.abs(usd), currency);
  if (text === null) return MISSING;
  return isDisplayedLoss(usd, currency) ? `-${text}` : text;
}

/** Whether the amount reads as a loss, and so has the colour of one. */
export const isDisplayedLoss = (usd: number | null, currency: DisplayCurrency): boolean =>
  usd !== null && usd < 0 && showsSign(usd, currency);

const minorDigits = new Map<string, number>();

function minorDigitsOf(code: string): number {
  let digits = minorDigits.get(code);
  if (digits === undefined) {
    try {
      const format = new Intl.NumberFormat('en', { style: 'currency', currency: code });
      digits = format.resolvedOptions().maximumFractionDigits ?? 2;
    } catch {
      digits = 2;
    }
    minorDigits.set(code, digits);
  }
  return digits;
}

/** An amount in its own currency, not converted. */
export function formatAmount(amount: number, code: string): string {
  const digits = minorDigitsOf(code);
  const text = formatLocaleNumber(amount, { minimumFractionDigits: digits, maximumFractionDigits: digits });
  return isSupportedCurrency(code) ? currencyEntry(code).symbol + text : `${text} ${code}`;
}

/**
 * Reads a typed amount, or returns NaN. People also write amounts as the app shows them: where the display currency is
 * the euro, "1.235" is more than a thousand.
 */
export const parseAmount = (text: string): number =>
  parseDecimal(text, { pointsGroup: formatLocaleNumber(1_000_000).includes('.') });

/** What a field for an amount begins with. It is read as the same amount again. */
export function amountText(amount: number | null | undefined): string {
  if (amount == null) return '';
  const text = String(amount);
  return parseAmount(text) === amount ? text : `${text}0`;
}
