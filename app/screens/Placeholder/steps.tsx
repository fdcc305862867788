/** The first run has no pages of its own yet; this leads through it. */
import { useTranslation } from '@app/lib/i18n';
import { completeOnboarding } from '@app/onboarding/state';
import { store } from '@app/store/handle';
import { logOnboardingComplete } from '@app/utils/analytics';
import { StepPlaceholder } from '.';

export function OnboardingPlaceholder() {
  const { t } = useTranslation('screens');
  const finish = () =>
    completeOnboarding(store.dispatch, {
      v3ImportPhase: store.getState().tempReducer.v3Import.phase,
      skippedRegions: [],
      languageStepShown: false,
      downloadStepShown: false,
      log: logOnboardingComplete,
    });
  return <StepPlaceholder title={t('screens:placeholder.welcome')} onContinue={finish} />;
}
