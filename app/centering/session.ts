/** Joins the camera, the measuring and the card under review, for as long as the centering tool has the camera. */
import { playHaptic } from '@platform/haptics';
import { TOOL_INDEX } from '@app/components/camera/activationGen';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import { playSound } from '@app/components/camera/chimeSounds';
import type { DetectionFocus } from '@app/components/camera/detectionFocus';
import { usesShutter } from '@app/config/scannerSettings';
import type { CenteringLock } from '@app/lib/centering/faces';
import { createSnapshotWindow } from '@app/lib/centering/snapshotWindow';
import type { CenteringMatch } from '@app/lib/centering/storage';
import { notify } from '@app/lib/notices';
import { getValue } from '@app/lib/prices/cardValues';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { track } from '@app/lib/toolTelemetry';
import { createFeedback } from './feedback';
import { createGuidance } from './guidance';
import { createMeasuring } from './measuring';
import { createPhotoJob } from './photoJob';
import { createReviewController } from './review/controller';
import { sweepOnce } from './sweep';

/** Milliseconds between two pictures, by how far the battery saver has gone. */
const IDLE_PAUSES = [0, 500, 1000, Infinity];
/** Without a press of the shutter the card is only followed. */
const FOLLOWING_PAUSE = 100;

interface SessionInputs {
  readonly host: CameraHost;
  readonly focus: DetectionFocus;
  /** Something stands before the camera that the user reads or answers. */
  readonly isCovered: boolean;
}

/**
 * `first` is only the starting value: `update` replaces `inputs`, and the callbacks read the
 * variable anew at each call. Handing `inputs` itself to a helper would leave it with the old
 * host. The helpers below also refer to one another, but only inside callbacks; one that called a
 * later helper while being created would meet a `const` that isn't set yet and throw.
 */
export function createCenteringSession(first: SessionInputs) {
  let inputs = first;
  const isActive = () => inputs.host.activeToolSync.value === TOOL_INDEX.centering;
  const needsShutter = () => usesShutter(getScannerSettings().mode);
  const slot = () => controller.state.value.targetSlot;

  const feedback = createFeedback();
  const guidance = createGuidance(feedback, () => inputs, isActive);

  const snapshot = createSnapshotWindow({
    onArmedChange(isArmed) {
      if (isArmed) measuring.rescan();
      // Disarming ends the countdown display too, while arming leaves that to `onCountdownChange`.
      feedback.change(isArmed ? { isArmed } : { isArmed, countsDown: false });
    },
    onCountdownChange: (countsDown) => feedback.change({ countsDown }),
    onTimeout(reason) {
      measuring.rescan();
      if (getScannerSettings().vibrateOnScan) playHaptic('SystemNotificationWarning');
      // A count instead of a flag, so that a second timeout in a row is a change as well.
      feedback.change({ shakes: feedback.value.shakes + 1 });
      notify({ messageKey: `screens:centering.shutter.${reason === 'cap' ? 'timedOut' : 'noCard'}` });
    },
  });

  const measuring = createMeasuring({
    // All of these have to hold at once. `isLive` turns false as soon as a face is taken, which
    // stops the measuring until the controller goes live again.
    isMeasuring: () =>
      isActive() &&
      inputs.host.isActive &&
      inputs.host.model !== null &&
      !inputs.isCovered &&
      !photoJob.isRunning() &&
      controller.state.value.isLive,
    isArmed: () => !needsShutter() || snapshot.isArmed(),
    slot,
    // The longer pause wins. With the shutter in use but not pressed, idle step 0 gives max(0,
    // 100) = 100 and step 2 gives max(1000, 100) = 1000; step 3 gives Infinity whatever the
    // shutter does.
    pause: () =>
      Math.max(
        IDLE_PAUSES[inputs.host.idleStateShared.value]!,
        needsShutter() && !snapshot.isArmed() ? FOLLOWING_PAUSE : 0,
      ),
    onStatus(status) {
      const { state, problem, restarted, heldS } = status.capture;
      const card = status.corners !== null;
      track({ k: 'cc_status', state, problem, restarted, heldS, card });
      snapshot.observeCard(card);
      guidance.follow(status);
    },
    onLock,
  });

  const photoJob = createPhotoJob({
    host: () => inputs.host,
    isActive,
    slot,
    onRunningChange(isPhotoRunning) {
      feedback.change({ isPhotoRunning });
      if (!isPhotoRunning) measuring.rescan();
    },
    onLock,
  });

  const controller = createReviewController({
    sweep: sweepOnce,
    // The controller calls this after it has set `isLive` to true, so `isMeasuring` already sees
    // the new state.
    rescan() {
      snapshot.cancel();
      snapshot.resetCard();
      measuring.rescan();
      guidance.rest();
      // The review can return to live while another tool has the camera, which must then be left
      // alone.
      if (!isActive()) return;
      // The camera may still be paused from before a review.
      inputs.host.pauseCamera(false);
      inputs.host.resetBatterySaverTimer();
    },
  });

  // Both the measuring and the photo job deliver here. The result tells them whether the face was
  // accepted.
  function onLock(lock: CenteringLock): boolean {
    const match = controller.take(lock);
    // Only a refusal is false. An accepted back gives a promise of undefined, which still counts
    // as taken.
    if (!match) return false;
    snapshot.cancel();
    const { vibrateOnScan, soundOnScan } = getScannerSettings();
    if (vibrateOnScan) playHaptic('Flick');
    // The sound waits for the recognition, since the value of the card decides which one is
    // played; the haptic above doesn't wait.
    if (soundOnScan) void match.then(chime);
    return true;
  }

  return {
    controller,
    feedback,
    progress: guidance.progress,
    isTracking: guidance.isTracking,
    onFrame: measuring.onFrame,
    isBusy: measuring.isBusy,
    isPhotoRunning: photoJob.isRunning,
    isAtRest: () => !measuring.isBusy() && !photoJob.isRunning(),
    update(next: SessionInputs) {
      inputs = next;
    },
    rest: guidance.rest,
    cancelShutter: snapshot.cancel,
    takePhoto: photoJob.take,

    pressShutter() {
      const { host } = inputs;
      // Every press counts as activity for the battery saver, even one that can't arm the shutter.
      host.resetBatterySaverTimer();
      if (host.idleState !== 3 && host.cameraStarted) snapshot.arm();
    },

    /** The other tool gets the camera. */
    deactivate() {
      // Only the shutter is called off. The card under review stays, to be found again when the
      // tool returns.
      snapshot.cancel();
      controller.reportFacts();
    },
  };
}

/**
 * A back, an unrecognised card and one without a known value all get the normal sound. The value
 * has to exceed the threshold: at a threshold of 50, a card worth exactly 50 still sounds normal.
 */
function chime(match: CenteringMatch | undefined) {
  const { highValueChimeEnabled, highValueThreshold } = getScannerSettings();
  const value = match ? getValue(match.id, match.variant) : null;
  playSound(highValueChimeEnabled && value !== null && value > highValueThreshold ? 'high' : 'normal');
}
