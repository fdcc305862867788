import { connectionSignal } from '@platform/network';
import { asStorageError, stored } from './errors';
import { findFolder } from './folders';
import type { Downloaded, Report } from './messages';
import { begin } from './worker';

interface DownloadOptions {
  headers?: Record<string, string>;
  /** Ends the download, which then fails with the signal's reason. */
  signal?: AbortSignal;
  /** Bytes so far, and how many are expected, or null when the server doesn't say. */
  onProgress?: (received: number, total: number | null) => void;
}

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
  const { port, failure } = begin({ address: new URL(address, location.href).href, path, headers });
  const settled = new AbortController();

  const downloaded = new Promise<Downloaded>((resolve, reject) => {
    port.onmessage = ({ data: report }: MessageEvent<Report>) => {
      if ('received' in report) onProgress?.(report.received, report.total);
      else if ('error' in report) reject(end.aborted ? end.reason : asStorageError(report.error));
      else resolve(report);
    };
    // Waits for the worker's answer even after cancelling, since the incomplete file is only gone then.
    const cancel = () => port.postMessage('cancel');
    end.addEventListener('abort', cancel, { signal: settled.signal });
    if (end.aborted) cancel();
  });
  try {
    return await Promise.race([downloaded, failure]);
  } finally {
    settled.abort();
    port.close();
  }
}
