/*
 * Asks for permission to send notifications, then moves the first run on. When the page becomes
 * current it looks up the permission; if there is nothing to ask, the main button merely continues
 * and the one for declining disappears. Otherwise the main button starts the request, whose answer
 * leads onward only while the user is still waiting for it.
 */
import { useEffect, useRef, useState } from 'react';
import { whenIdle } from '@platform/idle';
import { notifications } from '@platform/notifications';
import { Button } from '@app/components/ui/Button';
import { useTranslation } from '@app/lib/i18n';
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

/**
 * Imported on demand, so the registration code is loaded only after permission has been granted.
 */
async function register() {
  const { registerPushToken } = await import('@app/lib/push/registration');
  await registerPushToken();
}

/** Asks once, where the system lets the app ask. */
export function OnboardingNotifications() {
  const { t } = useTranslation();
  const flow = useOnboardingFlow();
  const isCurrent = useIsCurrentStep();
  // Until the lookup has answered, and also when it fails, the page offers to ask.
  const [isAskable, setAskable] = useState(true);
  const isAsking = useRef(false);
  /** The browser may answer long after the user has gone on, or never. */
  const isAwaited = useRef(false);

  useEffect(() => {
    if (!isCurrent) return;
    // Set when the page stops being current, so that a late answer to the lookup changes nothing.
    let isOver = false;
    notifications.permission().then(
      ({ granted, canAskAgain }) => {
        if (isOver) return;
        const askable = !granted && canAskAgain;
        setAskable(askable);
        if (!askable) setNotificationAskable(false);
      },
      () => {},
    );
    return () => {
      isOver = true;
      // Leaving the page ends the wait. A later answer is still logged, and a grant still
      // registers, but it no longer pushes the user on from another page.
      isAwaited.current = false;
    };
  }, [isCurrent]);

  const goOn = useLeaveOnce(() => {
    if (!flow) return;
    const { languageStepShown } = flow;
    continueAfterComingSoon({ flow, dispatch: store.dispatch, store, languageStepShown });
  });

  async function enable() {
    // Set before the early return: someone who left during a request, came back and taps again is
    // waiting once more, yet no second request is made.
    isAwaited.current = true;
    if (isAsking.current) return;
    isAsking.current = true;
    // A request that fails is recorded and counts as not granted, so the user isn't held on this
    // page.
    const { granted } = await notifications.request().catch((error) => {
      recordErrorOnce(error);
      return { granted: false };
    });
    isAsking.current = false;
    setNotificationAskable(false);
    logNotificationPrompt('onboarding', 'enable', granted ? 'granted' : 'not_granted');
    // Registration isn't awaited: it may be slow or fail without delaying the next page.
    if (granted) whenIdle(() => void register().catch(recordErrorOnce), 500);
    if (isAwaited.current) goOn();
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
      footer={
        isAskable && (
          <Button
            onPress={() => {
              // Without this, an answer to a request still open would try to move on as well.
              isAwaited.current = false;
              logNotificationPrompt('onboarding', 'not_now');
              goOn();
            }}
          >
            {t('screens:onboarding.notifications.notNow')}
          </Button>
        )
      }
    />
  );
}
