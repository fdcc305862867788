/*
 * Shows a greeting and one button, which ends the first run through completeOnboarding with a
 * report that is fixed except for the import phase.
 */
import { Button } from '@app/components/Button';
import { MaterialDesignIcons } from '@app/components/Icon';
import { CustomText } from '@app/components/Text';
import { useTranslation } from '@app/lib/i18n';
import { completeOnboarding } from '@app/onboarding/state';
import { store } from '@app/store/handle';
import { logOnboardingComplete } from '@app/utils/analytics';
import styles from './Placeholder.module.css';

/** The first run has no pages of its own yet; this one leads through it. */
export default function OnboardingPlaceholder() {
  const { t } = useTranslation('screens');
  // The import phase is read at the press and not while rendering, since it may change while the
  // page is open. The other values are constant because this page offers no regions to skip and
  // shows neither a language nor a download step.
  const finish = () =>
    completeOnboarding(store.dispatch, {
      v3ImportPhase: store.getState().tempReducer.v3Import.phase,
      skippedRegions: [],
      languageStepShown: false,
      downloadStepShown: false,
      log: logOnboardingComplete,
    });
  return (
    <main className={styles.page}>
      <span className={styles.mark}>
        <MaterialDesignIcons name="cards-outline" size={40} />
      </span>
      <CustomText as="h1" variant="headline">
        {t('screens:placeholder.welcome')}
      </CustomText>
      <Button mode="contained" onPress={finish}>
        {t('screens:placeholder.continue')}
      </Button>
    </main>
  );
}
