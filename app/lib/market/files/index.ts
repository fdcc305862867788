/** The market's own files: how categories and sets have moved, and which items hardly ever sell. */
import type { ManifestFileType } from '@formats/cardData';
import type { MarketIndexPayload } from '@formats/marketFiles';
import { ensureFreshManifest, getFileUrl, refreshAfterMissing } from '@app/lib/catalog/dataManifest';
import { createIndexFileStore, type IndexFileEntry, type IndexFileLocator } from './store';
import { validateMarketIndex, validateSetIndex } from './validate';

export * from './store';

const stravoLocator = (type: ManifestFileType): IndexFileLocator => ({
  async locate(category) {
    if (!getFileUrl(category, type)) await ensureFreshManifest();
    return getFileUrl(category, type);
  },
  afterMissing: async (category, url) =>
    (await refreshAfterMissing(category, type, url)) ? { relisted: getFileUrl(category, type) } : null,
});

export const marketIndexStore = createIndexFileStore({
  type: 'market-index',
  keyPrefix: 'market.index.',
  validate: validateMarketIndex,
  locator: stravoLocator('market-index'),
});

export const setIndexStore = createIndexFileStore({
  type: 'set-index',
  keyPrefix: 'market.setIndex.',
  validate: validateSetIndex,
  locator: stravoLocator('set-index'),
});

const NONE: ReadonlySet<number> = new Set();
const illiquid = new WeakMap<object, ReadonlySet<number>>();

/** Items that hardly ever sell, which rankings leave out. The same set for the same file. */
export function illiquidIdsOf(entry: IndexFileEntry<MarketIndexPayload> | null): ReadonlySet<number> {
  if (!entry) return NONE;
  const known = illiquid.get(entry) ?? new Set(entry.payload.illiquidItemIds);
  illiquid.set(entry, known);
  return known;
}
