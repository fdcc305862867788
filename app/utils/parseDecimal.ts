/**
 * Reads amounts as people type them: in the digits of any keyboard, with a comma or a point and with separators between
 * thousands.
 */
import { withLatinDigits } from './typedDigits';

interface DecimalOptions {
  /** Whether "1,500" means fifteen hundred. */
  grouping?: boolean;
}

/** The text with a point for the decimal mark and no separators. */
export function normalizeDecimalInput(text: string, { grouping = true }: DecimalOptions = {}): string {
  // Arabic has signs of its own, and Japanese keyboards have wide ones.
  const typed = withLatinDigits(text)
    .replace(/[\s'’٬]/g, '')
    .replace(/[٫．]/g, '.')
    .replace(/[،，]/g, ',');
  const comma = typed.lastIndexOf(',');
  const point = typed.lastIndexOf('.');
  if (comma < 0) return typed;
  if (point > comma) return typed.replaceAll(',', '');
  if (point >= 0) return typed.replaceAll('.', '').replaceAll(',', '.');
  return grouping && /^-?\d{1,3}(,\d{3})+$/.test(typed)
    ? typed.replaceAll(',', '')
    : typed.replaceAll(',', '.');
}

/** Returns NaN for a text that is no number. */
export function parseDecimal(text: string, options?: DecimalOptions): number {
  const plain = normalizeDecimalInput(text, options);
  return plain === '' ? NaN : Number(plain);
}
