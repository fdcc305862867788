/** The card-data service's files and answers: its manifest, the files named there, and the pages of changes. */
import type { ContentRow } from './catalogSchema.ts';

/** English, Japanese and Simplified Chinese cards, in this order everywhere. */
export const CATEGORY_IDS = [3, 85, 1001] as const;
export type CategoryId = (typeof CATEGORY_IDS)[number];

export const REGIONS = ['en', 'jp', 'zh'] as const;
export type Region = (typeof REGIONS)[number];
export const isRegion = (value: unknown): value is Region => REGIONS.includes(value as Region);
export const REGION_CATEGORY: Readonly<Record<Region, CategoryId>> = { en: 3, jp: 85, zh: 1001 };

/** The graded copies that have a price: a 10 by its company, everything below by its number alone. */
export const GRADE_TIERS = [
  'psa10',
  'bgs10',
  'bgs10b',
  'cgc10',
  'cgc10p',
  'sgc10',
  'tag10',
  'ace10',
  '9.5',
  '9',
  '8',
  '7',
  '6',
  '5',
  '4',
  '3',
  '2',
  '1',
] as const;
export type GradeTier = (typeof GRADE_TIERS)[number];

/** The kinds of file, each with the version of its format. The app ignores files of another version. */
export const FILE_SCHEMA_VERSIONS = {
  catalog: 6,
  values: 1,
  hash: 2,
  'market-index': 1,
  'set-index': 1,
} as const;
export type ManifestFileType = keyof typeof FILE_SCHEMA_VERSIONS;

export interface ManifestFileEntry {
  fileType: ManifestFileType;
  schemaVersion: number;
  /** False once the service has stopped building files of this version. */
  generated: boolean;
  versionLabel: string;
  publicUrl: string;
  byteSize: number | null;
  builtAt: string;
  /** The file contains all changes up to this moment. */
  sourceMaxUpdatedAt: string | null;
  meta: { lastValuesUpdatedAt?: string } | null;
}

/** How far changes are published, and the oldest point from which they can still be fetched. */
export interface ChangeRange {
  watermark: string | null;
  deltaFloor: string | null;
}

export interface ManifestCategory {
  categoryId: number;
  categoryName: string;
  catalog: ChangeRange;
  values: ChangeRange;
  files: ManifestFileEntry[];
  /** The languages that the cards are printed in; left out where there is no choice. */
  languages?: string[] | null;
}

export interface DataManifest {
  format: 1;
  generatedAt: string;
  deltaBaseUrl: string | null;
  watermarkLagSeconds: number;
  repairSince: string | null;
  categories: ManifestCategory[];
}

interface Page {
  /** Whether more changes follow, from `nextCursor` on. */
  truncated: boolean;
  nextCursor: string | null;
}

export interface CatalogDeltaPage extends Page {
  sets: ContentRow<'sets'>[];
  items: ContentRow<'items'>[];
  variantTypes: ContentRow<'variant_types'>[];
  deletedItems: number[];
}

/** A row without a price has no key for it. */
export type SummaryRow = Partial<ContentRow<'values_summary'>> & { item_id: number };
export type PrintingRow = Partial<ContentRow<'values_variants'>> & { item_id: number; variant_code: string };

export interface ValuesDeltaPage extends Page {
  valuesSummary: SummaryRow[];
  valuesVariants: PrintingRow[];
}

export interface ValuesSnapshot {
  categoryId: number;
  summary: SummaryRow[];
  variants: PrintingRow[];
}

export interface HashSnapshot {
  categoryId: number;
  version: string;
  cropTopRatio: number;
  fadeRatio: number;
  cards: { id: number; hash64: string; hash256: string }[];
}
