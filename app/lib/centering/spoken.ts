/** Ratios and angles in words, for people who hear the app. */
import type { Translate } from '@app/lib/i18n';
import type { Axis, Side } from './geometry';

export function spokenAxis(t: Translate, axis: Axis, ratio: string): string {
  const name = t(`screens:centering.a11y.axes.${axis}`);
  // "55/45" yields 55 and 45; the dash of an unmeasured axis has no such pair and is spoken as not
  // measured.
  const pair = /(\d+)\s*\/\s*(\d+)/.exec(ratio);
  return pair
    ? t('screens:centering.a11y.axisPair', { axis: name, a: pair[1], b: pair[2] })
    : t('screens:centering.a11y.notMeasuredFor', { name });
}

export function spokenAngle(t: Translate, side: Side, text: string, locale: string): string {
  const name = t(`screens:centering.a11y.sides.${side}`);
  // The typographic minus must be swapped before the filter strips it, or "−0.3°" would be read as
  // 0.3. A lone dash leaves '', which parses to NaN.
  const angle = parseFloat(text.replace('−', '-').replace(/[^\d.+-]/g, ''));
  if (!Number.isFinite(angle)) return t('screens:centering.a11y.notMeasuredFor', { name });
  const sign = angle > 0 ? '+' : angle < 0 ? '-' : '';
  return t('screens:centering.a11y.angle', { side: name, value: sign + oneDecimal(Math.abs(angle), locale) });
}

function oneDecimal(value: number, locale: string): string {
  // toLocaleString throws a RangeError on a malformed locale tag; the figure is then given with a
  // point.
  try {
    return value.toLocaleString(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  } catch {
    return value.toFixed(1);
  }
}
