/** The first run: the pages it shows, and the downloads that go on behind them. */
import { useEffect, useState } from 'react';
import { splashGone } from '@platform/splash';
import { CATEGORY_IDS, type CategoryId } from '@app/lib/catalog/regions';
import { useCatalogAutoRetry } from '@app/lib/catalog/bootstrap/useCatalogAutoRetry';
import { ensureOnboardingAudience, onboardingSteps } from '@app/lib/onboarding/state';
import { getNotificationAskable } from '@app/lib/onboarding/notificationAsk';
import { OnboardingStepsContext } from '@app/onboarding/steps';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { OnboardingFlow } from './OnboardingFlow';

/** Starts the download. Its code is loaded after the first page has been shown. */
const download = (categories?: readonly CategoryId[]) =>
  void splashGone
    .then(() => import('@app/lib/catalog/bootstrap/startAllCatalogDownloads'))
    .then(({ startAllCatalogDownloads }) => startAllCatalogDownloads({ categories, mode: 'onboarding' }))
    .catch(recordErrorOnce);

/** Once for the whole run: a page must not vanish under the user who has just answered it. */
const stepsOfThisRun = () =>
  onboardingSteps({
    hasSelectedLanguage: store.getState().i18nReducer.hasSelectedLanguage,
    audience: ensureOnboardingAudience(),
    notificationsAskable: getNotificationAskable(),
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
