import { recordErrorOnce } from '@app/utils/logs';
import { keyValueStore } from '@platform/keyValue';

/** Where an earlier version of the app kept the catalogue, which took much room. */
export const LEGACY_CATALOG_KEYS = [
  'cardReducer.cardsList',
  'cardReducer.valuesList',
  'cardReducer.cardsUpdated',
  'cardReducer.valuesUpdated',
  'cardScanner.hashesList',
  'cardScanner.hashesUpdated',
  'listReducer.setsList',
];
const CLEANED_KEY = 'catalog.legacyCleaned';

/** Never fails; what couldn't be removed is tried again the next time. */
export function cleanupLegacyCatalogKeys(): void {
  const storage = keyValueStore();
  try {
    if (storage.getBoolean(CLEANED_KEY)) return;
    LEGACY_CATALOG_KEYS.forEach(storage.remove);
    storage.set(CLEANED_KEY, true);
  } catch (error) {
    recordErrorOnce(error);
  }
}
