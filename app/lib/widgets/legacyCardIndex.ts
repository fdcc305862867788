/** Removes the list of all cards that an earlier version stored for its widgets. */
import { deleteFile, DOCUMENT_FOLDER } from '@platform/files';
import { widgetStorage } from './storage';

const FILE = `${DOCUMENT_FOLDER}widget-card-index.txt`;

let isRemoved = false;

export function removeLegacyCardIndex(force = false): void {
  if (isRemoved && !force) return;
  isRemoved = true;
  // Errors are ignored, since most phones have never had these files.
  for (const path of [FILE, `${FILE}.tmp`]) deleteFile(path).catch(() => {});
  widgetStorage.removeLegacyCardIndexKeys();
}
