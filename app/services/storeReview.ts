/** What users think of the app, where others read it. */
import { appStore } from '@platform/appStore';
import { openStorePage } from './appVersion';

/** Done once the user has answered, or has been led to the store. */
export async function askForStoreReview(): Promise<void> {
  if (await appStore.canAskForReview().catch(() => false)) await appStore.askForReview().catch(() => {});
  else openStorePage();
}
