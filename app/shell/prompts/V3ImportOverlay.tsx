/*
 * Follows the import's state in the store and covers the tabs with a modal that can't be dismissed
 * while the import blocks them. A running import shows progress or a spinner; one that has stopped
 * shows buttons to retry, go on for now, get help or log out, depending on the phase. Separately
 * from the overlay, useSummary takes the user to the summary screen once the import has left one
 * in the store.
 */
import { useEffect, useId, useState } from 'react';
import { continueV3ImportLater, retryV3Import, setV3Import } from '@app/actions/tempActions';
import { AppLogo } from '@app/components/ui/AppLogo';
import { Button } from '@app/components/ui/Button';
import { Modal } from '@app/components/ui/Modal';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { useBiometricLockState } from '@app/lib/biometricLock';
import { useTranslation } from '@app/lib/i18n';
import { isV3ImportBlocking } from '@app/lib/v3Import/state';
import NavigationService from '@app/navigation/NavigationService';
import { store } from '@app/store/handle';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import { useSignOut } from '../useSignOut';
import styles from './prompts.module.css';
import { useFrontScreen } from './useFrontScreen';

/** Shorter imports never show the overlay. */
const SHOW_DELAY_MS = 300;
/**
 * Twenty tries at 500 ms give the summary's route about 10 seconds to become reachable.
 */
const OPENING = { tries: 20, everyMs: 500 };

/** Covers the tabs while the data of an older account is brought over. */
export function V3ImportOverlay() {
  const { phase, failures, progress } = useAppState(({ tempReducer }) => tempReducer.v3Import);
  const front = useFrontScreen();
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const titleId = useId();
  const isRunning = phase === 'running';
  // Only a running import has to wait out the delay; the other blocking phases show at once.
  const isLong = useIsLong(isRunning);
  useSummary(front);

  const isFailed = phase === 'failed';
  const text = (name: string, values = {}) => t(`components.v3Import.${name}`, values);
  // The overlay shows only over the tabs, so the contact screen opened from it stays uncovered,
  // and the overlay is back when the user returns. Going on for now is offered at once when
  // offline, but after an error only from the second failure on: with failures at 1 the user sees
  // just retry, contact and log out. A total of 1 gets the spinner, since a bar would only jump
  // from empty to full.
  return (
    <Modal
      visible={front.startsWith('Tabs') && isV3ImportBlocking(phase) && (!isRunning || isLong)}
      dismissable={false}
      aria-labelledby={titleId}
    >
      <div className={styles.prompt}>
        <AppLogo size={72} />
        <CustomText as="p" id={titleId} role="alert">
          {phase === 'failed' || phase === 'offline' ? <strong>{text(phase)}</strong> : text('running')}
        </CustomText>
        {isRunning && progress && progress.total > 1 ? (
          <>
            <progress
              className={styles.progress}
              max={progress.total}
              value={progress.done}
              aria-labelledby={titleId}
            />
            <CustomText variant="bodySmall">{text('progress', progress)}</CustomText>
          </>
        ) : (
          isRunning && <Spinner size={40} />
        )}
        {!isRunning && (
          <div className={styles.choices}>
            {isFailed && (
              <Button mode="contained" onPress={() => dispatch(retryV3Import())}>
                {text('retry')}
              </Button>
            )}
            {(!isFailed || failures >= 2) && (
              <Button mode="outlined" onPress={() => dispatch(continueV3ImportLater())}>
                {text('continueForNow')}
              </Button>
            )}
            {isFailed && (
              <Button onPress={() => NavigationService.navigate('Contact', { arrowOnlyBack: true })}>
                {text('contact')}
              </Button>
            )}
            <LogOut />
          </div>
        )}
      </div>
    </Modal>
  );
}

/** Mounted anew each time that the overlay opens: the user's consent to lose unsent changes counts only once. */
function LogOut() {
  const { t } = useTranslation();
  // The same button warns and confirms: when changes would be lost its label says so, and the next
  // press calls signOut again.
  const { isLeaving, obstacle, losesChanges, signOut } = useSignOut();
  return (
    <>
      {obstacle && (
        <CustomText as="p" role="alert">
          {t(obstacle)}
        </CustomText>
      )}
      <Button loading={isLeaving} onPress={signOut}>
        {t(losesChanges ? 'screens:settings.unsentLogOut' : 'components.v3Import.logOut')}
      </Button>
    </>
  );
}

/**
 * Turns true once isRunning has held for the whole delay. An import of 200 ms never gets there,
 * because the cleanup cancels its timer.
 */
function useIsLong(isRunning: boolean): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(setLong, SHOW_DELAY_MS, true);
    return () => {
      clearTimeout(timer);
      // A retry after a failure has to wait out its own delay, so the old result must not linger.
      setLong(false);
    };
  }, [isRunning]);
  return isLong;
}

/** Opens the import's summary, but not over the camera. The screen itself reads the summary from the store. */
function useSummary(front: string): void {
  const summary = useAppState(({ tempReducer }) => tempReducer.v3Import.pendingSummary);
  const isLocked = useBiometricLockState((state) => state.isLocked);
  // A summary that arrives while the app is locked or the camera is in front stays in the store
  // until neither holds.
  const mayOpen = summary !== null && !isLocked && !front.startsWith('Tabs/ScanTab');
  useEffect(() => {
    if (!mayOpen) return;
    let tries = 0;
    // Runs every 500 ms, first after one interval. A truthy result from navigate ends the tries.
    const open = () => {
      if (NavigationService.navigate('V3ImportSummary', { summary: summary! })) return clearInterval(timer);
      // Tries 1 to 19 return here and wait for the next interval; the 20th goes on and gives up.
      if (++tries < OPENING.tries) return;
      clearInterval(timer);
      recordErrorOnce(new Error('V3ImportSummary route not reachable'));
      // Dropping the summary makes mayOpen false, so the effect doesn't begin another round.
      store.dispatch(setV3Import({ pendingSummary: null }));
    };
    const timer = setInterval(open, OPENING.everyMs);
    // Stops the tries when the app gets locked or the camera comes to the front; later they start
    // again from zero.
    return () => clearInterval(timer);
  }, [mayOpen, summary]);
}
