/** How the last pages of the first run end it. */
import { CATEGORY_IDS, type CategoryId } from '@formats/cardData';
import { isCategoryReady } from '@app/lib/catalog/status';
import type { AppStore } from '@app/store/handle';
import { logOnboardingComplete } from '@app/utils/analytics';
import { completeOnboarding, type OnboardingStep } from '@app/lib/onboarding/state';

export interface FinishContext {
  dispatch: AppStore['dispatch'];
  store: Pick<AppStore, 'getState'>;
  languageStepShown: boolean;
  flow: { push(step: OnboardingStep): void };
}

let downloadStepShown = false;

export function noteDownloadStepShown(): void {
  downloadStepShown = true;
}

/** Ends the first run for good, and opens the tabs. */
export function completeFlow(
  { dispatch, store, languageStepShown }: FinishContext,
  skippedRegions: readonly CategoryId[] = [],
): void {
  completeOnboarding(dispatch, {
    v3ImportPhase: store.getState().tempReducer.v3Import.phase,
    skippedRegions,
    languageStepShown,
    downloadStepShown,
    log: logOnboardingComplete,
  });
}

/** Nothing is left to download when the catalogue came while the user was reading. */
export function continueAfterComingSoon(context: FinishContext): void {
  if (CATEGORY_IDS.every(isCategoryReady)) completeFlow(context);
  else context.flow.push('OnboardingDownload');
}
