/** The files of saved results. A name tells whose it is, and none is ever written twice. */
import { DOCUMENT_FOLDER } from '@platform/files';
import { FACES, type FaceId } from '../slotRule';
import type { CenteringEntry, FaceFileNames } from './entries';

export const centeringDir = `${DOCUMENT_FOLDER}centering`;
export const resolvePath = (name: string): string => `${centeringDir}/${name}`;

/** Lower-case letters and digits, which the names of its files begin with. */
export const newEntryId = (): string => Date.now().toString(36) + Math.random().toString(36).slice(2, 8);

let lastStamp = 0;
let sameStamp = 0;

export function newFaceFileNames(rowId: string, face: FaceId): FaceFileNames {
  const now = Date.now();
  sameStamp = now === lastStamp ? sameStamp + 1 : 0;
  lastStamp = now;
  const stamp = now.toString(36) + (sameStamp ? `_${sameStamp.toString(36)}` : '');
  const name = `${rowId}-${face}-${stamp}`;
  return { imagePath: `${name}.jpg`, thumbPath: `${name}-th.jpg` };
}

/** Null for a file that belongs to no result. */
export const rowIdOfFile = (name: string): string | null =>
  /^([0-9a-z]+)-(?:front|back)(?:-[0-9a-z_]+)*\.jpg$/.exec(name)?.[1] ?? null;

/** Whether a name is a plain file name, which neither leads to another folder nor is hidden. */
export const isSafeFileName = (name: unknown): name is string =>
  typeof name === 'string' && /^[A-Za-z0-9_-][A-Za-z0-9._-]*$/.test(name);

/** Earlier versions named them by result and face alone. */
const legacyFaceFileNames = (id: string): string[] =>
  FACES.flatMap((face) => [`${id}-${face}.jpg`, `${id}-${face}-th.jpg`]);

export function entryFiles({ id, front, back }: CenteringEntry): string[] {
  const named = [front, back].flatMap((face) => (face ? [face.imagePath, face.thumbPath] : []));
  return [...named, ...legacyFaceFileNames(id)].filter(isSafeFileName);
}
