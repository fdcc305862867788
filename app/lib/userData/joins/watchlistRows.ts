/*
 * Turns watchlist entries into analytics rows by joining the user's entries with the catalogue's
 * items and prices. The query yields one row for each priced printing that an entry may mean;
 * these are gathered by entry, one printing is settled on, and its prices go into a single copy
 * that is then valued. The fetch across all watchlists also merges entries of the same version
 * before valuing them, so that a version occurs once and names its lists. Each fetch has its own
 * cache of item fields, shared by the rows it builds.
 */
import { strings } from '@app/lib/catalog/queries';
import {
  DEFAULT_VARIANT_PREF,
  NO_PRINTING_VARIANT,
  resolveDefaultVariant,
  sortVariantCodes,
} from '@app/lib/catalog/variantTypes';
import { gradeOfWatchColumns } from '../fields';
import { ALL_WATCHLISTS_SCOPE_ID, watchlistScopeId } from '../watchlistScopes';
import { analyticsRowOf, itemFieldsCache, type RawAnalyticsRow } from './analyticsRows';
import { selectList, type Columns } from './columns';
import { PRINTING_PRICES, type PrintingPrices } from './groups';
import { ITEM, type ItemRow } from './itemFields';
import { runJoin } from './run';
import type { AnalyticsItemFields, WatchlistAnalyticsRow } from './types';

/** An entry with one of the printings that it may mean. */
interface RawEntry extends ItemRow, PrintingPrices {
  client_id: string;
  watchlist_id: number;
  version_key: string;
  item_id: number;
  named_variant: string | null;
  grading_company: string | null;
  grade_name: string | null;
  grade_number: number | null;
  added_at: number;
  owned: number;
  item_variants: string | null;
  /**
   * Null when the join found no price row, be it for the named printing or for the whole item.
   */
  variant_code: string | null;
}

/** The rows of one entry; there is at least one. */
type EntryRows = [RawEntry, ...RawEntry[]];

/**
 * In `owned`, a null printing accepts any printing, and a null grading company accepts any copy,
 * graded or not. The grade number is compared with `IS`, since `=` between two nulls isn't true
 * and grades without a number would never match.
 */
const ENTRY: Columns<RawEntry> = {
  ...ITEM,
  ...PRINTING_PRICES,
  client_id: 'w.client_id',
  watchlist_id: 'w.watchlist_id',
  version_key: 'w.version_key',
  item_id: 'w.item_id',
  named_variant: 'w.variant',
  grading_company: 'w.grading_company',
  grade_name: 'w.grade_name',
  grade_number: 'w.grade_number',
  added_at: 'w.added_at',
  owned: `EXISTS (
    SELECT 1 FROM main.collection_items ci WHERE ci.item_id = w.item_id
      AND (w.variant IS NULL OR ci.variant = w.variant)
      AND (w.grading_company IS NULL OR (ci.grading_company = w.grading_company
        AND ci.grade_name = w.grade_name AND ci.grade_number IS w.grade_number)))`,
  item_variants: 'i.variants',
  variant_code: 'vv.variant_code',
};

/**
 * Left joins keep entries that the catalogue doesn't know or has no price for. The test of the
 * printing belongs to the join: in a WHERE it would drop entries whose named printing has no price
 * row. An entry that names no printing gets a row for each priced one, so three priced printings
 * give three rows.
 */
const WATCHED = `SELECT ${selectList(ENTRY)}
  FROM main.watchlist_items w
  LEFT JOIN cat.items i ON i.id = w.item_id
  LEFT JOIN cat.values_summary vs ON vs.item_id = w.item_id
  LEFT JOIN cat.values_variants vv ON vv.item_id = w.item_id
    AND (w.variant IS NULL OR vv.variant_code = w.variant)`;

const UNPRICED: PrintingPrices = {
  v_tcgp: null,
  v_pc: null,
  pc_graded: null,
  tcgp_lp: null,
  tcgp_mp: null,
  tcgp_hp: null,
  tcgp_dmg: null,
};

/** Every version on the watchlist, valued as one copy; null while there is no catalogue. */
export const fetchWatchlistAnalyticsRows = (watchlistId: string): Promise<WatchlistAnalyticsRow[] | null> =>
  runJoin<WatchlistAnalyticsRow[] | null>(
    () => null,
    async (reader) => {
      const rows = await reader.all<RawEntry>(`${WATCHED} WHERE w.watchlist_id = ? ORDER BY w.local_id`, [
        Number(watchlistId),
      ]);
      const toRow = rowMaker(watchlistScopeId(watchlistId));
      return groupEntries(rows).map((entry) => toRow(entry, [watchlistId]));
    },
  );

