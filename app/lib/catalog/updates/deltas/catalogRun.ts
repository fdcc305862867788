/*
 * Brings a category's sets, items and variant types up to date from the pages of the catalogue
 * feed. followFeed hands each page that readCatalogPage accepts to apply, which writes it through
 * commitPage and then drops the touched items from the cache. The flags of a run span its pages,
 * so that the hooks and the version bump happen at most once.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CatalogDeltaPage } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';
import { getReaderDb } from '../../db';
import { invalidateItems } from '../../itemCache';
import { refreshVariantTypes } from '../../queries';
import { bumpCatalogVersion } from '../../status';
import { readCatalogPage } from './pages';
import { commitPage, followFeed, type DeltaRange, type DeltaRunResult, type Feed } from './paging';
import { upsertRows, variantTypesDiffer, type StoredVariantType } from './rows';

const FEED: Feed = { name: 'catalog', call: 'get-catalog-delta', cursor: 'catalog_delta' };

/** Each is called once in a run, and only when sets or items change. */
export interface ChangeHooks {
  /** The first changes are being written. */
  start(): void;
  /** All changes have been written. */
  applied(): void;
}

export async function runCatalog(range: DeltaRange, hooks?: ChangeHooks): Promise<DeltaRunResult> {
  let changed = false;
  let started = false;
  let applied = false;

  const apply = async (page: CatalogDeltaPage, place: Parameters<typeof commitPage>[0]) => {
    // Variant types equal to the stored ones are dropped here, so a page that merely repeats them
    // doesn't count as a change.
    const variantTypes = (await areVariantTypesNew(page)) ? page.variantTypes : [];
    const hasContent = page.sets.length + page.items.length + page.deletedItems.length > 0;
    const hasChanges = hasContent || variantTypes.length > 0;
    // A repair has no cursor to move.
    if (!hasChanges && range.repair) return;

    const touched = await commitPage(place, async (queries) => {
      if (hasContent && !started) {
        started = true;
        hooks?.start();
      }
      return hasChanges ? writeCatalogPage(queries, { ...page, variantTypes }) : [];
    });
    if (hasContent && !applied) {
      applied = true;
      hooks?.applied();
    }
    // Reached only once commitPage has returned, so a page that fails to be written doesn't count.
    changed ||= hasChanges;
    // The rows are already stored by now, so a failed refresh is recorded and the run goes on.
    if (variantTypes.length > 0) await refreshVariantTypes().catch(recordErrorOnce);
    invalidateItems(touched);
  };

  try {
    return await followFeed(FEED, range, (answer) => readCatalogPage(answer, range.category), apply);
  } finally {
    // In finally, because a run that throws on its third page has still stored the first two, and
    // screens have to read those.
    if (changed) bumpCatalogVersion(range.category);
  }
}

async function areVariantTypesNew({ variantTypes }: CatalogDeltaPage): Promise<boolean> {
  const reader = await getReaderDb();
  return variantTypesDiffer(await reader.all<StoredVariantType>('SELECT * FROM variant_types'), variantTypes);
}

/** Returns the items that look different now, including those of a changed set. */
async function writeCatalogPage(
  queries: Queries,
  { sets, items, variantTypes, deletedItems }: CatalogDeltaPage,
): Promise<number[]> {
  await upsertRows(queries, 'sets', sets);
  await upsertRows(queries, 'items', items);
  await upsertRows(queries, 'variant_types', variantTypes);
  const deleted = deletedItems.map((id) => [id]);
  await queries.runMany('DELETE FROM values_variants WHERE item_id = ?', deleted);
  await queries.runMany('DELETE FROM values_summary WHERE item_id = ?', deleted);
  await queries.runMany('DELETE FROM items WHERE id = ?', deleted);

  // Runs after the upserts, so it sees items under the set they now belong to. The ids travel as
  // one JSON parameter, however many sets there are; without sets it finds nothing.
  const inSets = await queries.all<{ id: number }>(
    'SELECT id FROM items WHERE set_id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(sets.map(({ id }) => id))],
  );
  // An item may be both changed itself and part of a changed set; the Set lists it once.
  return [...new Set([...items.map(({ id }) => id), ...deletedItems, ...inSets.map(({ id }) => id)])];
}
