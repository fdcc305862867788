// The catalogues' files on their way to a fresh phone.
import type { Page } from 'playwright-core';

export const SNAPSHOTS = '**/data-files/catalog-*';

/** Installing takes as long as the machine likes. */
export const INSTALLED = { timeout: 120_000 };

/** The page with the bars is left out when the cards are there before it. Returns the way to let them come. */
export async function holdDownloads(page: Page): Promise<() => void> {
  let letCome!: () => void;
  const allowed = new Promise<void>((resolve) => (letCome = resolve));
  await page.route(SNAPSHOTS, (route) => allowed.then(() => route.continue()));
  return letCome;
}
