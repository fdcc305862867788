/** Carries out an export of saved results: a table, or an archive of their photos with or without it. */
import { CACHE_FOLDER, deleteFile, fileSize, listFolder, readFile, writeFile } from '@platform/files';
import { share } from '@app/lib/sharing/share';
import { getTimestampedFilename } from '@app/lib/export/csvFiles';
import { logExportCentering } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { resolvePath } from '../storage';
import { readStoredImage } from '../storedPictures';
import {
  buildExportCsv,
  buildExportPlan,
  facesOf,
  newExportId,
  type ExportNames,
  type ExportPlan,
  type ExportPricing,
} from './plan';
import { renderAnnotatedFace } from './annotatedImage';
import { writeZipFile, type ZipMemberSource } from './zip';

export interface CenteringExportRequest {
  /** As stored, newest first. */
  readonly entries: readonly unknown[];
  /** Null for all. */
  readonly onlyIds: ReadonlySet<string> | null;
  /**
   * "data" writes a bare CSV file, "images" an archive of pictures, and "both" the same archive
   * with the table as its last member.
   */
  readonly mode: 'data' | 'images' | 'both';
  onProgress(done: number, total: number): void;
  /**
   * Asked repeatedly while the export runs, so it has to give the current state and not the one at
   * the start.
   */
  shouldCancel(): boolean;
  readonly pricing?: ExportPricing;
}

export interface ExportedFile {
  readonly path: string;
  readonly type: string;
}

export type CenteringExportResult = { readonly skipped: number } & (
  | { readonly outcome: 'empty' | 'cancelled' }
  /** Dismissed: the file is there, and can be shared again. */
  | ({ readonly outcome: 'dismissed' | 'shared' } & ExportedFile)
);

/** The stored photos' sizes in bytes, for those that are there. */
export async function resolveFaceSizes(plan: ExportPlan): Promise<Map<string, number>> {
  // A face without a stored photo has an empty path, which must not reach resolvePath.
  const names = facesOf(plan)
    .map(({ imagePath }) => imagePath)
    .filter(Boolean);
  // A failed look-up counts as an absent photo, so that one bad file doesn't reject the whole
  // batch.
  const sizes = await Promise.all(names.map((name) => fileSize(resolvePath(name)).catch(() => null)));
  // The loose comparison drops null and undefined but keeps a size of 0.
  return new Map(names.flatMap((name, at) => (sizes[at] == null ? [] : [[name, sizes[at]] as const])));
}

export const resolvePresentFaces = async (plan: ExportPlan): Promise<Set<string>> =>
  new Set((await resolveFaceSizes(plan)).keys());

/** The plan without the names of files that there won't be. */
const withNames = (plan: ExportPlan, keep: (name: string, imagePath: string) => boolean): ExportPlan =>
  plan.map((row) => {
    const kept = (face: 'front' | 'back'): ExportNames | null => {
      const [names, result] = [row[face], row.entry[face]];
      if (!names || !result) return null;
      // Each name is judged separately, so the photo can stay named in the table while its copy
      // with lines is blanked.
      const nameOf = (name: string) => (keep(name, result.imagePath) ? name : '');
      return { clean: nameOf(names.clean), lines: nameOf(names.lines) };
    };
    return { ...row, front: kept('front'), back: kept('back') };
  });

/**
 * Nothing is read or drawn here: each member loads its content when writeZipFile asks for it,
 * which keeps memory low. Faces without a stored photo get no members, so they aren't part of the
 * skipped count.
 */
function zipMembers(
  plan: ExportPlan,
  present: ReadonlySet<string>,
  written: Set<string>,
  shouldCancel: () => boolean,
): ZipMemberSource[] {
  const member = (name: string, read: () => Promise<Uint8Array | null>): ZipMemberSource => ({
    name,
    async bytes() {
      try {
        const bytes = await read();
        // The name is noted once its content is at hand; the table relies on this set to list the
        // pictures that were made.
        if (bytes) written.add(name);
        return bytes;
      } catch (error) {
        // Null makes writeZipFile skip this member and go on, where a thrown error would end the
        // archive.
        recordErrorOnce(error);
        return null;
      }
    },
  });
  return plan.flatMap((row) =>
    (['front', 'back'] as const).flatMap((side) => {
      const [names, face] = [row[side], row.entry[side]];
      if (!names || !face || !present.has(face.imagePath)) return [];
      return [
        member(names.clean, () => readStoredImage(face.imagePath)),
        member(names.lines, async () => (shouldCancel() ? null : renderAnnotatedFace(face, shouldCancel))),
      ];
    }),
  );
}

