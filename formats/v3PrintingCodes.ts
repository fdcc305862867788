/** Translates the printing codes of the app's older generation ("v3"), which stored collections may still contain. */
import { PRIMARY_VARIANT_ORDER, type VariantCode } from './printings.ts';

/**
 * For each older code the present codes that it may mean, the likeliest first. Codes that aren't listed have kept their
 * meaning.
 */
const MEANINGS: Readonly<Record<string, readonly VariantCode[]>> = {
  ho: ['h'],
  fi: ['fi', 'fih'],
  fs: ['fih', 'fi'],
  sh: ['sh', 'shh'],
  fo: [],
};

/** A card's usual printing. */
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
