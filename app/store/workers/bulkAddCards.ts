/** Works out which printings of each card a bulk add puts into a list. */
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { preferredLanguage } from '@app/lib/catalog/languages';
import type { ItemPrintings } from '@app/lib/catalog/queries';
import { isCategoryId } from '@app/lib/catalog/regions';
import {
  DEFAULT_VARIANT_PREF,
  NO_PRINTING_VARIANT,
  resolveDefaultVariant,
} from '@app/lib/catalog/variantTypes';
import type { Condition } from '@app/lib/userData/fields';
import type { PlainAdd } from '../sync/collectionRows';

/** Item id → printing → copies to add. */
export type BulkAddPlan = ReadonlyMap<string, Readonly<Record<string, number>>>;

/** Limits the copies that one step may add to between 1 and 99. */
export const clampCopies = (quantity: number): number => Math.min(99, Math.max(1, Math.floor(quantity) || 1));

/** Cards that the catalogue doesn't know, or that have none of the printings, are left out. */
export function buildBulkAddCards(
  cardIds: readonly string[],
  variants: readonly string[],
  variantsById: ReadonlyMap<string, readonly string[]>,
  quantity: number,
): BulkAddPlan {
  const copies = clampCopies(quantity);
  const plan = new Map<string, Record<string, number>>();
  for (const id of cardIds) {
    const printed = variantsById.get(id);
    if (!printed) continue;
    const chosen = printed.length
      ? variants
          .map((code) =>
            code === DEFAULT_VARIANT_PREF ? resolveDefaultVariant({ variants: printed }, code) : code,
          )
          .filter((code) => code !== null && printed.includes(code))
      : [NO_PRINTING_VARIANT];
    if (chosen.length > 0) plan.set(id, Object.fromEntries(chosen.map((code) => [code, copies])));
  }
  return plan;
}

export function plannedAdds(
  plan: BulkAddPlan,
  { conditionIds, languagesById, categoryById }: ItemPrintings,
  condition: Condition,
  language: string | null,
): PlainAdd[] {
  return [...plan].flatMap(([itemId, copies]) => {
    const category = categoryById.get(itemId);
    const offered = categoryLanguages(isCategoryId(category) ? category : null);
    const version = {
      itemId,
      condition: conditionIds.has(itemId) ? condition : null,
      language: preferredLanguage({ languages: languagesById.get(itemId) }, offered, language),
    };
    return Object.entries(copies).map(([variant, add]) => ({ ...version, variant, add }));
  });
}
