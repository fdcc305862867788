/**
 * The catalogue names rarities differently from era to era and from country to country. They are folded into 16
 * buckets for statistics and filters, and ranked on one ladder for sorting.
 */
import common from '../../assets/symbols/common.svg';
import doubleRare from '../../assets/symbols/double_rare.svg';
import futuristicRare from '../../assets/symbols/futuristic_rare.svg';
import holoRare from '../../assets/symbols/holo_rare.svg';
import hyperRare from '../../assets/symbols/hyper_rare.svg';
import illustrationRare from '../../assets/symbols/illustration_rare.svg';
import pikachuRare from '../../assets/symbols/pikachu_rare.svg';
import promo from '../../assets/symbols/promo.svg';
import rare from '../../assets/symbols/rare.svg';
import rgbRare from '../../assets/symbols/rgb_rare.svg';
import secretRare from '../../assets/symbols/secret_rare.svg';
import specialIllustrationRare from '../../assets/symbols/special_illustration_rare.svg';
import tripleRare from '../../assets/symbols/triple_rare.svg';
import ultraRare from '../../assets/symbols/ultra_rare.svg';
import uncommon from '../../assets/symbols/uncommon.svg';
import unknown from '../../assets/symbols/unknown.svg';

/**
 * One of the groups that rarity texts are folded into. Other code passes buckets around by `id`
 * and comes back here for what is drawn: the label, the symbol and its scale.
 */
export interface RarityBucket {
  /**
   * The short code that ties the tables of this module together: it is the key of `rarityDataMap`
   * and of `ALIASES`, and what `rarityAliasMap` gives for a text. A code used in `ALIASES` must
   * also stand in `rarityDataList`, or `getRarityData` would return undefined in spite of its
   * type.
   */
  id: string;
  /**
   * The name shown for category 3; `getRarityDisplayLabel` takes `labelJp` for the other
   * categories.
   */
  label: string;
  /** As Japanese and Chinese sets call it. */
  labelJp: string;
  /** The address of its symbol. */
  image: string;
  /** How much larger than others the symbol is drawn, to look alike. */
  imageScale: number;
}

/**
 * Takes its values by position, so that each bucket fits on one row of the table below. `label`
 * and `labelJp` are both plain strings, so the compiler does not notice when they are swapped.
 */
const bucket = (
  id: string,
  label: string,
  labelJp: string,
  image: string,
  imageScale: number,
): RarityBucket => ({ id, label, labelJp, image, imageScale });

/** In the order in which buckets are shown. */
export const rarityDataList: readonly RarityBucket[] = [
  bucket('NA', 'Unknown', 'Unknown', unknown, 0.9),
  bucket('C', 'Common', 'Common', common, 1),
  bucket('U', 'Uncommon', 'Uncommon', uncommon, 1.1),
  bucket('R', 'Rare', 'Rare', rare, 1.25),
  bucket('RH', 'Rare Holo', 'Holo Rare', holoRare, 1.25),
  bucket('PKR', 'Pikachu Rare', 'Pikachu Rare', pikachuRare, 1.25),
  bucket('RR', 'Double Rare', 'Double Rare', doubleRare, 1.66),
  bucket('RRR', 'Triple Rare', 'Triple Rare', tripleRare, 1.5),
  bucket('SR', 'Ultra Rare', 'Super Rare', ultraRare, 1.66),
  bucket('AR', 'Illustration Rare', 'Art Rare', illustrationRare, 1.25),
  bucket('SAR', 'Special Illustration Rare', 'Special Art Rare', specialIllustrationRare, 1.66),
  bucket('UR', 'Hyper Rare', 'Ultra Rare', hyperRare, 1.5),
  bucket('FR', 'Futuristic Rare', 'Futuristic Rare', futuristicRare, 1.25),
  bucket('RGB', 'RGB Rare', 'RGB Rare', rgbRare, 1.25),
  bucket('RS', 'Secret Rare', 'Secret Rare', secretRare, 1.25),
  bucket('PR', 'Promo', 'Promo', promo, 1.25),
];

/**
 * The same bucket objects by id. This is an ordinary object and so inherits names such as
 * `constructor`; an id from elsewhere has to be tested with `Object.hasOwn` before it is looked
 * up, as `bucketLabel` does.
 */
