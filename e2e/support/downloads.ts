// Controls the downloads of the catalogues on a new phone.
import type { Page } from 'playwright-core';

export const SNAPSHOTS = '**/data-files/catalog-*';

/** A longer timeout, since installing takes long on a busy machine. */
export const INSTALLED = { timeout: 120_000 };

/**
 * Holds the downloads back, since the download page is skipped if they end early. Returns a function that releases
 * them.
 */
export async function holdDownloads(page: Page): Promise<() => void> {
  let letCome!: () => void;
  const allowed = new Promise<void>((resolve) => (letCome = resolve));
  await page.route(SNAPSHOTS, (route) => allowed.then(() => route.continue()));
  return letCome;
}
