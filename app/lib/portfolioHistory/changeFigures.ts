/** How a value has changed, as it is shown beside its line. */
import type { DisplayCurrency } from '@app/lib/currency';
import { convertUsd, formatConvertedPrice } from '@app/lib/i18n';
import type { PricePoint } from '@app/lib/market/chart';
import { formatPct, shownSign } from '@app/lib/market/indexes';
import { rangeChangePct } from './series';

export interface ChangeFigure {
  /** 0 where the change rounds to nothing, or nothing is known. */
  sign: -1 | 0 | 1;
  /** In the user's currency, with its sign; null where it can't be converted. */
  money: string | null;
  /** To one decimal; null where it would mean nothing. */
  pct: number | null;
}

export const NEUTRAL_FIGURE: ChangeFigure = { sign: 0, money: null, pct: null };

/** Of what is told in percent alone. */
export const percentFigure = (pct: number): ChangeFigure => ({ sign: shownSign(pct, 1), money: null, pct });

/** Beginning with less than this part of its largest value, a collection was only being entered. */
const SMALLEST_START = 0.01;
const LARGEST_PCT = 999;

export function meaningfulChangePct(series: readonly PricePoint[]): number | null {
  const largest = series.reduce((most, { value }) => Math.max(most, value), 0);
  const first = series[0]?.value ?? 0;
  const pct = rangeChangePct(series);
  if (pct === null || first < largest * SMALLEST_START) return null;
  const rounded = Math.round(pct * 10) / 10;
  return Math.abs(rounded) > LARGEST_PCT ? null : rounded;
}

export function changeFigure(
  series: readonly PricePoint[],
  currency: DisplayCurrency | null,
): ChangeFigure | null {
  const [first, last] = [series[0], series.at(-1)];
  if (!first || !last) return null;
  const usd = last.value - first.value;
  const shown = convertUsd(usd, currency) ?? usd;
  const isNothing = Math.round(Math.abs(shown) * 100) === 0;
  const money = formatConvertedPrice(isNothing ? 0 : Math.abs(usd), currency);
  const pct = series.length > 1 ? meaningfulChangePct(series) : first.value > 0 ? 0 : null;
  const isUnknown = money === null && pct === null;
  const sign = isUnknown || isNothing ? 0 : shown > 0 ? 1 : -1;
  return { sign, money: money && (sign > 0 ? '+' : sign < 0 ? '-' : '') + money, pct };
}

/** For values that are hidden from view: which way they went stays, and by how much of themselves. */
export const maskedFigure = (figure: ChangeFigure): ChangeFigure =>
  figure.pct === null ? NEUTRAL_FIGURE : { ...figure, money: null };

export function changeText({ money, pct }: ChangeFigure): string {
  if (money === null) return formatPct(pct, 1);
  return pct === null ? money : `${money} (${formatPct(pct, 1)})`;
}
