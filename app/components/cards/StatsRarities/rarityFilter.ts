/** The filter behind a rarity that was tapped. */
import { UNKNOWN_RARITY, type CardFilter } from '@app/lib/cardFilter';
import { aliasesOfBucket, rarityAliasMap } from '@app/lib/catalog/rarity';

const UNKNOWN = 'NA';

/** Lets through every name that the catalogue has for the rarity. */
export function filterOfRarity(bucket: string): CardFilter {
  const names = bucket === UNKNOWN ? [...aliasesOfBucket(bucket), UNKNOWN_RARITY] : aliasesOfBucket(bucket);
  return { rarity: Object.fromEntries(names.map((name) => [name, true])) };
}

export function rarityOfFilter(filter: CardFilter | undefined): string | null {
  const names = filter?.rarity;
  if (!names) return null;
  if (names[UNKNOWN_RARITY]) return UNKNOWN;
  const known = Object.keys(names).find((name) => Object.hasOwn(rarityAliasMap, name));
  return known === undefined ? null : rarityAliasMap[known]!;
}
