import { useEffect, useRef, useState } from 'react';
import { keepAwake } from '@platform/wake';
import { tellExported, tellNothingExported } from '@app/lib/export/notices';
import type { CenteringExportRequest, CenteringExportResult, ExportedFile } from './run';

type Progress = 'starting' | 'cancelling' | 'dismissed' | { done: number; total: number };
type Wish = Omit<CenteringExportRequest, 'onProgress' | 'shouldCancel'>;

/** Exports saved results, which may take a while, and tells the user what became of it. */
export function useCenteringExport() {
  const [progress, setProgress] = useState<Progress>();
  const isCancelled = useRef(false);
  // A file that wasn't shared is offered again before a new one is made.
  const kept = useRef<ExportedFile>(undefined);
  // Leaving the screen cancels the export.
  useEffect(() => {
    isCancelled.current = false;
    return () => void (isCancelled.current = true);
  }, []);

  async function exportOrShareAgain(wish: () => Wish | Promise<Wish>): Promise<CenteringExportResult> {
    // Comes with the first export, since it brings all that draws and packs.
    const { runCenteringExport, shareExisting } = await import('./run');
    const again = kept.current ? await shareExisting(kept.current) : 'gone';
    if (again !== 'gone') return { outcome: again, skipped: 0, ...kept.current! };
    kept.current = undefined;
    return runCenteringExport({
      ...(await wish()),
      shouldCancel: () => isCancelled.current,
      onProgress: (done, total) => setProgress((now) => (now === 'cancelling' ? now : { done, total })),
    });
  }

  return {
    progress,
    isBusy: progress !== undefined && progress !== 'dismissed',
    /** The export ends as soon as it can. */
    cancel() {
      isCancelled.current = true;
      setProgress('cancelling');
    },
    wasCancelled: () => isCancelled.current,
    /** Drops the file that wasn't shared, because another one is wanted. */
    forget() {
      kept.current = undefined;
      setProgress(undefined);
    },
    async run(wish: () => Wish | Promise<Wish>): Promise<CenteringExportResult['outcome']> {
      isCancelled.current = false;
      setProgress('starting');
      const sleep = keepAwake();
      try {
        const result = await exportOrShareAgain(wish);
        const { outcome, skipped } = result;
        kept.current = outcome === 'dismissed' ? { path: result.path, type: result.type } : undefined;
        if (outcome === 'shared') tellExported(skipped);
        if (outcome === 'empty') tellNothingExported(skipped);
        return outcome;
      } finally {
        sleep();
        setProgress(kept.current ? 'dismissed' : undefined);
      }
    },
  };
}
