/**
 * Rows that the older generation stored name a printing that can only be translated once the card itself is at hand.
 * Until then they keep the older code in `v3Variant`.
 */
import type { VariantCode } from './variantTypes';
import { isFilledText } from '@app/utils/validation';
import { printingFor } from '@formats/v3PrintingCodes';

interface Row {
  variant?: unknown;
  v3Variant?: unknown;
}

interface Printed {
  variants: readonly VariantCode[];
}

/** The older code that waits for its translation. */
export function pendingV3Variant({ variant, v3Variant }: Row): string | null {
  if (isFilledText(v3Variant)) return v3Variant;
  return variant === 'no' ? 'no' : null;
}

/** Undefined while there is nothing to do, and null for a card that has no printings. */
export function translatedVariant(
  row: Row,
  item: Printed | null | undefined,
): VariantCode | null | undefined {
  const pending = pendingV3Variant(row);
  if (pending === null || !item) return undefined;
  if (item.variants.length === 0) return null;
  return isFilledText(row.variant) && row.variant !== 'no'
    ? row.variant
    : printingFor(item.variants, pending);
}

/** The rows with every printing that can be translated by now, or null when there was none. */
export function resolveV3Variants<Stored extends Row & { cardId: string }>(
  rows: Readonly<Record<string, Stored>>,
  itemOf: (cardId: string) => Printed | null | undefined,
): Record<string, Stored> | null {
  const changed: Record<string, Stored> = {};
  for (const [key, row] of Object.entries(rows)) {
    const printing = row instanceof Object ? translatedVariant(row, itemOf(row.cardId)) : undefined;
    if (printing === undefined) continue;
    const { variant: _, v3Variant: __, ...rest } = row;
    changed[key] = { ...rest, ...(printing !== null && { variant: printing }) } as Stored;
  }
  return Object.keys(changed).length > 0 ? { ...rows, ...changed } : null;
}
