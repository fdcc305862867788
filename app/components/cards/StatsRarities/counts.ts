/** How many of a list's cards there are and how many the user owns, by rarity and by printing. */
import type { ListKeys } from '@app/lib/cardFilter';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { getRarityData, rarityDataList } from '@app/lib/catalog/rarity';
import { isSealed } from '@app/lib/catalog/regions';
import type { OwnedMap } from '@app/lib/userData/changes';

type Counts = Readonly<Record<string, number>>;

export interface CollectedStats {
  readonly countsTotal: number;
  readonly countsCollected: number;
  /** By bucket; each is there, with 0 at least. */
  readonly rarityCountsTotal: Counts;
  readonly rarityCountsCollected: Counts;
  /** By printing; only those that occur. */
  readonly variantCountsTotal: Counts;
  readonly variantCountsCollected: Counts;
}

type Ids = readonly string[];

const NO_KEYS: ListKeys = new Map();

const noRarities = (): Record<string, number> => Object.fromEntries(rarityDataList.map(({ id }) => [id, 0]));

const countOne = (counts: Record<string, number>, name: string) => (counts[name] = (counts[name] ?? 0) + 1);

/** The ids' cards: sealed products have neither rarity nor printings, and what isn't loaded can't be counted. */
function cardsOf(ids: Ids, keys: ListKeys): CatalogListKey[] {
  return ids.flatMap((id) => {
    const key = keys.get(id);
    return key && !isSealed(key) ? [key] : [];
  });
}

export function countRarities(ids: Ids, keys: ListKeys): Counts {
  const counts = noRarities();
  for (const { rarity } of cardsOf(ids, keys)) countOne(counts, getRarityData(rarity).id);
  return counts;
}

export function countVariants(ids: Ids, keys: ListKeys): Counts {
  const counts: Record<string, number> = {};
  for (const { variants } of cardsOf(ids, keys)) for (const variant of variants) countOne(counts, variant);
  return counts;
}

export function getCollectedStats(ids: Ids, owned: OwnedMap, keys: ListKeys = NO_KEYS): CollectedStats {
  const cards = ids.filter((id) => {
    const key = keys.get(id);
    return !key || !isSealed(key);
  });
  const collected = cards.filter((id) => owned.has(id));
  const variants: Record<string, number> = {};
  for (const id of collected) {
    // A copy may be kept under a printing that the catalogue doesn't list, or no longer does: it is owned, but fills
    // no place among those that there are.
    for (const variant of keys.get(id)?.variants ?? [])
      if (owned.get(id)!.variants[variant]) countOne(variants, variant);
  }
  return {
    countsTotal: cards.length,
    countsCollected: collected.length,
    rarityCountsTotal: countRarities(cards, keys),
    rarityCountsCollected: countRarities(collected, keys),
    variantCountsTotal: countVariants(cards, keys),
    variantCountsCollected: variants,
  };
}
