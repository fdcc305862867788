/**
 * How amounts and their changes are written: by the app on every screen, and by its backend for the home-screen widgets.
 * Prices are US dollars, and are converted when they are written.
 */

export interface MoneyStyle {
  /** Stands before the amount. */
  symbol: string;
  /** Units for one US dollar. Older versions of the app may have stored it as text. */
  rate?: number | null;
}

type DigitOptions = Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;

// Making a formatter costs far more than using it, and every screen writes many numbers.
const formatters = new Map<string, Intl.NumberFormat>();
const MOST_FORMATTERS = 200;

export function formatNumberIn(locale: string, value: number, digits?: DigitOptions): string {
  const key = digits ? locale + JSON.stringify(digits) : locale;
  let formatter = formatters.get(key);
  if (!formatter) {
    // The cache is limited, since the backend formats for whatever locale a request names.
    if (formatters.size >= MOST_FORMATTERS) formatters.clear();
    formatters.set(key, (formatter = new Intl.NumberFormat(locale, digits)));
  }
  return formatter.format(value);
}

const CENTS: DigitOptions = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
const UP_TO_CENTS: DigitOptions = { maximumFractionDigits: 2 };
const WHOLE: DigitOptions = { maximumFractionDigits: 0 };

/** The amount of a price: cents matter for small ones alone. */
export function formatPriceIn(locale: string, value: number): string {
  if (value === 0) return '0';
  if (value < 10) return formatNumberIn(locale, value, CENTS);
  return formatNumberIn(locale, value, value < 100 && !Number.isInteger(value) ? UP_TO_CENTS : WHOLE);
}

const isAmount = (value: unknown): value is number => Number.isFinite(value);

function rateOf(money: Pick<MoneyStyle, 'rate'> | null | undefined): number | null {
  const rate = Number(money?.rate ?? NaN);
  return Number.isFinite(rate) && rate > 0 ? rate : null;
}

export function convertUsd(usd: unknown, money: Pick<MoneyStyle, 'rate'> | null | undefined): number | null {
  const rate = rateOf(money);
  return isAmount(usd) && rate !== null ? usd * rate : null;
}

export function usdFromDisplay(
  amount: unknown,
  money: Pick<MoneyStyle, 'rate'> | null | undefined,
): number | null {
  const rate = rateOf(money);
  return isAmount(amount) && rate !== null ? amount / rate : null;
}

/** A price in US dollars as the user reads it, or null where it can't be converted. */
export function formatUsdIn(
  locale: string,
  usd: number | null | undefined,
  money: MoneyStyle | null | undefined,
): string | null {
  const amount = convertUsd(usd, money);
  return amount === null ? null : money!.symbol + formatPriceIn(locale, amount);
}

/** The sign that a change has once it is rounded as it is shown. */
export const shownSign = (pct: number | null | undefined, decimals: number): -1 | 0 | 1 => {
  const shown = Number.isFinite(pct) ? Number(pct!.toFixed(decimals)) : 0;
  return shown > 0 ? 1 : shown < 0 ? -1 : 0;
};

export function formatPct(pct: number | null | undefined, decimals: number): string {
  if (!Number.isFinite(pct)) return '—';
  const sign = shownSign(pct, decimals);
  return `${sign > 0 ? '+' : ''}${(sign === 0 ? 0 : pct!).toFixed(decimals)}%`;
}
