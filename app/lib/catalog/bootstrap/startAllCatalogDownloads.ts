import { recordErrorOnce } from '@app/utils/logs';
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { bootstrapCategory, bootstrapMany, isBootstrapInflight } from '.';
import { clearManifestFailureCooldown, getManifest } from '../dataManifest';
import { cleanupLegacyCatalogKeys } from './legacyKeys';
import { refreshHashIfNeeded } from '../scanner';
import { isCategoryReady, needsBootstrap } from '../status';

/** "onboarding" within the first steps through the app, "fallback" on the download screen alone. */
type DownloadMode = 'onboarding' | 'fallback';

interface StartDownloadsOptions {
  /** All when left out. */
  categories?: readonly CategoryId[];
  mode: DownloadMode;
}

/** The scanner's hashes leave the network to the catalogues until the last of these is done. */
let runningOnboardings = 0;

/** Installs what isn't installed yet. Never fails: the status store tells how it went. */
export async function startAllCatalogDownloads({
  categories = CATEGORY_IDS,
  mode,
}: StartDownloadsOptions): Promise<void> {
  cleanupLegacyCatalogKeys();
  const missing = categories.filter(needsBootstrap);
  if (missing.length === 0) return;
  if (!getManifest()) clearManifestFailureCooldown();

  const onboarding = mode === 'onboarding';
  if (onboarding) runningOnboardings++;
  try {
    // Installs that are running already may still fail, and are then retried once with the others.
    const running = missing.filter(isBootstrapInflight);
    await Promise.allSettled(running.map((category) => bootstrapCategory(category)));
    const left = missing.filter(needsBootstrap);
    await bootstrapMany(left, undefined, { deferHash: onboarding, context: mode });
  } catch (error) {
    recordErrorOnce(error);
  } finally {
    if (onboarding && --runningOnboardings === 0)
      for (const category of CATEGORY_IDS.filter(isCategoryReady)) void refreshHashIfNeeded(category);
  }
}
