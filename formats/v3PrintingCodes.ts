/** The printing codes of the app's older generation, as far as they still stand in what devices and accounts have stored. */
import { PRIMARY_VARIANT_ORDER, type VariantCode } from './printings.ts';

/** Older code → today's codes that may be meant, the likeliest first. Any other code means itself. */
const MEANINGS: Readonly<Record<string, readonly VariantCode[]>> = {
  ho: ['h'],
  fi: ['fi', 'fih'],
  fs: ['fih', 'fi'],
  sh: ['sh', 'shh'],
  fo: [],
};

/** The printing that a card is usually had in. */
export const standardCode = (printings: readonly VariantCode[]): VariantCode =>
  PRIMARY_VARIANT_ORDER.find((code) => printings.includes(code)) ?? printings[0] ?? 'n';

/** Which of a card's printings an older code means; "no" is the standard one. */
export function printingFor(printings: readonly VariantCode[], olderCode: string): VariantCode {
  const meant = Object.hasOwn(MEANINGS, olderCode) ? MEANINGS[olderCode]! : [olderCode];
  const found = olderCode === 'no' ? undefined : meant.find((code) => printings.includes(code));
  return found ?? standardCode(printings);
}

const LARGEST_ID = 2_147_483_647;

/** Whether an id of the older generation can be used unchanged in today's catalogue. */
export const isFallbackId = (id: string): boolean => /^[1-9]\d*$/.test(id) && Number(id) <= LARGEST_ID;
