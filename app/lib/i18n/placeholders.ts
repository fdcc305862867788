import { SUPPORT_EMAIL, WEB_HOST } from '@app/config/product';

/** Filled into every text, whoever asks for it. */
const ALWAYS_KNOWN = { webHost: WEB_HOST, supportEmail: SUPPORT_EMAIL };

/** Placeholders of these names hold amounts of things, which are written as the user's country writes numbers. */
// prettier-ignore
const QUANTITIES = new Set([
  'count', 'n', 'total', 'collected', 'owned', 'max', 'qty', 'toBuy', 'priced', 'done', 'shown', 'wins', 'losses',
  'even', 'added', 'times', 'limit', 'current', 'rank',
]);

let formatQuantity: (quantity: number) => string = String;

export function setQuantityFormatter(format: (quantity: number) => string): void {
  formatQuantity = format;
}

/**
 * Among Hebrew and Arabic, "$5" would end in its sign, "-20" in its minus, and a Latin name take the full stop along.
 * A text without any letters says by a mark that it runs that way.
 */
const RIGHT_TO_LEFT = /[\p{Script=Hebrew}\p{Script=Arabic}\u200f]/u;

/** A placeholder or a number, with the signs that belong to it. After a letter or a number, a dash is a hyphen. */
const FIGURE = /((?<![\p{L}\d}])[-+×])?(?:\{\{(\w+)\}\}|\d+(?:[.,]\d+)*)([%°])?/gu;

/** Signs that many languages write apart from the word or number before them, but never at the start of a line. */
const BEFORE_SIGN = / (?=[%:;!?»])/g;

/** Puts the values in the place of their names. Placeholders without a value stay, for whoever fills them later. */
export function fillIn(text: string, given: Readonly<Record<string, unknown>>): string {
  const values: Readonly<Record<string, unknown>> = { ...ALWAYS_KNOWN, ...given };
  const isMirrored = RIGHT_TO_LEFT.test(text);
  return text
    .replace(BEFORE_SIGN, '\u00a0')
    .replace(FIGURE, (figure, before = '', name: string | undefined, after = '', start: number) => {
      if (name && !Object.hasOwn(values, name)) return figure;
      const value = name ? before + written(name, values[name]) + after : figure;
      // Addresses are read by other apps too, which would take the marks for a part of them.
      const isAddress = name === 'url' || text[start - 1] === '/' || text[start + figure.length] === '/';
      const couldTurn = name || before || after;
      return isMirrored && couldTurn && !isAddress ? `\u2068${value}\u2069` : value;
    });
}

function written(name: string, value: unknown): string {
  if (typeof value === 'number' && Number.isFinite(value) && QUANTITIES.has(name))
    return formatQuantity(value);
  return String(value ?? '');
}
