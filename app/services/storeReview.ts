/** Asks for a review in the app store. */
import { appStore } from '@platform/appStore';
import { openStorePage } from './appVersion';

/** Resolves once the user has answered, or has been led to the store. */
export async function askForStoreReview(): Promise<void> {
  if (await appStore.canAskForReview().catch(() => false)) await appStore.askForReview().catch(() => {});
  else openStorePage();
}
