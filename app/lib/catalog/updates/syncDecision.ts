/** Decides how to bring one installed category up to date: a pure function of the manifest and the local state. */
import type { ChangeRange, ManifestCategory, ManifestFileEntry, ManifestFileType } from '@formats/cardData';
import { completeUpTo, newestFile, VALUES_SCHEMA_VERSION } from '../dataManifest';
import { toEpochMs } from '../service/timestamps';

/** The least time between two repair passes of one category. */
export const REPAIR_INTERVAL_MS = 6 * 60 * 60_000;

/** How much of a category's data is on the device. Cursors tell up to when it is complete. */
export interface LocalSyncState {
  bootstrappedSchema: number | null;
  catalogCursor: string | null;
  valuesCursor: string | null;
  lastRepairAt: string | null;
  /** Price changes fell too far behind, so all prices are wanted at once. */
  valuesSnapshotPending: boolean;
  hashLabel: string | null;
  hasHashBlob: boolean;
}

export interface SyncOptions {
  now: number;
  /** Changes from this time on are to be fetched again. */
  repairSince: string | null;
  hashFile: ManifestFileEntry | null;
  schemaVersion: number;
  /** True while the category's install waits after a failure. */
  deferRebootstrap: boolean;
}

interface Delta {
  kind: 'delta';
  since: string;
  until: string;
}

const NONE = { kind: 'none' } as const;

export interface SyncDecision {
  catalog: typeof NONE | { kind: 'bootstrap' } | { kind: 'rebootstrap' } | Delta;
  values: typeof NONE | Delta | { kind: 'snapshotThenDelta'; until: string };
  repair:
    typeof NONE | { kind: 'repair'; since: string; catalogUntil: string | null; valuesUntil: string | null };
  hash: typeof NONE | { kind: 'download'; file: ManifestFileEntry };
}

export function decideSync(
  category: ManifestCategory,
  local: LocalSyncState,
  options: SyncOptions,
): SyncDecision {
  if (local.bootstrappedSchema !== options.schemaVersion)
    return { catalog: { kind: 'bootstrap' }, values: NONE, repair: NONE, hash: NONE };

  const catalog = decideCatalog(category, local, options);
  const hash = decideHash(local, options);
  if (catalog.kind !== 'rebootstrap')
    return {
      catalog,
      values: decideValues(category, local),
      repair: decideRepair(category, local, options),
      hash,
    };
  if (options.deferRebootstrap)
    return { catalog: NONE, values: decideValues(category, local), repair: NONE, hash };
  return { catalog, values: NONE, repair: NONE, hash };
}

function decideCatalog(
  category: ManifestCategory,
  { catalogCursor }: LocalSyncState,
  { schemaVersion }: SyncOptions,
): SyncDecision['catalog'] {
  const { watermark } = category.catalog;
  const newest = toEpochMs(watermark);
  const cursor = toEpochMs(catalogCursor);
  if (watermark === null || newest === null) return NONE;
  if (catalogCursor === null || cursor === null) return { kind: 'rebootstrap' };
  if (cursor >= newest) return NONE;
  const floor = floorOf(category, category.catalog, 'catalog', schemaVersion);
  if (floor === null || cursor < floor) return { kind: 'rebootstrap' };
  return { kind: 'delta', since: catalogCursor, until: watermark };
}

function decideValues(
  category: ManifestCategory,
  { valuesCursor, valuesSnapshotPending }: LocalSyncState,
): SyncDecision['values'] {
  const { watermark } = category.values;
  const newest = toEpochMs(watermark);
  const cursor = toEpochMs(valuesCursor);
  if (watermark === null || newest === null) return NONE;
  if (valuesSnapshotPending || valuesCursor === null || cursor === null)
    return { kind: 'snapshotThenDelta', until: watermark };
  if (cursor >= newest) return NONE;
  const floor = floorOf(category, category.values, 'values', VALUES_SCHEMA_VERSION);
  if (floor === null || cursor < floor) return { kind: 'snapshotThenDelta', until: watermark };
  return { kind: 'delta', since: valuesCursor, until: watermark };
}

function decideRepair(
  { catalog, values }: ManifestCategory,
  { lastRepairAt }: LocalSyncState,
  { repairSince, now }: SyncOptions,
): SyncDecision['repair'] {
  const last = toEpochMs(lastRepairAt);
  const due = last === null || last > now || now - last >= REPAIR_INTERVAL_MS;
  const since = toEpochMs(repairSince);
  if (!due || repairSince === null || since === null) return NONE;
  const wanted = ({ watermark }: ChangeRange) => {
    const newest = toEpochMs(watermark);
    return newest !== null && since < newest ? watermark : null;
  };
  const [catalogUntil, valuesUntil] = [wanted(catalog), wanted(values)];
  return catalogUntil || valuesUntil
    ? { kind: 'repair', since: repairSince, catalogUntil, valuesUntil }
    : NONE;
}

function decideHash(
  { hashLabel, hasHashBlob }: LocalSyncState,
  { hashFile }: SyncOptions,
): SyncDecision['hash'] {
  const current = hashFile === null || (hasHashBlob && hashLabel === hashFile.versionLabel);
  return current ? NONE : { kind: 'download', file: hashFile };
}

/** The oldest cursor from which changes still lead to the newest state. */
const floorOf = (
  category: ManifestCategory,
  { deltaFloor }: ChangeRange,
  type: ManifestFileType,
  highestSchema: number,
) => toEpochMs(deltaFloor) ?? snapshotCursorMs(category, type, highestSchema);

/** Up to when the newest usable file is complete. */
export function snapshotCursorMs(
  { files }: ManifestCategory,
  type: ManifestFileType,
  highestSchema: number,
): number | null {
  const file = newestFile(files, type, highestSchema);
  return file && toEpochMs(completeUpTo(file));
}
