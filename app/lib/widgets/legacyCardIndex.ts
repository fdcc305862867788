/** An earlier version kept a list of all cards for its widgets. */
import { deleteFile, DOCUMENT_FOLDER } from '@platform/files';
import { widgetStorage } from './storage';

const FILE = `${DOCUMENT_FOLDER}widget-card-index.txt`;

let isRemoved = false;

export function removeLegacyCardIndex(force = false): void {
  if (isRemoved && !force) return;
  isRemoved = true;
  // Most phones have never had them.
  for (const path of [FILE, `${FILE}.tmp`]) deleteFile(path).catch(() => {});
  widgetStorage.removeLegacyCardIndexKeys();
}
