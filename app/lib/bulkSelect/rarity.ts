import { getRarityBucket } from '@app/lib/catalog/rarity';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { isSealed } from '@app/lib/catalog/regions';

/** In the order in which they are offered. */
export const BULK_RARITY_BUCKETS = ['Common', 'Uncommon', 'Rare', 'Rare Holo', 'Promo'] as const;

export type BulkRarityBucket = (typeof BULK_RARITY_BUCKETS)[number];

/** What the catalogue knows of each card of a list, by the card's id as text. */
export type BulkKeys = ReadonlyMap<string, Pick<CatalogListKey, 'rarity' | 'productType'>>;

export const bulkRarityBucket = (
  key: Pick<CatalogListKey, 'rarity' | 'productType'> | undefined,
): BulkRarityBucket | undefined => (key && !isSealed(key) ? getRarityBucket(key.rarity) : undefined);

export function countRaritiesForBulk(
  ids: readonly string[],
  keys: BulkKeys,
): Record<BulkRarityBucket, number> {
  const counts = { Common: 0, Uncommon: 0, Rare: 0, 'Rare Holo': 0, Promo: 0 };
  for (const id of ids) {
    const bucket = bulkRarityBucket(keys.get(id));
    if (bucket) counts[bucket]++;
  }
  return counts;
}
