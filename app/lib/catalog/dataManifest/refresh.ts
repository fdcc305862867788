import { STRAVO_MANIFEST_URL } from '@app/config/stravo';
import { fetchWithTimeout } from '../service/transport';
import { parseManifestDocument } from './parse';
import { setManifest } from './store';

export const MANIFEST_MAX_AGE_MS = 300_000;
export const FAILED_REFRESH_COOLDOWN_MS = 60_000;

type RefreshResult = { ok: true } | { ok: false; error: string };

let succeededAt = 0;
let failedAt = 0;
let running: Promise<RefreshResult> | undefined;

/** A time in the future means that the clock was set back, so nothing is known. */
const ageOf = (time: number) => (time === 0 || time > Date.now() ? Infinity : Date.now() - time);

/** Fetches the manifest now; whoever asks meanwhile shares the answer. Never fails. */
export function refreshDataManifest(): Promise<RefreshResult> {
  running ??= load().then((result) => {
    if (result.ok) succeededAt = Date.now();
    else failedAt = Date.now();
    running = undefined;
    return result;
  });
  return running;
}

async function load(): Promise<RefreshResult> {
  try {
    const response = await fetchWithTimeout(STRAVO_MANIFEST_URL);
    if (!response.ok) return { ok: false, error: `HTTP ${response.status}` };
    const manifest = parseManifestDocument(await response.json());
    if (!manifest) return { ok: false, error: 'manifest document malformed' };
    setManifest(manifest);
    return { ok: true };
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : String(error) };
  }
}

/** Resolves when the stored manifest is young enough, or a refresh has been tried. Never fails. */
export async function ensureFreshManifest(maxAge = MANIFEST_MAX_AGE_MS): Promise<void> {
  if (running || (ageOf(succeededAt) >= maxAge && !manifestInFailureCooldown())) await refreshDataManifest();
}

export const manifestInFailureCooldown = (): boolean =>
  failedAt > succeededAt && ageOf(failedAt) < FAILED_REFRESH_COOLDOWN_MS;

export function clearManifestFailureCooldown(): void {
  failedAt = 0;
}
