/** The jobs that bring one category up to date. They run side by side with those of the others. */
import { isNetworkFailure } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestCategory } from '@formats/cardData';
import { StorageFullError } from '@platform/storage';
import { bootstrapCategory } from '../bootstrap';
import { getBootstrapBackoff } from '../bootstrap/backoff';
import { getFileEntry } from '../dataManifest';
import {
  getWriterDb,
  isCatalogCorruption,
  readSyncState,
  recoverCorruptCatalog,
  withWriteLock,
  writeSyncState,
} from '../db';
import { readLocalSyncState, runRepair, syncCatalog, syncValues, type ChangeHooks } from './deltas';
import { refreshHashIfNeeded } from '../scanner';
import { SCHEMA_VERSION } from '../db/schema';
import { decideSync, type LocalSyncState, type SyncDecision } from './syncDecision';
import { toEpochMs } from '../service/timestamps';
import { loadValuesSnapshot } from './valuesSnapshot';

/** The context that all jobs of one run share. */
export interface RunContext {
  now: number;
  repairSince: string | null;
  onChanges: ChangeHooks;
  /** The one failure that doesn't pass unless the user does something. */
  onNoSpace(): void;
  /** Done when the catalogue changes of all categories are in: prices wait for their cards. */
  catalogSettled: Promise<void>;
}

interface CategoryJobs {
  needsInstall?: true;
  /** The fetching of catalogue changes, when there are any. */
  catalogDelta?: Promise<unknown>;
  /** Whether all prices are on the device. Where a job has failed, a later run brings the rest. */
  priced?: Promise<boolean>;
  /** False when the run should be tried again. */
  outcome: Promise<boolean>;
}

export async function startCategory(manifest: ManifestCategory, context: RunContext): Promise<CategoryJobs> {
  const category = manifest.categoryId as CategoryId;
  try {
    const decision = decide(manifest, await readLocalSyncState(category), context);
    if (decision.catalog.kind === 'bootstrap') return { needsInstall: true, outcome: Promise.resolve(true) };
    return startJobs(manifest, decision, context);
  } catch (error) {
    handleFailure(error, context);
    return { outcome: Promise.resolve(true) };
  }
}

function decide(manifest: ManifestCategory, local: LocalSyncState, { now, repairSince }: RunContext) {
  const category = manifest.categoryId as CategoryId;
  return decideSync(manifest, local, {
    now,
    repairSince,
    hashFile: getFileEntry(category, 'hash'),
    schemaVersion: SCHEMA_VERSION,
    deferRebootstrap: getBootstrapBackoff(category, now) !== null,
  });
}

function startJobs(
  manifest: ManifestCategory,
  { catalog, values, repair, hash }: SyncDecision,
  context: RunContext,
): CategoryJobs {
  const category = manifest.categoryId as CategoryId;
  const { catalogSettled, onChanges } = context;
  const hashJob = hash.kind === 'download' ? refreshHashIfNeeded(category) : undefined;

  const catalogJob = job(context, async () => {
    if (catalog.kind === 'delta')
      return isThrough(await syncCatalog(category, catalog.since, catalog.until, { onChanges }));
    if (catalog.kind === 'rebootstrap')
      // The install has reported its failure itself.
      await bootstrapCategory(category, { force: true }).catch((error) => {
        if (error instanceof StorageFullError) context.onNoSpace();
      });
    return true;
  });
  const valuesJob = job(context, async () => {
    if (values.kind === 'delta')
      return isThrough(
        await syncValues(category, values.since, values.until, { catalogFirst: catalogSettled }),
      );
    if (values.kind === 'none') return true;
    await catalogSettled;
    return replaceValues(manifest, values.until, context);
  });

  const jobs = Promise.all([catalogJob, valuesJob]);

  async function isPriced() {
    await jobs;
    const left = decide(manifest, await readLocalSyncState(category), context);
    return left.values.kind === 'none' && (left.catalog.kind === 'none' || left.catalog.kind === 'delta');
  }

  async function finish() {
    const outcomes = await jobs;
    if (repair.kind === 'repair')
      await job(context, async () => {
        await runRepair(category, repair.since, repair.catalogUntil, repair.valuesUntil);
        return true;
      });
    await hashJob;
    return outcomes.every(Boolean);
  }
  return {
    catalogDelta: catalog.kind === 'delta' ? catalogJob : undefined,
    priced: isPriced().catch((error) => {
      handleFailure(error, context);
      return false;
    }),
    outcome: finish(),
  };
}

const isThrough = ({ aborted }: { aborted?: true }) => !aborted;

/** A job that fails counts as done: what it was to bring comes with a later run. */
const job = (context: RunContext, work: () => Promise<boolean>): Promise<boolean> =>
  work().catch((error) => {
    handleFailure(error, context);
    return true;
  });

function handleFailure(error: unknown, context: RunContext): void {
  if (error instanceof StorageFullError) context.onNoSpace();
  if (isCatalogCorruption(error)) void recoverCorruptCatalog(error);
  else if (!isTransientSyncFailure(error)) recordErrorOnce(error);
}

/** The network's or the service's trouble, which passes by itself. */
export function isTransientSyncFailure(error: unknown): boolean {
  const { status } = (error ?? {}) as { status?: unknown };
  const passing = typeof status === 'number' && (status === 408 || status === 429 || status >= 500);
  return passing || isNetworkFailure(error);
}

/** All prices at once, and then what has changed since the file was made. */
async function replaceValues(
  manifest: ManifestCategory,
  until: string,
  context: RunContext,
): Promise<boolean> {
  const category = manifest.categoryId as CategoryId;
  const snapshot = await loadValuesSnapshot(category);
  if (snapshot.ok) {
    const cursor = toEpochMs(snapshot.cursor);
    const behind = cursor !== null && cursor < toEpochMs(until)!;
    return !behind || isThrough(await syncValues(category, snapshot.cursor, until));
  }

  const error = new Error(`[scheduler] values snapshot ${category} failed: ${snapshot.reason}`);
  const local = await readLocalSyncState(category);
  if (!local.valuesSnapshotPending) throw error;
  recordErrorOnce(error);
  // The file was only wanted because the changes were many: they still lead to the same prices.
  const { values } = decide(manifest, { ...local, valuesSnapshotPending: false }, context);
  if (values.kind === 'none' && local.valuesCursor) await clearPending(category, local.valuesCursor);
  if (values.kind !== 'delta') return true;
  const run = await syncValues(category, values.since, values.until);
  if (!run.aborted && !run.hitMaxPages) await clearPending(category, values.until);
  return isThrough(run);
}

/** Notes that the prices are complete, unless another run has moved the cursor meanwhile. */
const clearPending = (category: CategoryId, cursor: string) =>
  withWriteLock(async () => {
    const writer = await getWriterDb();
    if ((await readSyncState(writer, category, 'values_delta')) === cursor)
      await writeSyncState(writer, category, 'values_snapshot_pending', '0');
  });
