/*
 * Offers the switch for the biometric lock and asks the user to authenticate before it changes in
 * either direction. A hook keeps the device's capability up to date while the screen is focused,
 * and the row takes its wording and its usable state from that. Switching on needs hardware and an
 * enrolled biometric; without enrolment a dialog offers the system settings instead. The lock is
 * kept per user id, so nothing is rendered when nobody is signed in.
 */
import { useIsFocused } from '@react-navigation/core';
import { useEffect, useRef, useState } from 'react';
import { appState } from '@platform/appState';
import { openSystemSettings } from '@platform/systemSettings';
import { RowDivider, SwitchRow, UnusableRow } from '@app/components/settings';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import {
  authenticate,
  biometricLabel,
  disable,
  enable,
  formatBiometricLabel,
  getCapability,
  isEnabledFor,
  isLockUnsatisfiable,
  knownCapability,
  LOCK_AFTER_BACKGROUND_MS,
  lockScreenSensorType,
  setSensorType,
  useBiometricLockState,
  withOsHandoff,
  type BiometricCapability,
} from '@app/lib/biometricLock';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useAppState } from '@app/store/useAppState';

/** The device's biometric capability. It is read again whenever the user comes back, since it may have changed. */
function useCapability(): BiometricCapability | undefined {
  const [capability, setCapability] = useState(knownCapability);
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!isFocused) return;
    // Set on cleanup, so that an answer arriving after the screen has lost focus changes no state.
    let isOver = false;
    const probe = () =>
      getCapability().then(
        (found) => {
          if (isOver) return;
          setCapability(found);
          setSensorType(lockScreenSensorType(found));
        },
        // On failure the last known capability stays.
        () => {},
      );
    void probe();
    // Coming back from the system settings changes the app's state but not the screen's focus, so
    // focus alone would miss a newly enrolled biometric.
    const stop = appState.watch(() => appState.current === 'active' && void probe());
    return () => {
      isOver = true;
      stop();
    };
  }, [isFocused]);
  return capability;
}

/** Switches the lock of this device on and off, with the line above the row, for whoever is signed in. */
export function BiometricLockRow() {
  const { t } = useTranslation();
  const userId = useAppState(({ loginReducer }) => loginReducer.uid);
  const isOn = useBiometricLockState(() => isEnabledFor(userId));
  const capability = useCapability();
  // A ref takes effect at once, whereas state would let a second tap through before the next
  // render.
  const isBusy = useRef(false);
  const { confirm, dialog } = useConfirmDialog();
  // Has to stay below the hooks, which React needs to be called in the same order on every render.
  if (!userId) return null;

  const kind = biometricLabel(capability?.primaryType ?? null);
  const label = formatBiometricLabel(kind);
  const text = (name: string, values = {}) => t(`screens:settings.biometric.${name}`, { label, ...values });
  const heading = text(kind === 'generic' ? 'loginLabel' : 'useLabel');

  async function change(wanted: boolean) {
    // While the capability is still unknown, switching on does nothing, just as without hardware.
    // Switching off is not held back by it.
    if (!userId || isBusy.current || (wanted && !capability?.hasHardware)) return;
    if (wanted && !capability?.isEnrolled) {
      confirm({
        title: text('enrollTitle'),
        body: text('enrollMessage'),
        confirmText: text('enrollConfirm'),
        onConfirm: openSystemSettings,
      });
      return;
    }
    // Set only after the enrolment branch, which returns without reaching the `finally` that
    // clears it.
    isBusy.current = true;
    try {
      const answer = await withOsHandoff(() =>
        authenticate(text(wanted ? 'confirmEnable' : 'confirmDisable')),
      );
      if (!answer.success) {
        // Cancelling, or a prompt that is already showing, is no failure to report. The switch
        // follows the stored state and so stays as it was.
        if (answer.reason === 'cancel' || answer.reason === 'busy') return;
        // A device that can no longer ask must not keep its user from switching the lock off.
        const mayPass = !wanted && answer.reason !== 'lockout' && (await isLockUnsatisfiable());
        if (!mayPass) return void notify(text('authFailed'), 'error');
      }
      (wanted ? enable : disable)(userId);
      notify(text(wanted ? 'enabledToast' : 'disabledToast'), 'success');
    } finally {
      isBusy.current = false;
    }
  }

  // The row becomes unusable only when the device is known to lack hardware and the lock is off. A
  // lock that is on keeps its switch, so it can still be turned off. The description gives the
  // delay in whole minutes: 300,000 ms would read as 5.
  return (
    <>
      <RowDivider />
      {capability && !capability.hasHardware && !isOn ? (
        <UnusableRow heading={heading} reason={text('notAvailable')} />
      ) : (
        <SwitchRow
          heading={heading}
          description={text('description', { count: Math.round(LOCK_AFTER_BACKGROUND_MS / 60_000) })}
          value={isOn}
          onValueChange={(wanted) => void change(wanted)}
        />
      )}
      {dialog}
    </>
  );
}
