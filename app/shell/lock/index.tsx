import { Suspense, useEffect } from 'react';
import { appState } from '@platform/appState';
import {
  handleAppStateChange,
  isBiometricLockArmed,
  startBiometricSessionWatch,
  useBiometricLockState,
  useIsBiometricLockArmed,
} from '@app/lib/biometricLock';
import { lazyComponent } from '@app/utils/lazyComponent';
import styles from './lock.module.css';

const LockScreen = lazyComponent(() => import('./LockScreen'));

/** Above everything, open dialogs too, without taking the focus from whatever the user was typing. */
const Cover = () => <div popover="manual" className={styles.cover} ref={(cover) => cover?.showPopover()} />;

/** Keeps the app from being seen while it is locked, and while a user who wants it locked is elsewhere. */
export function BiometricLockOverlay() {
  const isLocked = useBiometricLockState((state) => state.isLocked);
  const isAway = useBiometricLockState((state) => state.appHidden && state.osHandoffCount === 0);
  const isArmed = useIsBiometricLockArmed();

  useEffect(() => {
    const stops = [
      startBiometricSessionWatch(),
      appState.watch(() => handleAppStateChange(appState.current, isBiometricLockArmed())),
    ];
    return () => stops.forEach((stop) => stop());
  }, []);

  if (isLocked)
    return (
      <Suspense fallback={<Cover />}>
        <LockScreen />
      </Suspense>
    );
  return isAway && isArmed && <Cover />;
}
