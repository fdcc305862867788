import { deviceLocales } from '@platform/locale';
import { CURRENCY_TABLE, type DisplayCurrency } from './currencyTable';

const EURO_COUNTRIES = 'AT BE BG HR CY EE FI FR DE GR IE IT LV LT LU MT NL PT SK SI ES';
/** Currencies whose first two letters are their country's code. */
const OWN_CURRENCIES =
  'USD GBP JPY CAD AUD CHF CNY HKD SGD SEK KRW NOK NZD INR MXN TWD ZAR BRL DKK PLN THB ILS TRY CZK PHP IDR CLP ARS COP MYR PEN HUF RON AED SAR VND';

export const countryToCurrency: ReadonlyMap<string, string> = new Map([
  ...EURO_COUNTRIES.split(' ').map((country) => [country, 'EUR'] as const),
  ...OWN_CURRENCIES.split(' ').map((code) => [code.slice(0, 2), code] as const),
]);

/** The currency of the country that the device is set to. */
export function getLocaleCurrency(): DisplayCurrency {
  const region = deviceLocales()[0]?.region ?? '';
  return CURRENCY_TABLE.get(countryToCurrency.get(region) ?? 'USD')!;
}
