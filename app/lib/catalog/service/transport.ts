/** Where catalogue data crosses the network or touches files. */
import { appState } from '@platform/appState';
import {
  CACHE_FOLDER,
  deleteFile as removeFile,
  download,
  fileSize as sizeOf,
  readBytes,
  type Downloaded,
} from '@platform/files';
import { request } from '@platform/http';

export { readText } from '@platform/files';

/** How long a download may stall while the app is in the foreground. */
export const STALL_TIMEOUT_MS = 60_000;
const WATCH_EVERY_MS = 5000;
const REQUEST_TIMEOUT_MS = 12_000;

/** Ends with a separator, so that a file's name can follow. */
export const cacheDir = (): string => CACHE_FOLDER;

interface DownloadResult extends Downloaded {
  uri: string;
}

type OnDownloadProgress = (written: number, total: number | null) => void;

/** An answer of any status comes into the file; a download that fails leaves none. */
export async function downloadToFile(
  source: string,
  destination: string,
  onProgress?: OnDownloadProgress,
): Promise<DownloadResult> {
  const stalled = new AbortController();
  let silentTicks = 0;
  const watchdog = setInterval(() => {
    // In the background the system may hold transfers back, which says nothing about the connection.
    silentTicks = appState.current === 'background' ? 0 : silentTicks + 1;
    if (silentTicks * WATCH_EVERY_MS >= STALL_TIMEOUT_MS)
      stalled.abort(new DOMException('Download timed out: no data for 60 s', 'TimeoutError'));
  }, WATCH_EVERY_MS);
  try {
    const answer = await download(source, destination, {
      signal: stalled.signal,
      onProgress(written, total) {
        silentTicks = 0;
        onProgress?.(written, total);
      },
    });
    return { uri: destination, ...answer };
  } finally {
    clearInterval(watchdog);
  }
}

export const readHeaderBytes = readBytes;

/** 0 when there is no such file. */
export const fileSize = async (path: string): Promise<number> => (await sizeOf(path).catch(() => null)) ?? 0;

/** Never fails: what can't be deleted is written over by the next download. */
export const deleteFile = (path: string): Promise<void> => removeFile(path).catch(() => {});

/** The limit is on silence, before the answer and between its pieces; a slow one may take its time. */
export const fetchWithTimeout = (
  address: string,
  options: Pick<RequestInit, 'method' | 'headers'> = {},
  timeLimit = REQUEST_TIMEOUT_MS,
): Promise<Response> => request(address, { ...options, timeLimit });
