/** The results of joining the user's data with the catalogue. All money is in US dollars. */
import type { IndexWindow } from '@formats/marketFiles';
import type { Supertype } from '@app/lib/catalog/categories';
import type { ProductType } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import type { WatchGrade } from '../fields';

/** By how many percent a market price has moved. */
export type WindowPcts = Record<IndexWindow, number | null>;

export interface ListValueStats {
  totalValue: number;
  /** Copies without a value. */
  countMissingValue: number;
  /** Copies by rarity bucket, every bucket in its order. */
  rarityCounts: Record<string, number>;
  sealedCount: number;
  sealedUniques: number;
}

/** What the catalogue says of an item; the same object for all rows of the item in one answer. */
export interface AnalyticsItemFields {
  inCatalog: boolean;
  categoryId: CategoryId | null;
  productType: ProductType;
  hasPrintings: boolean;
  setId: number | null;
  /** Null for sealed products and for what the catalogue doesn't have. */
  rarityBucket: string | null;
  types: string[];
  supertype: Supertype;
  species: number[];
  artist: string | null;
  headlineUsd: number | null;
  pct: WindowPcts;
}

/** How a copy came by its value. */
export type ValueBasis = 'none' | 'fixed' | 'modifier' | 'graded' | 'condition' | 'market';

/** Copies of a list that are worth the same and cost the same. */
export interface AnalyticsRow extends AnalyticsItemFields {
  listId: string;
  itemId: number;
  variant: string;
  condition: string | null;
  grader: string | null;
  grade: WatchGrade | null;
  /** The graded prices of the printing as the catalogue stores them, for near-mint raw copies. */
  gradedTiersJson: string | null;
  qty: number;
  unitUsd: number | null;
  /** 0 when unpriced. */
  valueUsd: number;
  costUsd: number | null;
  /** What a played copy would be worth near mint. */
  nmUnitUsd: number | null;
  basis: ValueBasis;
}

/** One watched version, valued as one copy. */
export interface WatchlistAnalyticsRow extends AnalyticsRow {
  clientId: string;
  /** Whether the user has a copy of this version. */
  owned: boolean;
  addedAt: number;
  /** The version as the entry names it; null is any printing, or ungraded. */
  named: { variant: string | null; grade: WatchGrade | null };
  versionKey: string;
  /** The watchlists that hold it. */
  lists: string[];
}
