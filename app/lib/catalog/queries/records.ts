/** The records of items and sets that screens read. They are shared between screens: nobody changes them. */
import type { SealedType, Supertype } from '../categories';
import type { GradedTiers } from '../grading';
import type { CardLanguage } from '../languages';
import type { ChangeWindow, ItemId, CategoryId } from '../regions';
import type { VariantCode } from '../variantTypes';

/** 1 is a single card, 2 a sealed product. */
export type ProductType = 1 | 2;

/** What played copies of one printing cost, in US dollars. */
export interface ConditionPrices {
  lp: number | null;
  mp: number | null;
  hp: number | null;
  dmg: number | null;
}

/** As much of an item as sorting and filtering need, so that a list of thousands is light. */
export interface CatalogListKey {
  id: ItemId;
  categoryId: CategoryId;
  productType: ProductType;
  name: string;
  number: string | null;
  rarity: string | null;
  /** In printing order. */
  variants: readonly VariantCode[];
  types: readonly string[];
  subtypes: readonly string[];
  dexIds: readonly string[];
  supertype: Supertype;
  sealedType: SealedType | null;
  setId: number | null;
  setReleaseDate: string | null;
  /** The market price in US dollars, from the source that the category is priced from. */
  headline: number | null;
}

export interface CatalogItem extends CatalogListKey {
  /** The name in its own script, where the catalogue has a second one. */
  nameLocal: string | null;
  /** As printed after the slash. */
  printedTotal: string | null;
  artist: string | null;
  image: string | null;
  active: boolean;
  setName: string | null;
  setType: string | null;
  /** In percent. */
  changes: Readonly<Record<ChangeWindow, number | null>>;
  /** By printing: near mint for cards, unopened for sealed products. */
  prices: Readonly<Record<VariantCode, number | null>>;
  /** These two hold only printings that have such prices. */
  conditionPrices: Readonly<Record<VariantCode, ConditionPrices>>;
  gradedPrices: Readonly<Record<VariantCode, GradedTiers>>;
  /** Its set's where it has none of its own; null where its category decides. */
  languages: readonly CardLanguage[] | null;
}

export interface CatalogSet {
  id: number;
  categoryId: CategoryId;
  parentSetId: number | null;
  seriesId: number | null;
  seriesName: string | null;
  name: string;
  code: string | null;
  abbreviation: string | null;
  logo: string | null;
  symbol: string | null;
  setType: string | null;
  releaseDate: string | null;
  itemCountCards: number;
  itemCountSealed: number;
  active: boolean;
}
