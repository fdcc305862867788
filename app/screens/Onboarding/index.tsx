/** The first run: the pages it shows, and the downloads that go on behind them. */
import { useEffect, useState } from 'react';
import { CATEGORY_IDS, type CategoryId } from '@app/lib/catalog/regions';
import { startAllCatalogDownloads } from '@app/lib/catalog/startAllCatalogDownloads';
import { useCatalogAutoRetry } from '@app/lib/catalog/useCatalogAutoRetry';
import { supportedLanguages } from '@app/lib/i18n';
import { ensureOnboardingAudience, onboardingSteps } from '@app/onboarding/state';
import { OnboardingStepsContext } from '@app/onboarding/steps';
import { store } from '@app/store/handle';
import { OnboardingFlow } from './OnboardingFlow';

const download = (categories?: readonly CategoryId[]) =>
  void startAllCatalogDownloads({ categories, mode: 'onboarding' });

/** Once for the whole run: a page must not vanish under the user who has just answered it. */
const stepsOfThisRun = () =>
  onboardingSteps({
    hasSelectedLanguage:
      supportedLanguages.length === 1 || store.getState().i18nReducer.hasSelectedLanguage === true,
    audience: ensureOnboardingAudience(),
    // The app doesn't send any yet.
    notificationsAskable: false,
  });

export function OnboardingNavigator() {
  const [steps] = useState(stepsOfThisRun);
  useEffect(() => download(), []);
  useCatalogAutoRetry(CATEGORY_IDS, download);
  return (
    <OnboardingStepsContext value={steps}>
      <OnboardingFlow />
    </OnboardingStepsContext>
  );
}

export default OnboardingNavigator;
