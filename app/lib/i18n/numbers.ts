/**
 * Prices are held in US dollars and shown in the user's currency. Every number is written as that currency's country
 * writes it, whatever the language of the texts around it.
 */
import type { DisplayCurrency } from '@app/lib/currency';
import { store } from '@app/store/handle';
import { deviceLocales } from '@platform/locale';

// prettier-ignore
const CURRENCY_LOCALES: Readonly<Record<string, string>> = {
  USD: 'en-US', CAD: 'en-CA', EUR: 'de-DE', GBP: 'en-GB', AUD: 'en-AU', NZD: 'en-NZ', CHF: 'de-CH', JPY: 'ja-JP',
  CNY: 'zh-CN', HKD: 'zh-HK', SGD: 'en-SG', SEK: 'sv-SE', NOK: 'nb-NO', DKK: 'da-DK', PLN: 'pl-PL', CZK: 'cs-CZ',
  HUF: 'hu-HU', RON: 'ro-RO', AED: 'ar-AE', SAR: 'ar-SA-u-nu-latn', ILS: 'he-IL', TRY: 'tr-TR', MXN: 'es-MX',
  ARS: 'es-AR', BRL: 'pt-BR', CLP: 'es-CL', COP: 'es-CO', PEN: 'es-PE', INR: 'en-IN', THB: 'th-TH', KRW: 'ko-KR',
  IDR: 'id-ID', MYR: 'ms-MY', PHP: 'en-PH', VND: 'vi-VN', TWD: 'zh-TW', ZAR: 'en-ZA',
};

type DigitOptions = Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;

export function getLocaleFromCurrency(): string {
  const code = store.getState().loginReducer.currency.code;
  return Object.hasOwn(CURRENCY_LOCALES, code)
    ? CURRENCY_LOCALES[code]!
    : (deviceLocales()[0]?.tag ?? 'en-US');
}

// Making a formatter costs far more than using it, and every screen writes many numbers.
const formatters = new Map<string, Intl.NumberFormat>();

export function formatLocaleNumber(value: number, digits?: DigitOptions): string {
  const locale = getLocaleFromCurrency();
  const key = digits ? locale + JSON.stringify(digits) : locale;
  let formatter = formatters.get(key);
  if (!formatter) formatters.set(key, (formatter = new Intl.NumberFormat(locale, digits)));
  return formatter.format(value);
}

const CENTS: DigitOptions = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
const UP_TO_CENTS: DigitOptions = { maximumFractionDigits: 2 };
const WHOLE: DigitOptions = { maximumFractionDigits: 0 };

/** The amount of a price: cents matter for small ones alone. */
export function formatNumber(input: number | string): string {
  let value = Number(input);
  if (Number.isNaN(value)) value = Number(String(input).replace(',', '.'));
  if (Number.isNaN(value)) return String(input);
  if (value === 0) return '0';
  if (value < 10) return formatLocaleNumber(value, CENTS);
  return formatLocaleNumber(value, value < 100 && !Number.isInteger(value) ? UP_TO_CENTS : WHOLE);
}

export const getDecimalSeparator = (): string => formatLocaleNumber(1.1).replace(/\d/g, '');

function rateOf(currency: DisplayCurrency | null | undefined): number | null {
  // States stored by older versions may hold it as text.
  const rate = Number(currency?.rate ?? NaN);
  return Number.isFinite(rate) && rate > 0 ? rate : null;
}

export function convertUsd(usd: unknown, currency: DisplayCurrency | null | undefined): number | null {
  const rate = rateOf(currency);
  return isAmount(usd) && rate !== null ? usd * rate : null;
}

export function usdFromDisplay(amount: unknown, currency: DisplayCurrency | null | undefined): number | null {
  const rate = rateOf(currency);
  return isAmount(amount) && rate !== null ? amount / rate : null;
}

const isAmount = (value: unknown): value is number => Number.isFinite(value);

/** A price in US dollars as the user reads it, or null where it can't be converted. */
export function formatConvertedPrice(
  usd: number | null | undefined,
  currency: DisplayCurrency | null | undefined,
  withSymbol = true,
): string | null {
  const amount = convertUsd(usd, currency);
  if (amount === null) return null;
  return (withSymbol ? currency!.symbol : '') + formatNumber(amount);
}
