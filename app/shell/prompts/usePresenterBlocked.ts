/*
 * Combines the lock screen, open dialogs, the import, open choices and the scanner's tip into one
 * boolean. The announcement and the region hint wait on it. An open announcement isn't part of it,
 * so the region hint checks that itself.
 */
import { useState } from 'react';
import { useBiometricLockState } from '@app/lib/biometricLock';
import { isChoiceOpen } from '@app/lib/openChoices';
import { isV3ImportHoldingPrompts } from '@app/lib/v3Import/state';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';
import { useLiveValue } from '@app/utils/liveValue';

/** Whether something else already asks for the user's attention, so that prompts have to wait. */
export function usePresenterBlocked(): boolean {
  const isLocked = useBiometricLockState((state) => state.isLocked);
  const isTaken = useAppState(
    ({ tempReducer }) =>
      tempReducer.reviewPromptVisible ||
      tempReducer.globalDialog !== null ||
      isV3ImportHoldingPrompts(tempReducer.v3Import),
  );
  const hasScannerTip = useAppState(({ cardScannerReducer }) => cardScannerReducer.showTooltipModal);
  const isChoosing = useLiveValue(isChoiceOpen);
  // Read once, so a later change of the start route doesn't alter the answer. The scanner's tip
  // holds prompts back only when the app starts on the scan tab.
  const [startsWithScanner] = useState(() => store.getState().loginReducer.initialRouteName === 'ScanTab');
  return isLocked || isTaken || isChoosing || (startsWithScanner && hasScannerTip);
}
