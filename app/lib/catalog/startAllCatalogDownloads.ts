import type { CategoryId } from '@formats/cardData';

/** "onboarding" within the first steps through the app, "fallback" on the download screen alone. */
export type DownloadMode = 'onboarding' | 'fallback';

export interface StartDownloadsOptions {
  /** All when left out. */
  categories?: readonly CategoryId[];
  mode: DownloadMode;
}

/** Installs what isn't installed yet. Never fails: the status store tells how it went. */
export async function startAllCatalogDownloads(_options: StartDownloadsOptions): Promise<void> {}
