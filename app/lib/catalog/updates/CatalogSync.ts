import { useEffect } from 'react';
import { useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import { retrying } from '@app/utils/retrying';
import { regionCategory } from '../regions';

/** Keeps the installed catalogues up to date for as long as it is mounted; draws nothing. */
export function CatalogSync(): null {
  const region = useAppState((state) => state.listReducer.region);
  // Both are loaded late, since the first screen needs neither.
  useEffect(() => {
    import('../bootstrap/queue')
      .then(({ prioritizeCategory }) => prioritizeCategory(regionCategory(region)))
      .catch(recordErrorOnce);
  }, [region]);
  useEffect(() => {
    const started = Promise.all([
      retrying(() => import('.')).then(({ startCatalogScheduler }) => startCatalogScheduler()),
      retrying(() => import('../otherVersions/printingHashes')).then((hashes) =>
        hashes.startPrintingHashReconcile(),
      ),
    ]);
    started.catch(recordErrorOnce);
    return () => void started.then((stops) => stops.forEach((stop) => stop())).catch(() => {});
  }, []);
  return null;
}