export const rarityDataMap: Readonly<Record<string, RarityBucket>> = Object.fromEntries(
  rarityDataList.map((bucket) => [bucket.id, bucket]),
);

// prettier-ignore
const ALIASES: Readonly<Record<string, readonly string[]>> = {
  NA: ['None'],
  C: ['Common'],
  U: ['Uncommon'],
  R: ['Rare'],
  RH: ['Rare Holo', 'Classic Collection', 'Holo Rare', 'Common Holo'],
  PKR: ['Pikachu Rare'],
  RR: ['Double Rare', 'Rare Holo V', 'Rare Holo GX'],
  RRR: ['Triple Rare', 'Rare Holo VSTAR', 'Rare Holo VMAX'],
  SR: [
    'Ultra Rare', 'Rare Holo EX', 'Rare Holo LV.X', 'Rare Ultra', 'Rare Prime', 'Rare Prism Star',
    'Rare BREAK', 'Super Rare', 'Prism Rare', 'Trainer Rare', 'Super Rare Holo', 'Ultra-Rare Common',
    'Ultra-Rare Uncommon',
  ],
  AR: [
    'Illustration Rare', 'Rare Shiny', 'SHINY_RARE', 'Radiant Rare', 'Amazing Rare',
    'Trainer Gallery Rare Holo', 'Trainer Gallery Rare Holo V', 'Shiny Holo Rare', 'Art Rare',
    'Shiny Rare', 'Kagayaku', 'Character Rare',
  ],
  SAR: [
    'Special Illustration Rare', 'Trainer Gallery Rare Ultra', 'Special Art Rare', 'Character Super Rare',
  ],
  UR: ['Hyper Rare', 'Black White Rare', 'Mega Ultra Rare', 'Mega Attack Rare'],
  FR: ['Futuristic Rare'],
  RGB: ['RGB Rare'],
  RS: [
    'Rare Secret', 'Rare Rainbow', 'Rare ACE', 'ACE SPEC Rare', 'Rare Shiny GX', 'SHINY_ULTRA_RARE',
    'LEGEND', 'Rare Holo Star', 'Rare Shining', 'Trainer Gallery Rare Secret', 'Rare Ace', 'Secret Rare',
    'Shiny Ultra Rare', 'Shiny Secret Rare', 'ACE Rare', 'Shining', 'Rare Holo LEGEND', 'Mega Hyper Rare',
  ],
  PR: ['Promo'],
};

/** The catalogue's rarity texts with their buckets. */
export const rarityAliasMap: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(ALIASES).flatMap(([id, texts]) => texts.map((text) => [text, id])),
);

/** The catalogue's rarity texts from the lowest to the highest. */
// prettier-ignore
export const raritiesOrder: readonly string[] = [
  'Common', 'Common Holo', 'Uncommon', 'Ultra-Rare Common', 'Ultra-Rare Uncommon', 'Rare', 'Holo Rare',
  'Rare Holo', 'Pikachu Rare', 'Double Rare', 'Triple Rare', 'Rare Holo V', 'Rare Holo EX',
  'Rare Holo VMAX', 'Rare Holo VSTAR', 'Rare Prime', 'Rare BREAK', 'Classic Collection', 'Rare Prism Star',
  'Radiant Rare', 'Kagayaku', 'Art Rare', 'Illustration Rare', 'Trainer Gallery Rare Holo',
  'Trainer Gallery Rare Holo V', 'Character Rare', 'Shiny Rare', 'Shiny Holo Rare', 'Rare Shiny',
  'Amazing Rare', 'Super Rare', 'Rare Ultra', 'Rare Holo LV.X', 'Rare Holo Star', 'Rare Shining',
  'Shining', 'Rare ACE', 'Rare Ace', 'ACE Rare', 'ACE SPEC Rare', 'Rare Secret', 'Secret Rare',
  'Rare Rainbow', 'Rare Holo LEGEND', 'LEGEND', 'Black White Rare', 'Mega Ultra Rare', 'Ultra Rare',
  'Rare Holo GX', 'Special Art Rare', 'Special Illustration Rare', 'Trainer Gallery Rare Ultra',
  'Character Super Rare', 'Rare Shiny GX', 'Shiny Secret Rare', 'Shiny Ultra Rare', 'Hyper Rare',
  'Mega Hyper Rare', 'Mega Attack Rare', 'Futuristic Rare', 'RGB Rare', 'Promo', 'Trainer Rare',
  'Prism Rare', 'Super Rare Holo',
];

