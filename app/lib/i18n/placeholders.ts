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

/** Puts the values in the place of their names. Placeholders without a value stay, for whoever fills them later. */
export function fillIn(text: string, given: Readonly<Record<string, unknown>>): string {
  const values: Readonly<Record<string, unknown>> = { ...ALWAYS_KNOWN, ...given };
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? written(name, values[name]) : placeholder,
  );
}

function written(name: string, value: unknown): string {
  if (typeof value === 'number' && Number.isFinite(value) && QUANTITIES.has(name))
    return formatQuantity(value);
  return String(value ?? '');
}
