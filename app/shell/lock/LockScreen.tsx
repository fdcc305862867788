/*
 * Covers the app with a dialog until the user proves who they are or signs out. Once the sensor
 * has been looked up and the app is active, the system's prompt opens by itself; after that the
 * button opens it. Both ways go through `runBiometric`, which turns the answer from `prove` into
 * the state that picks the subtitle, icon and button text. The screen doesn't close itself:
 * `unlock` changes the shared lock state, and the overlay that renders this screen then drops it.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { announce } from '@platform/announce';
import { appState } from '@platform/appState';
import { keyboard } from '@platform/keyboard';
import { frontmost } from '@platform/topLayer';
import { AppLogo } from '@app/components/ui/AppLogo';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { useTopLayer } from '@app/components/ui/layer/useTopLayer';
import { CustomText } from '@app/components/ui/Text';
import {
  authenticate,
  biometricIcon,
  biometricLabel,
  disarmForCapabilityLoss,
  formatBiometricLabel,
  getCapability,
  isLockUnsatisfiable,
  lockScreenSensorType,
  setSensorType,
  signedInUserId,
  unlock,
  useBiometricLockState,
  withOsHandoff,
} from '@app/lib/biometricLock';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import { recordErrorOnce } from '@app/utils/logs';
import { useSignOut } from '../useSignOut';
import styles from './lock.module.css';

/**
 * `idle` also follows a cancelled prompt. `lockout` is kept apart from `failed` because it has its
 * own words and button icon.
 */
type Prompt = 'idle' | 'prompting' | 'failed' | 'lockout';

const stayLocked = () => {};

/**
 * Keeps the lock's dialog in front of all others and never lets it close: it is opened anew when another one opens over
 * it.
 */
function useForemost() {
  const [open, setOpen] = useState(true);
  const top = useTopLayer({ open, onBack: stayLocked, onTapBeside: stayLocked });
  const { ref } = top;
  useEffect(
    () =>
      frontmost.watch(() =>
        // Deferred, since the other dialog is still in the middle of opening.
        queueMicrotask(() => {
          // Nothing to do once the dialog has left the page or is in front already. The second
          // check also keeps its own reopening from setting off another round.
          if (!ref.current?.isConnected || frontmost.element === ref.current) return;
          // Flushed on its own, since React would otherwise batch both updates into no change at
          // all, and the dialog would stay where it is, behind the other one.
          flushSync(() => setOpen(false));
          setOpen(true);
        }),
      ),
    [ref],
  );
  return top;
}

export default function LockScreen() {
  const { t } = useTranslation();
  const top = useForemost();
  const sensor = useBiometricLockState((state) => state.sensorType);
  const [prompt, setPrompt] = useState<Prompt>('idle');
  const { isLeaving, obstacle, losesChanges, signOut } = useSignOut();
  // A ref and not the `prompt` state, because a second press can come before React has drawn the
  // first one's result.
  const isPrompting = useRef(false);
  const label = formatBiometricLabel(biometricLabel(sensor));

  // Asks the system and returns the state to show next. It unlocks after a success, and also when
  // the lock turns out to be one that nobody can satisfy any more; the lock is then disarmed first
  // for the signed-in user. A cancelled or busy prompt counts as no attempt, so no failure is
  // shown.
  async function prove(): Promise<Prompt> {
    const answer = await withOsHandoff(() => authenticate(t('screens:lockScreen.promptTitle', { label })));
    if (!answer.success) {
      if (answer.reason === 'cancel' || answer.reason === 'busy') return 'idle';
      if (answer.reason === 'lockout') return 'lockout';
      if (!(await isLockUnsatisfiable())) return 'failed';
      const userId = signedInUserId();
      if (userId) disarmForCapabilityLoss(userId);
    }
    unlock();
    return 'idle';
  }

  async function runBiometric() {
    if (isPrompting.current) return;
    isPrompting.current = true;
    setPrompt('prompting');
    try {
      // `prove` may unlock before it returns, so this can set the state of a screen that is
      // already on its way out.
      setPrompt(await prove());
    } catch (error) {
      recordErrorOnce(error);
      // A thrown error ends like a failed attempt: the app stays locked and the button offers
      // another try.
      setPrompt('failed');
    } finally {
      isPrompting.current = false;
    }
  }

  // The system's prompt comes by itself only once, as soon as the app is in front.
  const hasAsked = useRef(false);
  // An effect event, so that the effect below can run just once and still call the `runBiometric`
  // of the latest drawing, with its current label. While the app isn't active nothing is marked as
  // asked, which leaves the prompt to a later change of the app's state.
  const askFirst = useEffectEvent(() => {
    if (hasAsked.current || appState.current !== 'active') return;
    hasAsked.current = true;
    void runBiometric();
  });
  useEffect(() => {
    keyboard.dismiss();
    let isOver = false;
    getCapability()
      .then((capability) => setSensorType(lockScreenSensorType(capability)))
      // On an error the sensor that was known before still holds.
      .catch(() => {})
      .finally(() => isOver || askFirst());
    // Needed when the lookup ends while the app is still in the background: the call after it does
    // nothing then, and this one asks on return.
    const stop = appState.watch(() => askFirst());
    return () => {
      isOver = true;
      stop();
    };
  }, []);

  // `prompting` is shown with the idle words. A retry therefore goes from failed to idle and back
  // to failed, which makes the effect below announce a second failure although its text is the
  // same.
  const hasFailed = prompt === 'failed' || prompt === 'lockout';
  const subtitle = {
    lockout: t('screens:lockScreen.subtitleLockout', { label }),
    failed: t('screens:lockScreen.subtitleFailed', { label }),
    idle:
      sensor === 'fingerprint'
        ? t('screens:lockScreen.headlineWithLabel', { label })
        : t('screens:lockScreen.subtitleIdle'),
  }[hasFailed ? prompt : 'idle'];
  useEffect(() => {
    if (hasFailed) announce(subtitle);
  }, [hasFailed, subtitle]);

  return (
    <dialog {...top} className={styles.screen} aria-labelledby="lock-title" data-testid="lock-screen">
      <div className={styles.column}>
        <div className={styles.identity}>
          <AppLogo size={96} />
          <CustomText as="h1" variant="headline" id="lock-title">
            {t('screens:lockScreen.headlineDefault')}
          </CustomText>
          {hasFailed && (
            <MaterialDesignIcons name="alert-circle-outline" size={20} className={styles.alert} />
          )}
          <CustomText as="p" className={classNames(styles.subtitle, hasFailed && styles.failure)}>
            {subtitle}
          </CustomText>
        </div>
        <Button
          mode="contained"
          icon={prompt === 'lockout' ? 'dialpad' : biometricIcon(sensor)}
          loading={prompt === 'prompting'}
          onPress={() => void runBiometric()}
          testID="lock-unlock"
        >
          {t(
            prompt === 'lockout'
              ? 'screens:lockScreen.buttonLockout'
              : prompt === 'failed'
                ? 'screens:lockScreen.buttonFailed'
                : 'screens:lockScreen.buttonIdle',
          )}
        </Button>
        {obstacle && (
          <CustomText as="p" role="alert" className={styles.obstacle}>
            {t(obstacle)}
          </CustomText>
        )}
        <Button loading={isLeaving} onPress={signOut} testID="lock-signout">
          {t(losesChanges ? 'screens:settings.unsentLogOut' : 'screens:lockScreen.signOut')}
        </Button>
      </div>
    </dialog>
  );
}
