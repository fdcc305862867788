import { recordErrorOnce } from '@app/utils/logs';
import { getReaderDb, getWriterDb, onCatalogRepaired } from './db';
import { cleanupLegacyCatalogKeys } from './bootstrap/legacyKeys';
import { refreshVariantTypes } from './queries';
import { startAllCatalogDownloads } from './bootstrap/startAllCatalogDownloads';

export { cleanupLegacyCatalogKeys };

let opening: Promise<void> | undefined;

/** Opens the catalogue, once per run; after a failure the next call tries again. Never fails. */
export function initCatalog(): Promise<void> {
  opening ??= open().catch((error) => {
    opening = undefined;
    recordErrorOnce(error);
  });
  return opening;
}

async function open(): Promise<void> {
  cleanupLegacyCatalogKeys();
  await getWriterDb();
  await getReaderDb();
  await refreshVariantTypes();
}

// After a damaged file was deleted, the downloads start here: the screen that found the damage may be long gone.
onCatalogRepaired(() => void startAllCatalogDownloads({ mode: 'fallback' }));
