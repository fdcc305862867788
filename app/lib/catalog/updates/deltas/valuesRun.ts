/*
 * Brings the price changes of one category onto the device. The feed is followed page by page, and
 * each page is committed together with its cursor before the caches hear of it. A set kept for the
 * length of the run sees to it that an item's old printings are removed once, however many pages
 * its new ones are spread over.
 */
import type { ValuesDeltaPage } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';
import { writeSyncState } from '../../db';
import { invalidateItems } from '../../itemCache';
import { bumpValuesVersion, setValuesSyncedAt } from '../../status';
import { readValuesPage } from './pages';
import {
  commitPage,
  followFeed,
  type DeltaRange,
  type DeltaRunResult,
  type Feed,
  type Place,
} from './paging';
import { upsertValuesSummary, upsertValuesVariants } from './rows';

const FEED: Feed = { name: 'values', call: 'get-values-delta', cursor: 'values_delta' };

/** Writes nothing before `catalogFirst`: prices of a card that isn't there yet help nobody. */
export async function runValues(range: DeltaRange, catalogFirst?: Promise<unknown>): Promise<DeltaRunResult> {
  /** Items whose old printings are gone already: what later pages bring of them is added. */
  const renewed = new Set<number>();
  let changed = false;

  const apply = async (page: ValuesDeltaPage, place: Place) => {
    await catalogFirst;
    const ids = new Set([...page.valuesSummary, ...page.valuesVariants].map(({ item_id }) => item_id));
    // An empty page normally still has to move the cursor, but a repair leaves the cursor alone.
    if (ids.size === 0 && range.repair) return;

    await commitPage(place, async (queries) => {
      await writeValuesPage(
        queries,
        page,
        [...ids].filter((id) => !renewed.has(id)),
      );
      if (place.end === 'limit' && !range.repair)
        await writeSyncState(queries, range.category, 'values_snapshot_pending', '1');
    });
    for (const id of ids) renewed.add(id);
    changed ||= ids.size > 0;
    if (place.end) setValuesSyncedAt(range.category);
    invalidateItems([...ids]);
  };

  try {
    return await followFeed(FEED, range, (answer) => readValuesPage(answer), apply);
  } finally {
    // Pages committed before a failure stay, so the version must rise even when a later page
    // throws.
    if (changed) bumpValuesVersion(range.category);
  }
}

async function writeValuesPage(
  queries: Queries,
  { valuesSummary, valuesVariants }: ValuesDeltaPage,
  met: readonly number[],
): Promise<void> {
  await upsertValuesSummary(queries, valuesSummary);
  // If item 7 has printings A and B and its first page brings only A, B is gone. On a later page
  // item 7 is no longer in `met`, so a printing C is added beside A.
  await queries.run('DELETE FROM values_variants WHERE item_id IN (SELECT value FROM json_each(?))', [
    JSON.stringify(met),
  ]);
  await upsertValuesVariants(queries, valuesVariants);
}
