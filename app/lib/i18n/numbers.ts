/**
 * Prices are held in US dollars and shown in the user's currency. Every number is written as that currency's country
 * writes it, whatever the language of the texts around it.
 */
import { formatNumberIn, formatPriceIn, formatUsdIn } from '@formats/money';
import type { DisplayCurrency } from '@app/lib/currency';
import { store } from '@app/store/handle';
import { deviceLocales } from '@platform/locale';

export { convertUsd, usdFromDisplay } from '@formats/money';

// prettier-ignore
const CURRENCY_LOCALES: Readonly<Record<string, string>> = {
  USD: 'en-US', CAD: 'en-CA', EUR: 'de-DE', GBP: 'en-GB', AUD: 'en-AU', NZD: 'en-NZ', CHF: 'de-CH', JPY: 'ja-JP',
  CNY: 'zh-CN', HKD: 'zh-HK', SGD: 'en-SG', SEK: 'sv-SE', NOK: 'nb-NO', DKK: 'da-DK', PLN: 'pl-PL', CZK: 'cs-CZ',
  HUF: 'hu-HU', RON: 'ro-RO', AED: 'ar-AE', SAR: 'ar-SA-u-nu-latn', ILS: 'he-IL', TRY: 'tr-TR', MXN: 'es-MX',
  ARS: 'es-AR', BRL: 'pt-BR', CLP: 'es-CL', COP: 'es-CO', PEN: 'es-PE', INR: 'en-IN', THB: 'th-TH', KRW: 'ko-KR',
  IDR: 'id-ID', MYR: 'ms-MY', PHP: 'en-PH', VND: 'vi-VN', TWD: 'zh-TW', ZAR: 'en-ZA',
};

export function getLocaleFromCurrency(): string {
  const code = store.getState().loginReducer.currency.code;
  return Object.hasOwn(CURRENCY_LOCALES, code)
    ? CURRENCY_LOCALES[code]!
    : (deviceLocales()[0]?.tag ?? 'en-US');
}

export const formatLocaleNumber = (value: number, digits?: Parameters<typeof formatNumberIn>[2]): string =>
  formatNumberIn(getLocaleFromCurrency(), value, digits);

/** Such as "1.7 m": the unit is a word of the texts around it. */
export const formatUnit = (value: number, unit: 'meter' | 'kilogram', language: string): string =>
  new Intl.NumberFormat(language, { style: 'unit', unit })
    // Only the unit's place is wanted, so the number is replaced. It is a fraction, since Arabic omits some whole ones.
    .formatToParts(0.5)
    .map(({ type, value: text }) =>
      type === 'integer' ? formatLocaleNumber(value) : type === 'unit' || type === 'literal' ? text : '',
    )
    .join('');

/** The amount of a price: cents matter for small ones alone. */
export function formatNumber(input: number | string): string {
  let value = Number(input);
  if (Number.isNaN(value)) value = Number(String(input).replace(',', '.'));
  return Number.isNaN(value) ? String(input) : formatPriceIn(getLocaleFromCurrency(), value);
}

export const getDecimalSeparator = (): string => formatLocaleNumber(1.1).replace(/\d/g, '');

/** A price in US dollars as the user reads it, or null where it can't be converted. */
export function formatConvertedPrice(
  usd: number | null | undefined,
  currency: DisplayCurrency | null | undefined,
  withSymbol = true,
): string | null {
  return formatUsdIn(
    getLocaleFromCurrency(),
    usd,
    currency && { symbol: withSymbol ? currency.symbol : '', rate: currency.rate },
  );
}