/** Every version on any watchlist, once. */
export const fetchAllWatchlistAnalyticsRows = (): Promise<WatchlistAnalyticsRow[] | null> =>
  runJoin<WatchlistAnalyticsRow[] | null>(
    () => null,
    async (reader) => {
      const rows = await reader.all<RawEntry>(`${WATCHED} ORDER BY w.local_id`);
      const toRow = rowMaker(ALL_WATCHLISTS_SCOPE_ID);
      // Sorted while still numbers, as text would put 10 before 9.
      return mergeVersions(groupEntries(rows)).map(({ entry, lists }) =>
        toRow(entry, [...lists].sort((a, b) => a - b).map(String)),
      );
    },
  );

/**
 * A Map keeps the order of insertion, so entries stay in the order of the query.
 */
function groupEntries(rows: readonly RawEntry[]): EntryRows[] {
  const entries = new Map<string, EntryRows>();
  for (const row of rows) {
    const entry = entries.get(row.client_id);
    if (entry) entry.push(row);
    else entries.set(row.client_id, [row]);
  }
  return [...entries.values()];
}

/** Merges entries of the same version. The one that was added first stands for all. */
function mergeVersions(entries: readonly EntryRows[]): { entry: EntryRows; lists: Set<number> }[] {
  const versions = new Map<string, { entry: EntryRows; lists: Set<number> }>();
  for (const entry of entries) {
    // The rows of an entry differ only in what was joined to it, so the first one speaks for all.
    const [{ item_id, version_key, watchlist_id, added_at }] = entry;
    const key = `${item_id}|${version_key}`;
    const known = versions.get(key);
    if (!known) {
      versions.set(key, { entry, lists: new Set([watchlist_id]) });
      continue;
    }
    known.lists.add(watchlist_id);
    // Only the entry is replaced; the version keeps its place and its lists. If list 3 holds it
    // since 200 and list 7 since 100, the result has the entry of list 7 and both lists. On a tie
    // the entry met first stays.
    if (added_at < known.entry[0].added_at) known.entry = entry;
  }
  return [...versions.values()];
}

function rowMaker(scopeId: string): (entry: EntryRows, lists: string[]) => WatchlistAnalyticsRow {
  const fieldsOf = itemFieldsCache();
  return (entry, lists) => watchlistRowOf(entry, fieldsOf, scopeId, lists);
}

function watchlistRowOf(
  rows: EntryRows,
  fieldsOf: (row: RawAnalyticsRow) => AnalyticsItemFields,
  scopeId: string,
  lists: string[],
): WatchlistAnalyticsRow {
  const [entry] = rows;
  const grade = gradeOfWatchColumns(entry);
  const variant =
    entry.named_variant ??
    resolveDefaultVariant({ variants: sortVariantCodes(strings(entry.item_variants)) }, DEFAULT_VARIANT_PREF);
  // The default printing is chosen from the item's variants, not from the price rows, so it may
  // have none. The copy then counts as unpriced instead of taking the price of another printing.
  const prices = (variant !== null && rows.find((row) => row.variant_code === variant)) || UNPRICED;
  // The spread brings the prices of the entry's first row, which may belong to another printing,
  // so each price has to be set again from `prices`. The graded prices go to `pc_graded` for a
  // graded version and to `nm_graded` for a raw one, never to both.
  const copy: RawAnalyticsRow = {
    ...entry,
    v_tcgp: prices.v_tcgp,
    v_pc: prices.v_pc,
    tcgp_lp: prices.tcgp_lp,
    tcgp_mp: prices.tcgp_mp,
    tcgp_hp: prices.tcgp_hp,
    tcgp_dmg: prices.tcgp_dmg,
    pc_graded: grade ? prices.pc_graded : null,
    nm_graded: grade ? null : prices.pc_graded,
    collection_id: 0,
    variant: variant ?? NO_PRINTING_VARIANT,
    qty: 1,
    condition: null,
    custom_value: null,
    custom_value_currency: null,
    value_modifier_percent: null,
    purchase_price: null,
    purchase_price_currency: null,
  };
  // The scope must come after the spread, to replace the list id that stems from the placeholder
  // collection 0.
  return {
    ...analyticsRowOf(copy, fieldsOf(copy)),
    listId: scopeId,
    clientId: entry.client_id,
    owned: entry.owned === 1,
    addedAt: entry.added_at,
    named: { variant: entry.named_variant, grade },
    versionKey: entry.version_key,
    lists,
  };
}
