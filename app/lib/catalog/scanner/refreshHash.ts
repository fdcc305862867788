/*
 * Compares the stored label with the manifest's and, where they differ, downloads the hash file,
 * checks it and stores it, showing its progress as the category's status. At most one current
 * refresh runs per category, kept in `running`. Clearing a category raises its generation and
 * moves the refresh to `outdated`: it may run on, but it can no longer show or store anything. A
 * new refresh first waits for that stale one to end. Failures end up in the status, not with the
 * caller.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId, ManifestFileEntry } from '@formats/cardData';
import { getFileEntry, refreshAfterMissing } from '../dataManifest';
import { downloadText } from '../service/downloadText';
import { bumpHashVersion, setHashStatus, type InstallStatus } from '../status';
import { cacheDir } from '../service/transport';
import {
  getHashGeneration,
  getHashLabel,
  hasHashBlob,
  setHashClearListener,
  writeHashJson,
} from './hashSnapshotStorage';
import { hashParamsMatch, paramsMismatch, parseHashSnapshotJson } from './loadHashSnapshot';

const running = new Map<CategoryId, Promise<void>>();
/** Downloads that are still running although their category has been cleared since, which makes them stale. */
const outdated = new Map<CategoryId, Promise<void>>();

// Without this, a refresh asked for after clearing would join the stale one and end with nothing
// stored.
setHashClearListener((category) => {
  const refresh = running.get(category);
  if (!refresh) return;
  running.delete(category);
  outdated.set(category, refresh);
});

/** Brings the category's hash file up to date; whoever asks meanwhile waits for the same. Never fails. */
export function refreshHashIfNeeded(category: CategoryId): Promise<void> {
  const current = running.get(category);
  if (current) return current;
  // Taken before any work starts, so that a clear at any later moment makes `isCurrent` false.
  const started = getHashGeneration(category);
  const isCurrent = () => getHashGeneration(category) === started;
  // Silent once the category has been cleared, which leaves the 'idle' status from `clearHash`
  // standing.
  const show = (status: Partial<InstallStatus>) => isCurrent() && setHashStatus(category, status);

  const refresh = bringUpToDate(category, isCurrent, show)
    .catch((error) => {
      recordErrorOnce(error);
      show({ status: 'error', error: error instanceof Error ? error.message : String(error) });
    })
    .finally(() => {
      // After a clear, a newer refresh may stand under this category, and it must not be removed.
      if (running.get(category) === refresh) running.delete(category);
    });
  running.set(category, refresh);
  return refresh;
}

const READY = { status: 'ready', progress: 1, error: null } as const;
const IDLE = { status: 'idle', progress: 0, error: null } as const;

const hasStored = (category: CategoryId) => hasHashBlob(category) && getHashLabel(category) !== null;

async function bringUpToDate(
  category: CategoryId,
  isCurrent: () => boolean,
  show: (status: Partial<InstallStatus>) => void,
): Promise<void> {
  const showUnlisted = () => show(hasStored(category) ? READY : IDLE);
  // The older file is still of use.
  const fail = (error: string) => show(hasStored(category) ? READY : { status: 'error', progress: 0, error });

  let entry = getFileEntry(category, 'hash');
  if (!entry) return showUnlisted();
  // Labels are compared for equality, not for age: any other label leads to a download.
  if (hasHashBlob(category) && getHashLabel(category) === entry.versionLabel) return show(READY);

  show({ status: 'downloading', progress: 0, error: null });
  const before = outdated.get(category);
  outdated.delete(category);
  // This cannot throw, as the promises in the map have already caught their errors.
  await before;
  // The category may have been cleared again during the wait.
  if (!isCurrent()) return;

  const download = (file: ManifestFileEntry) =>
    downloadHashJson(category, file, getHashGeneration(category), (written, total) =>
      show({ progress: hashProgress(written, total) }),
    );
  let answer = await download(entry);
  if (answer.kind === 'missing') {
    const moved = await refreshAfterMissing(category, 'hash', answer.url);
    // Read anew, because the manifest may now give another address and label; the label stored
    // below must belong to the file that was downloaded.
    entry = getFileEntry(category, 'hash');
    if (!entry) return showUnlisted();
    if (moved) answer = await download(entry);
  }
  if (answer.kind === 'missing') return fail(`Hash file missing for category ${category}.`);
  if (answer.kind === 'unavailable') return fail(`Hash download failed for category ${category}.`);

  // Checked before anything is written, so a bad file does not replace a usable one.
  try {
    const snapshot = parseHashSnapshotJson(answer.json, category);
    if (!hashParamsMatch(snapshot)) throw new Error(paramsMismatch(snapshot));
  } catch (error) {
    recordErrorOnce(error);
    return fail((error as Error).message);
  }
  // Nothing is awaited from here on, so no clear can come between this check and the write.
  if (!isCurrent()) return;
  writeHashJson(category, answer.json, entry.versionLabel);
  // Follows the write, so that whoever reacts to the new version reads the new text.
  bumpHashVersion(category);
  show(READY);
}

/** Without a known length, the bar moves by what a usual file has. */
const hashProgress = (written: number, total: number | null) =>
  total ? Math.min(1, written / total) : Math.min(0.95, written / (written + 2_000_000));

export type HashDownloadResult =
  { kind: 'ok'; json: string } | { kind: 'missing'; url: string } | { kind: 'unavailable' };

export async function downloadHashJson(
  category: CategoryId,
  { publicUrl }: ManifestFileEntry,
  generation: number,
  onProgress: (written: number, total: number | null) => void,
): Promise<HashDownloadResult> {
  // The generation in the name gives downloads from before and after a clear different files.
  const path = `${cacheDir()}hashes-${category}-${generation}.tmp.json`;
  const answer = await downloadText(publicUrl, path, onProgress).catch(() => null);
  // Empty text counts as an answer here, and then fails as invalid JSON.
  if (answer?.text != null) return { kind: 'ok', json: answer.text };
  return answer?.missing ? { kind: 'missing', url: publicUrl } : { kind: 'unavailable' };
}
