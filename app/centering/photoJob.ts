/** Measures a photo from the library, whose card then takes the same way as one before the camera. */
import { decodePicture } from '@platform/drawing';
import { vision } from '@platform/vision';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import { lockFromFrame } from '@app/lib/centering/capture';
import type { CenteringLock } from '@app/lib/centering/faces';
import type { TargetSlot } from '@app/lib/centering/slotRule';
import { notify } from '@app/lib/notices';
import { pickPhoto } from '@app/lib/pickPhoto';
import { track } from '@app/lib/toolTelemetry';
import { recordErrorOnce } from '@app/utils/logs';
import { lockOf } from './measuring';

/** The size to which a picked photo is cropped. */
const PHOTO = { width: 1080, height: 1920 };

interface Options {
  host: () => CameraHost;
  isActive: () => boolean;
  slot: () => TargetSlot;
  onRunningChange(isRunning: boolean): void;
  /** False: nobody wanted it. */
  onLock(lock: CenteringLock): boolean;
}

/**
 * Resolves to null when no card is found or the frame yields no result; a failure to decode or
 * measure rejects and is handled in take.
 */
async function measure(file: File, slot: () => TargetSlot): Promise<CenteringLock | null> {
  const began = performance.now();
  const image = await decodePicture(file);
  const area = { x: 0, y: 0, width: image.width, height: image.height };
  const frame = await vision.measure({ image, area });
  const result = frame && lockFromFrame(frame);
  // The slot is read only now, after measuring, so a change made meanwhile counts.
  const lock = result && (await lockOf(frame, result, slot(), 'photo'));
  track({ k: 'cc_photo', measureMs: Math.round(performance.now() - began) });
  return lock;
}

/**
 * One photo runs at a time: take picks it, measures it and hands the lock to onLock. After each
 * wait it checks that the screen is still on the same visit, so a late result can't land in
 * another one.
 */
export function createPhotoJob({ host, isActive, slot, onRunningChange, onLock }: Options) {
  let isRunning = false;
  const setRunning = (runs: boolean) => {
    isRunning = runs;
    host().setPhotoJobRunning(runs);
    onRunningChange(runs);
  };

  return {
    isRunning: () => isRunning,

    /** Lets the user choose the photo. Call it straight from a tap: only then the system's dialog opens. */
    async take() {
      if (isRunning || !isActive()) return;
      // The number tells this visit from a later one: isActive alone would also be true after
      // leaving and coming back.
      const visit = host().activationGenSync.value;
      const isStillHere = () => isActive() && host().activationGenSync.value === visit;
      host().resetBatterySaverTimer();
      // Picking starts before any await, since the tap's permission to open a dialog may lapse
      // afterwards.
      const picking = pickPhoto(PHOTO);
      setRunning(true);
      try {
        const file = await picking;
        // No file means there is nothing to measure, so it ends without a notice.
        if (!file || !isStillHere()) return;
        const lock = await measure(file, slot);
        if (!isStillHere() || !host().focused) return;
        if (!lock) notify({ messageKey: 'screens:centering.photo.noCard' });
        else if (!onLock(lock)) notify({ messageKey: 'screens:centering.photo.discarded' }, 'error');
      } catch (error) {
        recordErrorOnce(error);
        // After the user has left, the error is still recorded but no longer shown.
        if (isStillHere()) notify({ messageKey: 'screens:centering.photo.readFailed' }, 'error');
      } finally {
        // Runs after the early returns and errors above too; otherwise isRunning would stay true
        // and block every later photo.
        setRunning(false);
      }
    },
  };
}
