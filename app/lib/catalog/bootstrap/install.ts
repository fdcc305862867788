/*
 * Takes one category through its install: the manifest is refreshed, the snapshot downloaded,
 * checked and copied in, and then what was cached from the old content is renewed. Each stage
 * reports to the status store. Several categories may download at once, but their copies take
 * turns at the write lock. A failure becomes a status, and depending on its kind a log record and
 * a back-off, before it is thrown on to the caller.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestFileEntry } from '@formats/cardData';
import { clearBootstrapBackoff, recordBootstrapFailure } from './backoff';
import { emitBootstrapTiming } from './timing';
import { completeUpTo, ensureFreshManifest } from '../dataManifest';
import { isCatalogCorruption, recoverCorruptCatalog } from '../db';
import { clearCategory } from '../itemCache';
import { refreshVariantTypes } from '../queries';
import { refreshHashIfNeeded } from '../scanner';
import { SCHEMA_VERSION } from '../db/schema';
import {
  bumpCatalogVersion,
  bumpValuesVersion,
  markBootstrapped,
  setBootstrapStatus,
  setValuesSyncedAt,
} from '../status';
import {
  bootstrapErrorKind,
  bootstrapErrorMessage,
  isPersistentBootstrapFailure,
  shouldRecordBootstrapFailure,
} from './errors';
import { importSnapshot } from './importSnapshot';
import { deleteSnapshot, fetchSnapshot, snapshotPath, verifySnapshot } from './snapshotFile';

export interface InstallOptions {
  /** Downloads the scanner's hashes later. */
  deferHash?: boolean;
  /** Who wants the install, for the timing records. */
  context?: string;
}

const DOWNLOADED = 0.5;
/**
 * Copying fills the rest: with 1 of 4 slices done, progress is 0.52 + 0.48 * 0.25 = 0.64.
 */
const VERIFIED = 0.52;

/** Where an install stands while it copies. */
export const importProgress = (copied: number, total: number): number =>
  total > 0 ? VERIFIED + (1 - VERIFIED) * Math.min(1, copied / total) : 1;

/** Installs that are between their checks and the end of their copy: only one of them can write. */
let importing = 0;

export async function installCategory(category: CategoryId, options: InstallOptions): Promise<void> {
  try {
    await install(category, options);
  } catch (error) {
    fail(category, error);
    throw error;
  } finally {
    // Awaited, so that the install counts as running until the deletion has ended, after success
    // and failure alike.
    await deleteSnapshot(category);
  }
}

async function install(
  category: CategoryId,
  { deferHash = false, context = 'background' }: InstallOptions,
): Promise<void> {
  setBootstrapStatus(category, { status: 'downloading', progress: 0, error: null, errorKind: undefined });
  await ensureFreshManifest();

  const began = performance.now();
  const entry = await fetchSnapshot(category, (fraction) =>
    setBootstrapStatus(category, { progress: DOWNLOADED * fraction }),
  );
  const downloaded = performance.now();
  setBootstrapStatus(category, { status: 'waiting', progress: DOWNLOADED });
  const bytes = await verifySnapshot(category);

  // Read before this install counts itself, or it would always find one and show "waiting".
  // onStart corrects the status once the lock is held.
  setBootstrapStatus(category, { status: importing > 0 ? 'waiting' : 'installing', progress: VERIFIED });
  importing++;
  let alone = downloaded;
  try {
    await importSnapshot(category, snapshotPath(category), syncStateOf(entry), {
      onStart() {
        alone = performance.now();
        setBootstrapStatus(category, { status: 'installing' });
      },
      onProgress: (copied, total) =>
        setBootstrapStatus(category, { progress: importProgress(copied, total) }),
      // Runs while the write lock is still held, right after the transaction.
      onCommit: () => markInstalled(category),
    });
  } finally {
    importing--;
  }
  // The new content is committed by now, so an error here is only recorded; thrown on, it would
  // turn a finished install into a failed one.
  await showContent(category).catch(recordErrorOnce);

  emitBootstrapTiming({
    category,
    downloadMs: Math.round(downloaded - began),
    waitMs: Math.round(alone - downloaded),
    importMs: Math.round(performance.now() - alone),
    bytes,
    context,
  });
  if (!deferHash) void refreshHashIfNeeded(category);
}

/** The sync state after an install: the times from which updates go on. */
function syncStateOf(entry: ManifestFileEntry) {
  // Prices have a time of their own in the entry's meta; without it, null goes in rather than the
  // time of the catalogue.
  const pricesUpTo = entry.meta?.lastValuesUpdatedAt;
  return {
    bootstrap: entry.builtAt,
    catalog_delta: completeUpTo(entry),
    values_delta: completeUpTo({ ...entry, sourceMaxUpdatedAt: pricesUpTo ?? null }),
    values_snapshot_pending: '0',
  };
}

function markInstalled(category: CategoryId): void {
  markBootstrapped(category, SCHEMA_VERSION);
  clearBootstrapBackoff(category);
  setValuesSyncedAt(category);
  setBootstrapStatus(category, { status: 'ready', progress: 1, error: null });
}

async function showContent(category: CategoryId): Promise<void> {
  // The old items leave the cache before the versions change, so that whoever reads again on a new
  // version doesn't get them.
  clearCategory(category);
  await refreshVariantTypes();
  bumpCatalogVersion(category);
  bumpValuesVersion(category);
}

/**
 * The kinds differ in what follows: an HTTP 503 only sets the status, a missing snapshot is also
 * logged, and a schema mismatch is logged and starts a back-off.
 */
function fail(category: CategoryId, error: unknown): void {
  const message = bootstrapErrorMessage(error);
  if (shouldRecordBootstrapFailure(error)) recordErrorOnce(error);
  setBootstrapStatus(category, { status: 'error', error: message, errorKind: bootstrapErrorKind(error) });
  if (isPersistentBootstrapFailure(error)) recordBootstrapFailure(category, message);
  if (isCatalogCorruption(error)) void recoverCorruptCatalog(error);
}
