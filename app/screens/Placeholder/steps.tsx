/** The first run has no pages of its own yet; these two lead through it. */
import { useTranslation } from '@app/lib/i18n';
import { completeOnboarding } from '@app/onboarding/state';
import { store } from '@app/store/handle';
import { logOnboardingComplete } from '@app/utils/analytics';
import { liveValue } from '@app/utils/liveValue';
import { StepPlaceholder } from '.';

/** The user went on without waiting for the card catalogue. It is asked again at the next start. */
export const downloadPutOff = liveValue(false);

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

export function DownloadPlaceholder() {
  const { t } = useTranslation('screens');
  return (
    <StepPlaceholder title={t('screens:placeholder.cards')} onContinue={() => downloadPutOff.set(true)} />
  );
}
