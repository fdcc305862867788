import { connectionSignal } from '@platform/network';
import { asStorageError, stored } from './errors';
import { findFolder } from './folders';
import type { Downloaded, Order, Report } from './messages';

interface DownloadOptions {
  headers?: Record<string, string>;
  /** Ends the download, which then fails with the signal's reason. */
  signal?: AbortSignal;
  /** Bytes so far, and how many are expected, or null when the server doesn't say. */
  onProgress?: (received: number, total: number | null) => void;
}

let worker: Worker | undefined;

/**
 * Downloads the response's body to a file, whatever the status is: an error's explanation is stored, too. An existing
 * file is deleted first, and a failed download leaves none.
 */
export async function download(
  address: string,
  path: string,
  { headers = {}, signal, onProgress }: DownloadOptions = {},
): Promise<Downloaded> {
  // Checks for storage here, since an error loses its class on the way from the worker.
  await stored(findFolder(''));
  const end = AbortSignal.any([connectionSignal(), ...(signal ? [signal] : [])]);
  const { port1: port, port2 } = new MessageChannel();
  worker ??= new Worker(new URL('./download.worker.ts', import.meta.url), { type: 'module' });
  const receiver = worker;

  return new Promise<Downloaded>((resolve, reject) => {
    const settled = new AbortController();
    const finish = (settle: () => void) => {
      settled.abort();
      port.close();
      settle();
    };

    port.onmessage = ({ data: report }: MessageEvent<Report>) => {
      if ('received' in report) onProgress?.(report.received, report.total);
      else if ('error' in report)
        finish(() => reject(end.aborted ? end.reason : asStorageError(report.error)));
      else finish(() => resolve(report));
    };
    // Waits for the worker's answer even after cancelling, since the incomplete file is only gone then.
    end.addEventListener('abort', () => port.postMessage('cancel'), { signal: settled.signal });
    // The worker's script could not be loaded.
    receiver.addEventListener(
      'error',
      () => {
        worker = undefined;
        finish(() => reject(new Error('Downloads could not be started')));
      },
      { signal: settled.signal },
    );

    const order: Order = { address: new URL(address, location.href).href, path, headers };
    receiver.postMessage(order, [port2]);
    if (end.aborted) port.postMessage('cancel');
  });
}
