/** The differences between the three catalogues, and readers for raw columns of an item. */
import type { CategoryId } from './regions';

export const PC_PRICED_CATEGORY_IDS: readonly number[] = [1001];

/** A column's name as it stands in queries. */
type PriceColumn = 'pc_market' | 'tcgp_market';

export const priceColumn = (categoryId: unknown): PriceColumn =>
  PC_PRICED_CATEGORY_IDS.includes(categoryId as number) ? 'pc_market' : 'tcgp_market';

/** One source prices a catalogue; the other never stands in for it. */
export function pickPrice(categoryId: unknown, tcgpMarket: unknown, pcMarket: unknown): number | null {
  const price = priceColumn(categoryId) === 'pc_market' ? pcMarket : tcgpMarket;
  return Number.isFinite(price) ? (price as number) : null;
}

// prettier-ignore
export const RARITIES_BY_CATEGORY: Readonly<Record<CategoryId, readonly string[]>> = {
  3: [
    'Common', 'Uncommon', 'Rare', 'Holo Rare', 'Double Rare', 'Illustration Rare', 'Rare BREAK', 'Rare Ace',
    'Ultra Rare', 'Special Illustration Rare', 'ACE SPEC Rare', 'Shiny Rare', 'Shiny Holo Rare', 'Amazing Rare',
    'Radiant Rare', 'Prism Rare', 'Hyper Rare', 'Secret Rare', 'Shiny Ultra Rare', 'Mega Attack Rare',
    'Mega Hyper Rare', 'Classic Collection', 'Black White Rare', 'Promo',
  ],
  85: [
    'Common', 'Common Holo', 'Uncommon', 'Rare', 'Holo Rare', 'Double Rare', 'Triple Rare', 'Super Rare',
    'Super Rare Holo', 'Art Rare', 'Ultra Rare', 'Special Art Rare', 'Character Rare', 'Character Super Rare',
    'ACE Rare', 'Trainer Rare', 'Prism Rare', 'Hyper Rare', 'Shiny Rare', 'Shiny Secret Rare', 'Kagayaku',
    'Amazing Rare', 'Mega Attack Rare', 'Mega Ultra Rare', 'Rare Holo LEGEND', 'Rare Holo LV.X', 'Shining', 'Promo',
  ],
  1001: [
    'Common', 'Uncommon', 'Rare', 'Double Rare', 'Art Rare', 'Super Rare', 'Special Art Rare', 'Ultra Rare',
    'Hyper Rare', 'Shiny Rare', 'Promo',
  ],
};

/** Miscellaneous series, which are listed after all others in this order. */
export const SERIES_TRAILING_ORDER: Readonly<Record<CategoryId, readonly string[]>> = {
  3: ['Other', 'Trainer Kits', "McDonald's Promos", 'POP Series'],
  85: ['Promos & Special', 'Other'],
  1001: ['Decks & Starter Sets', 'Promos & Special'],
};

/** The app's own group of sets that belong to no series. */
export const OTHER_SERIES_ID = 0;
/** The ids of the catalogue's own series of that kind, which the app shows as one with its group. */
export const OTHER_SERIES_ROW_ID: Readonly<Partial<Record<CategoryId, number>>> = { 3: 100018, 85: 100117 };

export type Supertype = 'Pokémon' | 'Trainer' | 'Energy' | 'Not Set';

export const SEALED_TYPES = [
  'booster_pack',
  'booster_box',
  'booster_bundle',
  'elite_trainer_box',
  'blister',
  'tin',
  'mini_tin',
  'premium_collection',
  'collection_box',
  'build_and_battle',
  'deck',
  'case',
  'other',
] as const;
export type SealedType = (typeof SEALED_TYPES)[number];

/** "004/198" in its two parts, zeros kept. */
export interface PrintedNumber {
  num: string;
  total: string;
}

export function splitPrintedNumber(text: string | null | undefined): PrintedNumber | null {
  const [, num, total] = /^\s*([0-9]+)\s*\/\s*([0-9]+)\s*$/.exec(text ?? '') ?? [];
  return num && total ? { num, total } : null;
}

export const printedTotalOf = (text: string | null | undefined): string | null =>
  splitPrintedNumber(text)?.total ?? null;

const STORED_SUPERTYPES: Readonly<Record<string, Supertype>> = {
  pokemon: 'Pokémon',
  trainer: 'Trainer',
  energy: 'Energy',
};
const TRAINER_CARD = /^(trainer.*|supporter|item|stadium|tool|technical machine|pokemon tool)$/s;

export function deriveSupertype(
  dexIds: readonly string[],
  types: readonly string[],
  subtypes: readonly string[],
  stored: string | null | undefined,
): Supertype {
  if (stored && Object.hasOwn(STORED_SUPERTYPES, stored)) return STORED_SUPERTYPES[stored]!;
  if (dexIds.length > 0) return 'Pokémon';
  const words = [...types, ...subtypes].map((word) => String(word).trim().toLowerCase());
  if (words.some((word) => word.endsWith('energy'))) return 'Energy';
  return words.some((word) => TRAINER_CARD.test(word)) ? 'Trainer' : 'Not Set';
}

/** Sealed products keep their kind in the column that holds a card's supertype. */
export const sealedTypeOf = (productType: unknown, stored: unknown): SealedType | null =>
  productType === 2 && SEALED_TYPES.includes(stored as SealedType) ? (stored as SealedType) : null;