/**
 * What `getRarityData` falls back on. It is read while the module loads, so it has to stay below
 * `rarityDataMap`.
 */
const UNKNOWN = rarityDataMap.NA!;

/**
 * Finds the bucket id by the exact text, case and hyphens included: 'Rare Holo V' gives 'RR',
 * while 'rare holo v' gives undefined. Null, undefined and unlisted texts give undefined too, but
 * 'None' is listed and gives 'NA', so callers that look for the unknown have to handle both. The
 * own-property test keeps a text like 'toString' from finding an inherited function.
 */
const bucketOf = (rarity: string | null | undefined): string | undefined =>
  rarity != null && Object.hasOwn(rarityAliasMap, rarity) ? rarityAliasMap[rarity] : undefined;

/**
 * There is a bucket for every input: what `bucketOf` does not know becomes the 'NA' bucket, so
 * callers can draw the result without a check. Use `rarityBucketIdOf` where the unknown has to be
 * told apart.
 */
export const getRarityData = (rarity: string | null | undefined): RarityBucket =>
  rarityDataMap[bucketOf(rarity) ?? UNKNOWN.id]!;

/**
 * The classes that a rarity text must match word for word. 'Rare Holo' is left out because it is
 * the fallback of `getRarityBucket`, not something that is searched for.
 */
const BULK_CLASSES = ['Common', 'Uncommon', 'Rare', 'Promo'] as const;
/**
 * Derived from the list, so a class added there joins the type by itself; `as const` keeps the
 * names as literals for this.
 */
type BulkClass = (typeof BULK_CLASSES)[number] | 'Rare Holo';

/** The five classes by which cards are counted in bulk. */
export const getRarityBucket = (rarity: string | null | undefined): BulkClass =>
  BULK_CLASSES.find((name) => name === rarity) ?? 'Rare Holo';

/**
 * Gives the bucket id where there is a real one, and null where the rarity is unknown, unlike
 * `getRarityData`, which hands out the 'NA' bucket.
 */
export function rarityBucketIdOf(rarity: string | null | undefined): string | null {
  const id = bucketOf(rarity);
  // Both kinds of unknown end as null: a text that is not listed, and 'None', which is listed
  // under 'NA'.
  return id === undefined || id === UNKNOWN.id ? null : id;
}

/**
 * Shared by all calls with an unknown id, so that they too get the same list each time; a fresh
 * `[]` would look like a change to code that compares by identity.
 */
const NONE: readonly string[] = [];

/** Every text of a bucket; the same list on every call. */
export const aliasesOfBucket = (id: string): readonly string[] =>
  Object.hasOwn(ALIASES, id) ? ALIASES[id]! : NONE;

/** The bucket's place among the others, to break ties. */
export function bucketOrder(id: string): number {
  // The place comes from the order of `rarityDataList`, so moving a row there changes this order
  // as well: 'NA' is 0, 'C' is 1 and 'PR' is 15.
  const place = rarityDataList.findIndex((bucket) => bucket.id === id);
  // `findIndex` gives -1 for an unknown id, which would sort before 'NA'; Infinity puts it behind
  // the known ones.
  return place < 0 ? Infinity : place;
}

/** English sets have names of their own; Japanese and Chinese ones share theirs. */
export const getRarityDisplayLabel = (categoryId: number, label: string, labelJp: string): string =>
  categoryId === 3 ? label : labelJp;

/**
 * The same id can read differently by category: 'UR' is 'Hyper Rare' in category 3 and 'Ultra
 * Rare' in 85, where 'SR' is 'Super Rare'.
 */
export function bucketLabel(categoryId: number, id: string): string {
  const bucket = Object.hasOwn(rarityDataMap, id) ? rarityDataMap[id]! : undefined;
  // An id without a bucket is shown as it stands, so the label is not left undefined.
  return bucket ? getRarityDisplayLabel(categoryId, bucket.label, bucket.labelJp) : id;
}
