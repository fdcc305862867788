/** The camera's lamp: wanted or not, how strong, and whether it comes back after a pause. */
import type { OpenCamera } from '@platform/camera';
import { updateSetting } from '@app/actions/scannerActions';
import { defaultSettings } from '@app/config/scannerSettings';
import { store } from '@app/store/handle';
import { liveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';

const STORE_AFTER_MS = 400;

const share = (strength: number) => Math.min(1, Math.max(0, strength));

export function createTorch(camera: () => OpenCamera | undefined, onChange: () => void) {
  const { settings } = store.getState().cardScannerReducer;
  let strength = share(settings.torchStrength ?? defaultSettings.torchStrength);
  const liveStrength = liveValue(strength);
  let isWanted = false;
  let comesBack = false;
  let storing: ReturnType<typeof setTimeout> | undefined;
  let isBusy = false;
  let next: number | undefined;

  function want(on: boolean) {
    if (on === isWanted) return;
    isWanted = on;
    onChange();
    void light();
  }

  const settingsFor = ({ device: { torchStrengths } }: OpenCamera, level: number) =>
    isWanted && torchStrengths
      ? { torchStrength: torchStrengths.min + level * (torchStrengths.max - torchStrengths.min) }
      : { torch: isWanted };

  async function light() {
    const current = camera();
    if (!current?.device.hasTorch) return;
    try {
      await current.apply(settingsFor(current, strength));
    } catch (error) {
      if (camera() !== current) return;
      recordErrorOnce(error);
      want(false);
    }
  }

  /** While a finger drags, one order is on its way and only the newest waits. */
  function applyLive(level: number) {
    const current = camera();
    if (!current?.device.torchStrengths || !isWanted) return;
    if (isBusy) {
      next = level;
      return;
    }
    isBusy = true;
    void current
      .apply(settingsFor(current, share(level)))
      .catch(() => {})
      .then(() => {
        isBusy = false;
        const waiting = next;
        next = undefined;
        if (waiting !== undefined && waiting !== level) applyLive(waiting);
      });
  }

  return {
    get isWanted() {
      return isWanted;
    },
    get strength() {
      return strength;
    },
    liveStrength,
    /** While the camera is paused this says whether the light comes back with it. */
    set(on: boolean, isPaused: boolean) {
      comesBack = on && isPaused;
      want(on);
    },
    applyLive,
    commit(level: number) {
      applyLive(level);
      strength = share(level);
      liveStrength.set(strength);
      onChange();
      clearTimeout(storing);
      storing = setTimeout(() => store.dispatch(updateSetting('torchStrength', strength)), STORE_AFTER_MS);
    },
    pause() {
      comesBack = isWanted;
      want(false);
    },
    resume() {
      if (comesBack) want(true);
      comesBack = false;
    },
    /** Turns the light off for good, since the user has left the camera. */
    off() {
      comesBack = false;
      want(false);
    },
    cameraStarted() {
      if (isWanted) void light();
    },
  };
}
