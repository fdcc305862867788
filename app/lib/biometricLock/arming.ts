/** The lock is armed while the user who wanted it is signed in. */
import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';
import { biometricLabel, formatBiometricLabel } from './sensors';
import { disable, getLockState, isEnabledFor, useBiometricLockState } from './store';

export const signedInUserId = (): string | null => store.getState().loginReducer.uid || null;

export const isBiometricLockArmed = (userId = signedInUserId()): boolean =>
  userId === signedInUserId() && isEnabledFor(userId);

export function useIsBiometricLockArmed(): boolean {
  const userId = useAppState((state) => state.loginReducer.uid);
  return useBiometricLockState(() => isEnabledFor(userId));
}

/** The device can no longer ask who is there, and nobody must be locked out for good. */
export function disarmForCapabilityLoss(userId: string): void {
  if (!isEnabledFor(userId)) return;
  const label = formatBiometricLabel(biometricLabel(getLockState().sensorType));
  disable(userId);
  notify({ messageKey: 'screens:settings.biometric.capabilityLost', params: { label } }, 'info', {
    long: true,
  });
}
