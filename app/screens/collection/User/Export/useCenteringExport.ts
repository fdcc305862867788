/*
 * Packs the centering results into an archive and shares it, with progress, cancelling and a
 * notice at the end. A run first offers the archive kept from a dismissed share and packs a new
 * one if there is none to offer. Cancelling sets a ref that the packing asks about through
 * shouldCancel, so it ends at its next check and not at once.
 */
import { useEffect, useRef, useState } from 'react';
import { keepAwake } from '@platform/wake';
import { getItemsByIds } from '@app/lib/catalog/queries';
import type { CenteringExportResult, ExportedFile } from '@app/lib/centering/export/run';
import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

type Progress = 'cancelling' | 'dismissed' | { done: number; total: number };

/** Photos and figures of all saved centering results in one archive, which may take a while. */
export function useCenteringExport() {
  const [progress, setProgress] = useState<Progress>();
  const isCancelled = useRef(false);
  // An archive that wasn't shared is offered again before a new one is made.
  const kept = useRef<ExportedFile>(undefined);
  // Unmounting cancels a running export. The flag is reset on mount because React's strict mode
  // runs the cleanup once and then mounts again with the same ref.
  useEffect(() => {
    isCancelled.current = false;
    return () => void (isCancelled.current = true);
  }, []);

  async function pack(): Promise<CenteringExportResult> {
    const [{ runCenteringExport }, { buildExportPlan, matchIdsOf, pricingSnapshot }, { loadList }] =
      await Promise.all([
        import('@app/lib/centering/export/run'),
        import('@app/lib/centering/export/plan'),
        import('@app/lib/centering/storage'),
      ]);
    const entries = loadList();
    // Without the catalog items the export goes on with an empty map, so a failed lookup costs the
    // card data and not the photos.
    const items = await getItemsByIds(matchIdsOf(buildExportPlan(entries, 'items'))).catch((error) => {
      recordErrorOnce(error);
      return new Map();
    });
    return runCenteringExport({
      entries,
      onlyIds: null,
      mode: 'both',
      pricing: pricingSnapshot(store.getState(), items),
      shouldCancel: () => isCancelled.current,
      // Progress reported after a cancel must not replace 'cancelling', or the count would seem to
      // go on.
      onProgress: (done, total) => setProgress((now) => (now === 'cancelling' ? now : { done, total })),
    });
  }

  async function shareAgain(): Promise<'shared' | 'dismissed' | 'gone'> {
    if (!kept.current) return 'gone';
    const { shareExisting } = await import('@app/lib/centering/export/run');
    return shareExisting(kept.current);
  }

  return {
    progress,
    /** The export ends as soon as it can. */
    cancel() {
      isCancelled.current = true;
      setProgress('cancelling');
    },
    wasCancelled: () => isCancelled.current,
    /** True when the archive has left. */
    async run(): Promise<boolean> {
      // A cancelled run leaves the flag set for wasCancelled, so the next run has to clear it
      // before it packs.
      isCancelled.current = false;
      const sleep = keepAwake();
      let isDismissed = false;
      try {
        const again = await shareAgain();
        isDismissed = again === 'dismissed';
        // Dismissed again: the archive stays in kept for another try, and nothing is packed.
        if (isDismissed) return false;
        // From here the old archive has either been shared or is gone, so it must not be offered
        // again.
        kept.current = undefined;
        const result: CenteringExportResult =
          again === 'shared' ? { outcome: 'shared', skipped: 0, path: '', type: '' } : await pack();
        if (result.outcome === 'dismissed') {
          kept.current = { path: result.path, type: result.type };
          isDismissed = true;
        }
        tell(result);
        return result.outcome === 'shared';
      } finally {
        // Runs on each way out, errors included, or the device would be kept awake after the
        // export.
        sleep();
        setProgress(isDismissed ? 'dismissed' : undefined);
      }
    },
  };
}

/**
 * Sharing with 2 skipped gives the partial notice with count 2, and with 0 the plain success. An
 * outcome other than 'shared' or 'empty' passes without a notice.
 */
function tell({ outcome, skipped }: CenteringExportResult): void {
  const params = { count: skipped };
  if (outcome === 'shared') {
    if (skipped > 0) notify({ messageKey: 'toasts:export.partial', params });
    else notify({ messageKey: 'toasts:export.success' }, 'success');
  }
  if (outcome === 'empty') {
    if (skipped > 0) notify({ messageKey: 'toasts:export.allFailed', params }, 'error');
    else notify({ messageKey: 'toasts:export.noData' });
  }
}
