import type { Connection } from '@platform/sqlite';
import { isCatalogResetting, recoverCorruptCatalog } from '@app/lib/catalog/db';
import { currentChangeSeq, openUserDataDb } from '../db';
import { ensureAttached } from './attachment';

const MOST_RETRIES = 10;
const PAUSE = 50;

/**
 * Asks the user's data and the catalogue together. The answer holds every write that was done before the question, or
 * is the fallback while there is no catalogue to join.
 */
export async function runJoin<Result>(
  fallback: () => Result,
  query: (reader: Connection) => Promise<Result>,
): Promise<Result> {
  const target = currentChangeSeq();
  // The reader sees a write once it has been saved. When saving fails, as on a full device, the result may miss the
  // latest writes.
  await openUserDataDb()
    ?.saved()
    .catch(() => {});
  for (let retries = 0; ; retries++) {
    const reader = await ensureAttached();
    if (!reader) return fallback();
    try {
      const state = await reader.first<{ change_seq: number }>(
        'SELECT change_seq FROM sync_state WHERE id = 1',
      );
      const result = await query(reader);
      if (target === null || !state || state.change_seq >= target || retries === MOST_RETRIES) return result;
    } catch (error) {
      if (!/no such table: cat\./i.test(String(error))) throw error;
      // Reported from here too, since nobody else might notice that the browser has emptied the file.
      if (!isCatalogResetting()) void recoverCorruptCatalog(error);
      return fallback();
    }
    await new Promise((resolve) => setTimeout(resolve, PAUSE * (retries + 1)));
  }
}
