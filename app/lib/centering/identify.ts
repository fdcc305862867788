/** Which cards of the catalogue look like a measured front. */
import { hashStore, type FlatCard, type Match } from '@platform/vision';
import { stillFrameMatchValues } from '@app/config/scannerSettings';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { recordErrorOnce } from '@app/utils/logs';

/** The best match first. Empty when the card isn't known, or the user has switched recognition off. */
export async function identify({ hashes }: FlatCard): Promise<readonly Match[]> {
  const { centeringMatchScans, matchConfidence } = getScannerSettings();
  if (!centeringMatchScans) return [];
  try {
    const found = await hashStore.matchDetections(hashes, stillFrameMatchValues(matchConfidence));
    return found.find((matches) => matches.length > 0) ?? [];
  } catch (error) {
    recordErrorOnce(error);
    return [];
  }
}
