const ROWS = `
USD|$|US Dollar|$
EUR|€|Euro|€
GBP|£|British Pound Sterling|£
JPY|¥|Japanese Yen|￥
CAD|CA$|Canadian Dollar|$
AUD|AU$|Australian Dollar|$
CHF|CHF|Swiss Franc|CHF
CNY|CN¥|Chinese Yuan|CN¥
HKD|HK$|Hong Kong Dollar|$
SGD|S$|Singapore Dollar|$
SEK|Skr|Swedish Krona|kr
KRW|₩|South Korean Won|₩
NOK|Nkr|Norwegian Krone|kr
NZD|NZ$|New Zealand Dollar|$
INR|Rs|Indian Rupee|টকা
MXN|MX$|Mexican Peso|$
TWD|NT$|New Taiwan Dollar|NT$
ZAR|R|South African Rand|R
BRL|R$|Brazilian Real|R$
DKK|Dkr|Danish Krone|kr
PLN|zł|Polish Zloty|zł
THB|฿|Thai Baht|฿
ILS|₪|Israeli New Sheqel|₪
TRY|TL|Turkish Lira|TL
CZK|Kč|Czech Republic Koruna|Kč
PHP|₱|Philippine Peso|₱
IDR|Rp|Indonesian Rupiah|Rp
CLP|CL$|Chilean Peso|$
ARS|AR$|Argentine Peso|$
COP|CO$|Colombian Peso|$
MYR|RM|Malaysian Ringgit|RM
PEN|S/.|Peruvian Nuevo Sol|S/.
HUF|Ft|Hungarian Forint|Ft
RON|RON|Romanian Leu|RON
AED|AED|United Arab Emirates Dirham|د.إ.\u200f
SAR|SAR|Saudi Riyal|ر.س.\u200f
VND|₫|Vietnamese Dong|₫`;

/** Prices are kept in US dollars and shown in this currency. */
export interface DisplayCurrency {
  code: string;
  /** Stands before converted amounts. */
  symbol: string;
  name: string;
  symbol_native: string;
  /** Units for one US dollar. Without it no converted amount can be shown. */
  rate?: number;
}

export const CURRENCY_TABLE: ReadonlyMap<string, DisplayCurrency> = new Map(
  ROWS.trim()
    .split('\n')
    .map((row) => {
      const [code, symbol, name, symbol_native] = row.split('|') as [string, string, string, string];
      return [code, { symbol, name, symbol_native, code, ...(code === 'USD' && { rate: 1 }) }];
    }),
);

/** In the order of menus. */
export const SUPPORTED_CURRENCIES: readonly string[] = [...CURRENCY_TABLE.keys()];

export const isSupportedCurrency = (value: unknown): value is string =>
  typeof value === 'string' && CURRENCY_TABLE.has(value);

/** Without a rate; only for supported codes. */
export function currencyEntry(code: string): Omit<DisplayCurrency, 'rate'> {
  const { symbol, name, symbol_native } = CURRENCY_TABLE.get(code)!;
  return { symbol, name, symbol_native, code };
}
