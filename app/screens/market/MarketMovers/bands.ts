/*
 * Turns a price band, defined in US dollars, into text for the user. The bounds are converted and
 * rounded to tidy numbers first, then written with a symbol and put into an "under", "over" or
 * range phrase. If conversion fails, the dollar amounts are shown instead.
 */
import { bandBounds, type PriceBand } from '@app/lib/catalog/market/moves';
import type { DisplayCurrency } from '@app/lib/currency';
import { convertUsd, formatLocaleNumber, type Translate } from '@app/lib/i18n';

export interface BandDisplayBounds {
  min: number | null;
  max: number | null;
  /** Whether the bounds are in the user's currency. Without an exchange rate they are in US dollars. */
  converted: boolean;
}

/**
 * Keeps two significant digits: 1234 has a step of 100 and becomes 1200, and 4.63 has a step of
 * 0.1 and becomes 4.6. The value must be above zero; for 0 the step is 0 and the result NaN.
 */
const toTwoDigits = (value: number) => {
  const step = 10 ** (Math.floor(Math.log10(value)) - 1);
  return Math.round(value / step) * step;
};

/** Round numbers in the user's currency; null for the band of all prices. */
export function bandDisplayBounds(
  band: PriceBand,
  currency: DisplayCurrency | null,
): BandDisplayBounds | null {
  const bounds = bandBounds(band);
  if (!bounds) return null;
  // The lowest band is described by its upper bound alone.
  const min = band === 'under50' ? null : bounds.min;
  const { max } = bounds;
  const [from, to] = [min, max].map((usd) => (usd === null ? null : convertUsd(usd, currency)));
  // One failed conversion sends both bounds back to dollars, so a range can't mix two currencies.
  if ((min !== null && from == null) || (max !== null && to == null)) return { min, max, converted: false };
  return {
    min: from == null ? null : toTwoDigits(from),
    max: to == null ? null : toTwoDigits(to),
    converted: true,
  };
}

export function bandText(t: Translate, band: PriceBand, currency: DisplayCurrency): string {
  const bounds = bandDisplayBounds(band, currency);
  if (!bounds) return t('components.market.band.any');
  // Follows `converted`, not the currency setting: dollar amounts must not carry another
  // currency's symbol.
  const symbol = bounds.converted ? currency.symbol || '$' : '$';
  const written = (value: number | null) =>
    value === null ? null : symbol + formatLocaleNumber(value, { maximumFractionDigits: value < 10 ? 2 : 0 });
  const [min, max] = [written(bounds.min), written(bounds.max)];
  if (min === null) return t('components.market.band.under', { max });
  return max === null
    ? t('components.market.band.over', { min })
    : t('components.market.band.range', { min, max });
}
