/*
 * Adds up what lists of copies are worth, together with counts by rarity and of sealed products.
 * SQL gathers equal copies into groups, which arrive in batches; foldListValueRows then prices
 * each group once and multiplies by its quantity. The batches share one map of totals and one of
 * sealed items, so they have to be folded into the same pair. A null list id in a row stands for
 * all lists together.
 */
import { rarityDataList } from '@app/lib/catalog/rarity';
import { manyRows, type Columns } from './columns';
import { BY_VALUE, FROM_COPIES, GROUP, rarityBucketOf, unitUsdOfGroupRow, type GroupRow } from './groups';
import { runJoin } from './run';
import type { ListValueStats } from './types';

/** The key of the value of all lists together. */
export const ALL_LISTS = '__collection__';

type ValueRow = GroupRow & { collection_id: number | null; item_id: number };

const VALUE: Columns<ValueRow> = { ...GROUP, collection_id: 'ci.collection_id', item_id: 'ci.item_id' };
const readOfLists = manyRows(VALUE);
/**
 * The query over all lists doesn't group by list, so `ci.collection_id` would come from an
 * arbitrary copy; a literal NULL leads to ALL_LISTS instead.
 */
const readOfAll = manyRows({ ...VALUE, collection_id: 'NULL' });

/** The value of each of the lists, or of all together. */
export async function fetchUserListValues(
  scope: 'all' | readonly string[],
): Promise<ReadonlyMap<string, ListValueStats>> {
  const keys = scope === 'all' ? [ALL_LISTS] : scope;
  // Makes new zeros at each call and fills in all the keys, so a list without copies has an entry
  // as well.
  const nothing = () => new Map(keys.map((key) => [key, noValue()]));
  if (!keys.length) return nothing();

  return runJoin(nothing, async (reader) => {
    const parts =
      scope === 'all'
        ? readOfAll(reader, `${FROM_COPIES} ${BY_VALUE}`)
        : readOfLists(
            reader,
            `${FROM_COPIES} WHERE ci.collection_id IN (SELECT value FROM json_each(?)) ${BY_VALUE}, ci.collection_id`,
            [JSON.stringify(scope.map(Number))],
          );
    // Created inside the query because runJoin may run it again; totals kept outside would then
    // count the copies twice.
    const values = nothing();
    const sealed: SealedItems = new Map();
    for await (const rows of parts)
      foldListValueRows(
        rows,
        ({ collection_id: id }) => (id === null ? ALL_LISTS : String(id)),
        values,
        sealed,
      );
    return values;
  });
}

/** The sealed products under each key. */
type SealedItems = Map<string, Set<number>>;

/** Adds the groups up under their keys, or further ones to what is there. */
export function foldListValueRows<Row extends GroupRow & { item_id: number }>(
  rows: readonly Row[],
  keyOf: (row: Row) => string,
  values = new Map<string, ListValueStats>(),
  sealed: SealedItems = new Map(),
): Map<string, ListValueStats> {
  for (const row of rows) {
    const key = keyOf(row);
    let stats = values.get(key);
    if (!stats) values.set(key, (stats = noValue()));
    // Comes after the entry is made, so a key whose groups are all empty still shows up with
    // zeros.
    if (row.qty <= 0) continue;

    const unit = unitUsdOfGroupRow(row);
    // Unpriced copies are counted by quantity and add nothing to the total: four copies without a
    // price raise the count by 4.
    if (unit === null) stats.countMissingValue += row.qty;
    else stats.totalValue += row.qty * unit;

    const bucket = rarityBucketOf(row);
    if (bucket !== null) stats.rarityCounts[bucket]! += row.qty;
    if (row.present !== null && row.product_type === 2) {
      stats.sealedCount += row.qty;
      // One product can fill several groups, say by condition. Groups of 1 and 2 copies of the
      // same box raise sealedCount to 3, while the set of ids keeps sealedUniques at 1.
      const items = sealed.get(key) ?? new Set();
      sealed.set(key, items.add(row.item_id));
      stats.sealedUniques = items.size;
    }
  }
  return values;
}

/**
 * Starts each bucket of rarityDataList at 0, since adding to a missing one would give NaN.
 */
const noValue = (): ListValueStats => ({
  totalValue: 0,
  countMissingValue: 0,
  rarityCounts: Object.fromEntries(rarityDataList.map(({ id }) => [id, 0])),
  sealedCount: 0,
  sealedUniques: 0,
});
