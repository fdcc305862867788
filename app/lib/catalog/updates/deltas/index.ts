/** Keeps an installed category up to date with the changes that the card-data service publishes. */
import type { CategoryId } from '@formats/cardData';
import { getReaderDb, getWriterDb, readSyncState, withWriteLock, writeSyncState } from '../../db';
import { getHashLabel, hasHashBlob } from '../../scanner';
import type { CatalogSyncResource } from '../../db/schema';
import { shareRuns } from '../shareRuns';
import { getCatalogStatus } from '../../status';
import type { LocalSyncState } from '../syncDecision';
import { runCatalog, type ChangeHooks } from './catalogRun';
import type { DeltaRunResult } from './paging';
import { runValues } from './valuesRun';

export type { ChangeHooks } from './catalogRun';
export { arePrintings, areSummaries } from './pages';
export type { DeltaRunResult } from './paging';
export { upsertValuesSummary, upsertValuesVariants } from './rows';

/** Callers share a run that is under way: a second one of the same kind would only find its cursor moved. */
const share = shareRuns<string, DeltaRunResult>();

/**
 * Runs are shared by category and kind, not by range: a caller who joins one gets the result for
 * the range it was started with. A repair has a key of its own, so it never stands in for an
 * ordinary sync.
 */
export function syncCatalog(
  category: CategoryId,
  since: string,
  until: string,
  { repair = false, onChanges }: { repair?: boolean; onChanges?: ChangeHooks } = {},
): Promise<DeltaRunResult> {
  const range = { category, since, until, repair };
  return share(`catalog ${category} ${repair}`, () => runCatalog(range, onChanges));
}

/**
 * The key differs from that of the catalogue, so both may run at once for a category; catalogFirst
 * is handed on to the run of values.
 */
export function syncValues(
  category: CategoryId,
  since: string,
  until: string,
  { repair = false, catalogFirst }: { repair?: boolean; catalogFirst?: Promise<unknown> } = {},
): Promise<DeltaRunResult> {
  const range = { category, since, until, repair };
  return share(`values ${category} ${repair}`, () => runValues(range, catalogFirst));
}

/** Fetches changes again that the device should have already. */
export async function runRepair(
  category: CategoryId,
  since: string,
  catalogUntil: string | null,
  valuesUntil: string | null,
): Promise<void> {
  // The catalogue is repaired before the values, one after the other. If either run throws, the
  // time below isn't written, so the repair doesn't pass for done. A null bound skips its part.
  if (catalogUntil) await syncCatalog(category, since, catalogUntil, { repair: true });
  if (valuesUntil) await syncValues(category, since, valuesUntil, { repair: true });
  await withWriteLock(async () => {
    const writer = await getWriterDb();
    // The time is noted only for a category that has a catalogue cursor. Check and write share one
    // lock, so no other holder of it can remove the cursor in between.
    if ((await readSyncState(writer, category, 'catalog_delta')) !== null)
      await writeSyncState(writer, category, 'repair_at', new Date().toISOString());
  });
}

/**
 * Gathers what is known locally from three places: the cursors and marks in the database, the
 * installed schema version in the status store, and the scanner's files.
 */
export async function readLocalSyncState(category: CategoryId): Promise<LocalSyncState> {
  const reader = await getReaderDb();
  const rows = await reader.all<{ resource: CatalogSyncResource; value: string | null }>(
    'SELECT resource, last_synced_at AS value FROM sync_state WHERE category_id = ?',
    [category],
  );
  // A resource without a row and one with an empty value both give null.
  const valueOf = (resource: CatalogSyncResource) =>
    rows.find((row) => row.resource === resource)?.value ?? null;
  return {
    bootstrappedSchema: getCatalogStatus().bootstrapped[category] ?? null,
    catalogCursor: valueOf('catalog_delta'),
    valuesCursor: valueOf('values_delta'),
    lastRepairAt: valueOf('repair_at'),
    valuesSnapshotPending: valueOf('values_snapshot_pending') === '1',
    hashLabel: getHashLabel(category),
    hasHashBlob: hasHashBlob(category),
  };
}
