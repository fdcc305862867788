/** Converts scanned cards to copies for a list. */
import type { ScannedCard } from '@app/actions/collectionActions';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradeApplies, isScanGrade } from '@app/lib/catalog/grading';
import { peekItem } from '@app/lib/catalog/itemCache';
import { storedLanguage } from '@app/lib/catalog/languages';
import { conditionApplies } from '@app/lib/catalog/regions';
import { translatedVariant } from '@app/lib/catalog/v3Variants';
import { collectionVariantCodes, resolveDefaultVariant } from '@app/lib/catalog/variantTypes';
import { isCondition } from '@app/lib/userData/fields';
import type { PlainAdd } from '../sync/collectionRows';
import { clampCopies } from './bulkAddCards';

/**
 * Each scan adds its copies to exactly one of the two counts, so together they give all the copies
 * scanned.
 */
interface ScanListAdds {
  adds: PlainAdd[];
  /** Counted in copies, like `skipped`. */
  added: number;
  skipped: number;
}

/** The items must have been loaded. Scans whose item or grade is unknown are left out and counted. */
export function scanListAdds(cards: readonly (ScannedCard | undefined)[], preference: string): ScanListAdds {
  const result: ScanListAdds = { adds: [], added: 0, skipped: 0 };
  for (const card of cards) {
    // A missing qty counts as 1 and large ones are limited, so 120 becomes 99. An undefined scan
    // also counts as one copy, which is then skipped.
    const copies = clampCopies(card?.qty ?? 1);
    const add = card && plainAddOf(card, copies, preference);
    if (add) result.adds.push(add);
    // Adds copies and not scans: a refused scan with a qty of 2 raises skipped by 2.
    result[add ? 'added' : 'skipped'] += copies;
  }
  return result;
}

/**
 * Makes one scan fit what its item allows, and gives null only for an unknown item or an invalid
 * grade. Other unsuitable details are replaced.
 */
function plainAddOf(card: ScannedCard, add: number, preference: string): PlainAdd | null {
  const item = peekItem(card.cardId);
  // peekItem only looks in the cache, so an item that has not been loaded is treated as unknown.
  if (!item || (card.grade && !isScanGrade(card.grade))) return null;
  const codes = collectionVariantCodes(item);
  // A translated older printing name wins over the variant that the scan carries.
  const named = translatedVariant(card, item) ?? card.variant;
  const isListed = named !== undefined && codes.includes(named);
  // A printing that the item does not have is replaced and not refused. A card with "h" and "rh"
  // scanned as "n" gets "h" when the preference is "primary".
  const variant = isListed ? named : (resolveDefaultVariant(item, preference) ?? codes[0]!);
  // A valid grade on an item that cannot be graded, such as a box, is dropped while the copy is
  // still added.
  const grade = card.grade && gradeApplies(item) ? card.grade : null;
  // Graded copies have no condition. Others get the scanned one, or "NM" if that is missing or
  // invalid, provided the item takes a condition at all.
  const takesCondition = !grade && conditionApplies(item);
  return {
    itemId: String(card.cardId),
    variant,
    grade: grade && { company: grade.company, name: grade.name, number: grade.number ?? null },
    condition: takesCondition ? (isCondition(card.condition) ? card.condition : 'NM') : null,
    language: storedLanguage(categoryLanguages(item.categoryId), card.language),
    add,
  };
}
