/** Whether the user has the camera's screen before them, and what is asked and heard only then. */
import { appState } from '@platform/appState';
import { camera } from '@platform/camera';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { initSound, releaseSound } from '../chimeSounds';

export function createPresence(onTurn: (isFocused: boolean) => void) {
  let isInFront = false;
  let wasFocused = false;
  let hasAskedPermission = false;
  const isAway = () => appState.current !== 'active';
  const isFocused = () => isInFront && !isAway();

  /** Asks for access to the camera by itself only once; after that the user has to press a button. */
  function askPermission() {
    const { showTooltipModal } = store.getState().cardScannerReducer;
    if (hasAskedPermission || !isInFront || showTooltipModal || camera.permission !== 'prompt') return;
    hasAskedPermission = true;
    camera.requestPermission().catch(recordErrorOnce);
  }

  return {
    /** The app is in the background. */
    isAway,
    isFocused,
    askPermission,
    setInFront: (next: boolean) => void (isInFront = next),

    /** To be called whenever the screen, the app or the settings may have changed. */
    follow() {
      if (wasFocused !== isFocused()) {
        wasFocused = isFocused();
        onTurn(wasFocused);
      }
      if (isInFront && getScannerSettings().soundOnScan) initSound();
      else releaseSound();
      askPermission();
    },
  };
}
