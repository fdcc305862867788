/**
 * Brings the card catalogues onto the device: as the last page of the first run, and by itself whenever they are
 * missing later. Alone it ends as soon as they are there.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { AppLogo } from '@app/components/ui/AppLogo';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { isBootstrapInflight } from '@app/lib/catalog/bootstrap';
import { CATEGORY_IDS, type CategoryId } from '@app/lib/catalog/regions';
import { startAllCatalogDownloads } from '@app/lib/catalog/bootstrap/startAllCatalogDownloads';
import { getCatalogStatus, isCategoryReady, subscribeCatalogStatus } from '@app/lib/catalog/status';
import { useCatalogAutoRetry } from '@app/lib/catalog/bootstrap/useCatalogAutoRetry';
import { useTranslation } from '@app/lib/i18n';
import { isNetworkOnline, subscribeNetworkOnline } from '@app/lib/network';
import NavigationService from '@app/navigation/NavigationService';
import { completeFlow, noteDownloadStepShown } from '@app/onboarding/finishStep';
import {
  OnboardingHero,
  StepPage,
  useLeaveOnce,
  useOnboardingFlow,
  useStepAction,
} from '@app/onboarding/steps';
import { store } from '@app/store/handle';
import styles from './Download.module.css';
import { RegionRow } from './RegionRow';
import { useAnnouncedStatus } from './useAnnouncedStatus';

const NONE: readonly CategoryId[] = [];

/** A catalogue that has failed so often may need more than another try. */
const FAILURES = 2;

/** True once nothing goes on any more: all that is missing has failed again and again. */
function useIsStuck(): boolean {
  const [isStuck, setStuck] = useState(false);
  // The numbers of failures are kept while another screen is in front.
  const [failures] = useState(() => new Map<CategoryId, number>());
  useEffect(() => {
    const isFailed = (category: CategoryId) => getCatalogStatus().category[category].status === 'error';
    let failed = CATEGORY_IDS.filter(isFailed);
    return subscribeCatalogStatus(() => {
      const now = CATEGORY_IDS.filter(isFailed);
      for (const category of now)
        if (!failed.includes(category)) failures.set(category, (failures.get(category) ?? 0) + 1);
      failed = now;
      const missing = CATEGORY_IDS.filter((category) => !isCategoryReady(category));
      setStuck(
        missing.length > 0 &&
          missing.every((category) => now.includes(category) && (failures.get(category) ?? 0) >= FAILURES),
      );
    });
  }, [failures]);
  return isStuck;
}

const areAllReady = () => CATEGORY_IDS.every(isCategoryReady);

/** Some have failed, and no other is still on its way. */
const hasAllStopped = () =>
  CATEGORY_IDS.every(
    (category) => isCategoryReady(category) || getCatalogStatus().category[category].status === 'error',
  );

function watchOnline(listener: () => void) {
  const subscription = subscribeNetworkOnline(listener);
  return () => subscription.remove();
}

/** Whether nothing is under way for the category: its install has not begun, or has failed. */
function isAtRest(category: CategoryId) {
  const { status } = getCatalogStatus().category[category];
  return (status === 'idle' || status === 'error') && !isBootstrapInflight(category);
}

export function Download() {
  const { t } = useTranslation();
  const flow = useOnboardingFlow();
  const mode = flow ? 'onboarding' : 'fallback';
  const online = useSyncExternalStore(watchOnline, isNetworkOnline);
  const hasAll = useSyncExternalStore(subscribeCatalogStatus, areAllReady);
  const hasStopped = useSyncExternalStore(subscribeCatalogStatus, hasAllStopped);
  const isStuck = useIsStuck();
  useAnnouncedStatus();

  useEffect(() => {
    if (mode === 'onboarding') noteDownloadStepShown();
    const categories = mode === 'onboarding' ? CATEGORY_IDS.filter(isAtRest) : CATEGORY_IDS;
    void startAllCatalogDownloads({ categories, mode });
  }, [mode]);

  const retry = (categories: CategoryId[]) => void startAllCatalogDownloads({ categories, mode });
  // The first run tries again by itself on all of its pages.
  useCatalogAutoRetry(flow ? NONE : CATEGORY_IDS, retry);

  const finish = useLeaveOnce(() => {
    if (flow)
      completeFlow({ flow, dispatch: store.dispatch, store, languageStepShown: flow.languageStepShown });
  });
  useStepAction({
    label: t('screens:onboarding.comingSoon.continue'),
    disabled: !hasAll,
    onPress: finish,
  });

  return (
    <StepPage
      hero={
        flow ? (
          <OnboardingHero icon={hasAll ? 'check-circle-outline' : 'tray-arrow-down'} />
        ) : (
          <div className={styles.logo}>
            <AppLogo size={96} />
          </div>
        )
      }
      title={t('screens:onboarding.download.title')}
      subtitle={flow ? t('screens:onboarding.download.subtitle') : undefined}
    >
      <div className={styles.rows}>
        {CATEGORY_IDS.map((category) => (
          <RegionRow key={category} categoryId={category} online={online} onRetry={retry} />
        ))}
      </div>
      <CustomText
        as="p"
        variant="bodyMedium"
        className={styles.note}
        aria-live="polite"
        data-done={hasAll || (online && hasStopped)}
      >
        {t(online ? 'screens:onboarding.download.leaveNote' : 'screens:onboarding.download.errors.offline')}
      </CustomText>
      {flow && isStuck && (
        <Button className={styles.contact} onPress={() => NavigationService.navigate('Contact')}>
          {t('screens:onboarding.download.contact')}
        </Button>
      )}
    </StepPage>
  );
}

export default Download;
