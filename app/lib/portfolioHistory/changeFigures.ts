/** How a value has changed, as it is shown beside its line. */
import { valueChange } from '@formats/valueChange';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice } from '@app/lib/i18n';
import type { PricePoint } from '@app/lib/market/chart';
import { formatPct, shownSign } from '@app/lib/market/indexes';

export interface ChangeFigure {
  /** 0 where the change rounds to nothing, or nothing is known. */
  sign: -1 | 0 | 1;
  /** In the user's currency, with its sign; null where it can't be converted. */
  money: string | null;
  /** To one decimal; null where it would mean nothing. */
  pct: number | null;
}

export const NEUTRAL_FIGURE: ChangeFigure = { sign: 0, money: null, pct: null };

/** A figure for values that are only shown in percent. */
export const percentFigure = (pct: number): ChangeFigure => ({ sign: shownSign(pct, 1), money: null, pct });

export function changeFigure(
  series: readonly PricePoint[],
  currency: DisplayCurrency | null,
): ChangeFigure | null {
  const change = valueChange(series, currency);
  if (!change) return null;
  const { usd, pct } = change;
  const money = formatConvertedPrice(Math.abs(usd), currency);
  const sign = money === null && pct === null ? 0 : change.sign;
  return { sign, money: money && (sign > 0 ? '+' : sign < 0 ? '-' : '') + money, pct };
}

/** For hidden values: leaves out the amount, and keeps the direction and the percentage. */
export const maskedFigure = (figure: ChangeFigure): ChangeFigure =>
  figure.pct === null ? NEUTRAL_FIGURE : { ...figure, money: null };

export function changeText({ money, pct }: ChangeFigure): string {
  if (money === null) return formatPct(pct, 1);
  return pct === null ? money : `${money} (${formatPct(pct, 1)})`;
}
