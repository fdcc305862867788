/**
 * Reads numbers as people type them: in the digits of any keyboard, with a comma or a point and with separators between
 * thousands.
 */
import { withLatinDigits } from './typedDigits';

interface DecimalOptions {
  /** Whether "1,500" means fifteen hundred. */
  grouping?: boolean;
  /** Whether "1.500" does, as where points stand between thousands. */
  pointsGroup?: boolean;
}

// India counts in lakhs: "1,23,456".
const GROUPED_BY_COMMAS = /^-?[1-9]\d{0,2}(,\d{2,3})*,\d{3}$/;
const GROUPED_BY_POINTS = /^-?[1-9]\d{0,2}(\.\d{3})+$/;

/** The text with a point for the decimal mark and no separators. */
export function normalizeDecimalInput(
  text: string,
  { grouping = true, pointsGroup = false }: DecimalOptions = {},
): string {
  // Arabic has signs of its own, and Japanese keyboards have wide ones.
  const typed = withLatinDigits(text)
    .replace(/[\s'’٬]/g, '')
    .replace(/[٫．]/g, '.')
    .replace(/[،，]/g, ',');
  const comma = typed.lastIndexOf(',');
  const point = typed.lastIndexOf('.');
  if (comma < 0) return pointsGroup && GROUPED_BY_POINTS.test(typed) ? typed.replaceAll('.', '') : typed;
  if (point > comma) return typed.replaceAll(',', '');
  if (point >= 0) return typed.replaceAll('.', '').replaceAll(',', '.');
  return typed.replaceAll(',', grouping && GROUPED_BY_COMMAS.test(typed) ? '' : '.');
}

/** Returns NaN for a text that is no number. */
export function parseDecimal(text: string, options?: DecimalOptions): number {
  const plain = normalizeDecimalInput(text, options);
  return plain === '' ? NaN : Number(plain);
}
