/** The options that can be set for many cards at once: only those that make sense for all or most of them. */
import { categoryLanguages, languageOrder } from '@app/lib/catalog/categoryLanguages';
import {
  availableLanguages,
  defaultLanguage,
  initialLanguage,
  storedLanguage,
  type CardLanguage,
} from '@app/lib/catalog/languages';
import type { ItemPrintings } from '@app/lib/catalog/queries';
import { isCategoryId, type CategoryId } from '@app/lib/catalog/regions';
import { DEFAULT_VARIANT_PREF, pickerVariantCodes } from '@app/lib/catalog/variantTypes';

export interface BulkOptions {
  /** Begins with "primary", each card's main printing; empty where no card has any. */
  variants: readonly string[];
  hasConditions: boolean;
  /** Null where the cards have no languages in common to choose from. */
  language: { category: CategoryId; codes: readonly CardLanguage[]; initial: CardLanguage | null } | null;
}

export function bulkOptions(ids: readonly string[], printings: ItemPrintings): BulkOptions {
  const printed = new Set([...printings.variantsById.values()].flat());
  return {
    variants:
      printed.size === 0
        ? []
        : pickerVariantCodes().filter((code) => code === DEFAULT_VARIANT_PREF || printed.has(code)),
    hasConditions: ids.some((id) => printings.conditionIds.has(id)),
    language: languageChoice(ids, printings),
  };
}

function languageChoice(
  ids: readonly string[],
  { categoryById, languagesById }: ItemPrintings,
): BulkOptions['language'] {
  // A card that the catalogue doesn't have counts as one of another category.
  const [category, ...others] = new Set(ids.map((id) => categoryById.get(id)));
  if (others.length > 0 || !isCategoryId(category)) return null;
  const list = categoryLanguages(category);
  const items = ids.map((id) => ({ languages: languagesById.get(id) }));
  const codes = languageOrder(items.flatMap((item) => availableLanguages(item, list)));
  if (codes.length === 0) return null;

  const [first, ...different] = new Set(items.map((item) => initialLanguage(item, list)));
  const usual = defaultLanguage(list);
  const initial = different.length === 0 ? first : (codes.find((code) => code === usual) ?? codes[0]);
  return { category, codes, initial: storedLanguage(list, initial) };
}
