/**
 * Public files about the market: price indexes from the card-data service, and statistics of all collectors from the
 * backend. There is one file of each kind for every category, and the backend also publishes a list of its files.
 */

/** A day such as "2024-05-01" and its value; files may add more. */
export type IndexPoint = readonly [day: string, value: number, ...rest: unknown[]];
/** In the order of days. */
export type IndexSeries = readonly IndexPoint[];

export const INDEX_WINDOWS = ['7d', '30d', '3m', '6m', '1yr'] as const;
export type IndexWindow = (typeof INDEX_WINDOWS)[number];
export const WINDOW_DAYS: Readonly<Record<IndexWindow, number>> = {
  '7d': 7,
  '30d': 30,
  '3m': 90,
  '6m': 180,
  '1yr': 365,
};
/** Fractions: 0.05 is a rise by 5 %. Null where the series doesn't span the window. */
export type IndexChange = Readonly<Record<IndexWindow, number | null>>;

interface FileHead {
  categoryId: number;
  schemaVersion: 1;
  generatedAt: string;
}

export interface MarketIndexPayload extends FileHead {
  series: { singles: IndexSeries; sealed: IndexSeries };
  /** Items that are sold so rarely that their prices mean little. */
  illiquidItemIds: readonly number[];
}

interface IndexEntry {
  setId: number;
  /** The number of items with a price. */
  pricedCount: number;
  startDay: string;
  change: IndexChange;
  series: IndexSeries;
}

export interface SetIndexEntry extends IndexEntry {
  /** US dollars. */
  value: number;
  cardCount: number;
}

export interface SealedSetIndexEntry extends IndexEntry {
  productCount: number;
}

export interface SetIndexPayload extends FileHead {
  currency: 'USD';
  sets: readonly SetIndexEntry[];
  sealedSets: readonly SealedSetIndexEntry[];
}

/** A count is null when it is too small to be published. */
export type CommunityStatRow = readonly [
  itemId: number,
  setId: number | null,
  productType: number,
  owners: number | null,
  watchers: number | null,
  adders7d: number | null,
  watchAdders7d: number | null,
];

export interface CommunityStatsPayload {
  schemaVersion: 1;
  categoryId: number;
  builtAt: string;
  items: readonly CommunityStatRow[];
  sets: readonly (readonly [setId: number, owners: number])[];
}

export interface CommunityManifest {
  schemaVersion: 1;
  /** The files by category. */
  files: Readonly<Record<string, { path: string; versionLabel: string }>>;
}