export async function runCenteringExport(request: CenteringExportRequest): Promise<CenteringExportResult> {
  const { entries, onlyIds, mode, shouldCancel, pricing } = request;
  const exportId = newExportId();
  // The name has to fit EXPORT_NAME, or a later sweep would leave the file in the cache.
  const base = `${getTimestampedFilename('centering').replace('.csv', '')}_${exportId}`;
  // Has to come before the new file is written, since the sweep would match that one as well.
  await sweepOldExports();
  const plan = buildExportPlan(entries, exportId, onlyIds);
  if (plan.length === 0) return { outcome: 'empty', skipped: 0 };
  const present = await resolvePresentFaces(plan);
  const csvOf = (rows: ExportPlan) => buildExportCsv(rows, exportId, pricing);

  const file: ExportedFile =
    mode === 'data'
      ? { path: `${CACHE_FOLDER}${base}.csv`, type: 'text/csv' }
      : { path: `${CACHE_FOLDER}${base}.zip`, type: 'application/zip' };
  let result = { written: 1, skipped: 0 };
  // No picture is made in this mode, so the table names those whose stored photo is present.
  if (mode === 'data') {
    await writeFile(file.path, csvOf(withNames(plan, (_, imagePath) => present.has(imagePath))));
  } else {
    const written = new Set<string>();
    const members = zipMembers(plan, present, written, shouldCancel);
    // Comes last, when it is known which pictures there are.
    const table = async () => new TextEncoder().encode(csvOf(withNames(plan, (name) => written.has(name))));
    // Must stay the last member, because the set of written names is complete only after the
    // pictures have been read. With it, an export without a single picture still has one written
    // member and isn't "empty".
    if (mode === 'both') members.push({ name: `${base}.csv`, bytes: table });
    result = await writeZipFile(file.path, members, request);
  }
  const { skipped } = result;
  // Cancelling stops writeZipFile between members but leaves a finished, partial archive, and one
  // without members is a file too. Both are deleted here.
  if (shouldCancel() || result.written === 0) {
    await unlinkQuietly(file.path);
    return { outcome: shouldCancel() ? 'cancelled' : 'empty', skipped };
  }
  // The file stays in the cache after sharing, so that shareExisting can offer it again until the
  // next sweep.
  return { outcome: await shareFile(file), skipped, ...file };
}

async function shareFile({ path, type }: ExportedFile): Promise<'shared' | 'dismissed'> {
  const name = path.slice(path.lastIndexOf('/') + 1);
  const outcome = await share({ file: new File([await readFile(path)], name, { type }) });
  if (outcome === 'shared') logExportCentering();
  return outcome;
}

/** "gone" when another export or a new start has deleted the file. */
export const shareExisting = async (file: ExportedFile): Promise<'shared' | 'dismissed' | 'gone'> =>
  (await fileSize(file.path)) === null ? 'gone' : shareFile(file);

/**
 * Such as "centering_20261224_180500_ab12cd.zip". The anchors and fixed digit counts keep the
 * sweep off other files in the shared cache folder.
 */
const EXPORT_NAME = /^centering_\d{8}_\d{6}_[a-z0-9]{1,8}\.(zip|csv)$/;

const unlinkQuietly = (path: string) => deleteFile(path).catch(() => {});

/** Deletes the files of earlier exports. The apps that they were shared with have copies of their own. */
export async function sweepOldExports(): Promise<void> {
  // Cleaning up is optional: if the folder can't be listed, the error is recorded and the export
  // goes on.
  try {
    const names = await listFolder(CACHE_FOLDER);
    const old = names.filter((name) => EXPORT_NAME.test(name));
    await Promise.all(old.map((name) => unlinkQuietly(CACHE_FOLDER + name)));
  } catch (error) {
    recordErrorOnce(error);
  }
}
