import { useEffect, useRef, useState } from 'react';
import { whenIdle } from '@platform/idle';
import { Button } from '@app/components/ui/Button';
import { useTranslation } from '@app/lib/i18n';
import { readNotificationPermission, requestNotificationPermission } from '@app/lib/push/permission';
import { registerPushToken } from '@app/lib/push/registration';
import { continueAfterComingSoon } from '@app/onboarding/finishStep';
import { setNotificationAskable } from '@app/lib/onboarding/notificationAsk';
import {
  OnboardingHero,
  StepPage,
  useIsCurrentStep,
  useLeaveOnce,
  useOnboardingFlow,
  useStepAction,
} from '@app/onboarding/steps';
import { store } from '@app/store/handle';
import { logNotificationPrompt } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';

/** Asks once, where the system lets the app ask. */
export default function OnboardingNotifications() {
  const { t } = useTranslation('screens');
  const flow = useOnboardingFlow();
  const isCurrent = useIsCurrentStep();
  const [isAskable, setAskable] = useState(true);
  const isAsking = useRef(false);

  useEffect(() => {
    if (!isCurrent) return;
    let isOver = false;
    readNotificationPermission().then(
      ({ askable }) => {
        if (isOver) return;
        setAskable(askable);
        if (!askable) setNotificationAskable(false);
      },
      () => {},
    );
    return () => void (isOver = true);
  }, [isCurrent]);

  const goOn = useLeaveOnce(() => {
    if (!flow) return;
    const { languageStepShown } = flow;
    continueAfterComingSoon({ flow, dispatch: store.dispatch, store, languageStepShown });
  });

  async function enable() {
    if (isAsking.current) return;
    isAsking.current = true;
    const isGranted = await requestNotificationPermission().catch((error) => {
      recordErrorOnce(error);
      return false;
    });
    isAsking.current = false;
    setNotificationAskable(false);
    logNotificationPrompt('onboarding', 'enable', isGranted ? 'granted' : 'not_granted');
    if (isGranted) whenIdle(() => void registerPushToken(), 500);
    goOn();
  }

  useStepAction({
    label: t(`screens:onboarding.${isAskable ? 'notifications.enable' : 'comingSoon.continue'}`),
    onPress: () => (isAskable ? void enable() : goOn()),
  });
  return (
    <StepPage
      hero={<OnboardingHero icon="bell-ring-outline" />}
      title={t('screens:onboarding.notifications.title')}
      subtitle={t('screens:onboarding.notifications.subtitle')}
    >
      {isAskable && (
        <Button
          onPress={() => {
            if (isAsking.current) return;
            logNotificationPrompt('onboarding', 'not_now');
            goOn();
          }}
        >
          {t('screens:onboarding.notifications.notNow')}
        </Button>
      )}
    </StepPage>
  );
}
