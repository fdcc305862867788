/** When the lock closes by itself at the start, and when it opens because its user has gone. */
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import { whenIdle } from '@platform/idle';
import { disarmForCapabilityLoss, isBiometricLockArmed, signedInUserId } from './arming';
import { getCapability, isLockUnsatisfiable, lockScreenSensorType } from './sensors';
import { enabledUserIds, lock, resetTransient, setSensorType } from './store';

const CAPABILITY_TIMEOUT_MS = 2000;

/** Closes an armed lock before anything is seen of the app. True when it did; never fails. */
export async function runColdStartGate(): Promise<boolean> {
  try {
    if (enabledUserIds().length === 0) {
      whenIdle(refreshSensorType, 500);
      return false;
    }
    refreshSensorType();
    const userId = signedInUserId();
    if (!userId || !isBiometricLockArmed(userId)) return false;
    if (await withinTime(isLockUnsatisfiable())) {
      disarmForCapabilityLoss(userId);
      return false;
    }
    lock();
    return true;
  } catch (error) {
    recordErrorOnce(error);
    return false;
  }
}

function refreshSensorType() {
  getCapability()
    .then((capability) => setSensorType(lockScreenSensorType(capability)))
    // On an error the state that was known before still holds.
    .catch(() => {});
}

/** Limits the wait: a device that doesn't answer must not leave the app unlocked. */
function withinTime(unsatisfiable: Promise<boolean>): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      recordErrorOnce(new Error('isLockUnsatisfiable timed out in cold-start gate'));
      resolve(false);
    }, CAPABILITY_TIMEOUT_MS);
    unsatisfiable.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

let stopWatch: (() => void) | undefined;

/** Opens the lock and forgets what waits behind it when its user signs out or another signs in. */
export function startBiometricSessionWatch(): () => void {
  if (stopWatch) return stopWatch;
  let known = signedInUserId();
  const unsubscribe = store.subscribe(() => {
    const former = known;
    known = signedInUserId();
    if (former !== null && known !== former) resetTransient();
  });
  stopWatch = () => {
    unsubscribe();
    stopWatch = undefined;
  };
  return stopWatch;
}
