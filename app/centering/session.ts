/** Joins the camera, the measuring and the card under review, for as long as the centering tool has the camera. */
import { decodePicture } from '@platform/drawing';
import { playHaptic } from '@platform/haptics';
import { vision, type Quad } from '@platform/vision';
import { R } from '@platform/vision/centering';
import { TOOL_INDEX } from '@app/components/camera/activationGen';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import { playSound } from '@app/components/camera/chimeSounds';
import type { DetectionFocus } from '@app/components/camera/detectionFocus';
import { VIEWFINDER_COLOR } from '@app/components/camera/Viewfinder';
import { usesShutter } from '@app/config/scannerSettings';
import { HOLDING, lockFromFrame } from '@app/lib/centering/capture';
import type { CenteringLock } from '@app/lib/centering/faces';
import {
  createHintFilter,
  hintFor,
  initialProgressState,
  liveProgress,
  type Hint,
} from '@app/lib/centering/liveFeedback';
import { createSnapshotWindow } from '@app/lib/centering/snapshotWindow';
import type { CenteringMatch } from '@app/lib/centering/storage';
import { notify } from '@app/lib/notices';
import { pickPhoto } from '@app/lib/pickPhoto';
import { getValue } from '@app/lib/prices/cardValues';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { track } from '@app/lib/toolTelemetry';
import { PaperThemeDark } from '@app/theme';
import { liveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';
import { createMeasuring, lockOf, type LiveStatus } from './measuring';
import { createReviewController } from './review/controller';
import { sweepOnce } from './sweep';

/** The size to which a picked photo is cropped. */
const PHOTO = { width: 1080, height: 1920 };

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

/** The state of the measuring as the screen shows it. */
interface Feedback {
  readonly hint: Hint | null;
  readonly isHolding: boolean;
  readonly isPhotoRunning: boolean;
  readonly isArmed: boolean;
  /** No card is in view, and the time for one runs. */
  readonly countsDown: boolean;
  readonly shakes: number;
}

const QUIET = { hint: null, isHolding: false };

export function createCenteringSession(first: SessionInputs) {
  let inputs = first;
  const feedback = liveValue<Feedback>({
    ...QUIET,
    isPhotoRunning: false,
    isArmed: false,
    countsDown: false,
    shakes: 0,
  });
  const progress = liveValue(0);
  const isTracking = liveValue(false);
  const hints = createHintFilter();
  let hold = initialProgressState;
  let good = 0;

  function show(changes: Partial<Feedback>) {
    const known = feedback.value;
    const isNews = Object.entries(changes).some(([name, value]) => known[name as keyof Feedback] !== value);
    if (isNews) feedback.set({ ...known, ...changes });
  }

  const isPhotoRunning = () => feedback.value.isPhotoRunning;
  const isActive = () => inputs.host.activeToolSync.value === TOOL_INDEX.centering;
  const needsShutter = () => usesShutter(getScannerSettings().mode);
  const animate = () => getScannerSettings().animatePolygon;

  const snapshot = createSnapshotWindow({
    onArmedChange(isArmed) {
      if (isArmed) measuring.rescan();
      show(isArmed ? { isArmed } : { isArmed, countsDown: false });
    },
    onCountdownChange: (countsDown) => show({ countsDown }),
    onTimeout(reason) {
      measuring.rescan();
      if (getScannerSettings().vibrateOnScan) playHaptic('SystemNotificationWarning');
      show({ shakes: feedback.value.shakes + 1 });
      notify({ messageKey: `screens:centering.shutter.${reason === 'cap' ? 'timedOut' : 'noCard'}` });
    },
  });

  const measuring = createMeasuring({
    isMeasuring: () =>
      isActive() &&
      inputs.host.isActive &&
      inputs.host.model !== null &&
      !inputs.isCovered &&
      !isPhotoRunning() &&
      controller.state.value.isLive,
    isArmed: () => !needsShutter() || snapshot.isArmed(),
    slot: () => controller.state.value.targetSlot,
    pause: () =>
      Math.max(
        IDLE_PAUSES[inputs.host.idleStateShared.value]!,
        needsShutter() && !snapshot.isArmed() ? FOLLOWING_PAUSE : 0,
      ),
    onStatus,
    onLock,
  });

  const controller = createReviewController({
    sweep: sweepOnce,
    rescan() {
      snapshot.cancel();
      snapshot.resetCard();
      measuring.rescan();
      rest();
      if (!isActive()) return;
      // The camera may still be paused from before a review.
      inputs.host.pauseCamera(false);
      inputs.host.resetBatterySaverTimer();
    },
  });

  function onStatus({ capture, corners }: LiveStatus) {
    const { host, focus } = inputs;
    const isHolding = capture.state === HOLDING;
    const { state, problem, restarted, heldS } = capture;
    track({ k: 'cc_status', state, problem, restarted, heldS, card: corners !== null });
    snapshot.observeCard(corners !== null);
    hold = liveProgress(hold, capture);
    progress.set(hold.peak);
    show({ isHolding, hint: hints.next(corners && hintFor(capture.hintReason)) });

    const { width, height } = host.cameraLayout.value;
    const outline = corners?.map(([x, y]) => [x * width, y * height]) as unknown as Quad | undefined;
    const isStuck = isHolding && capture.hintReason === R.blurred && capture.good <= good;
    good = isHolding ? capture.good : 0;
    focus.observe(outline ? [outline] : [], isStuck);
    isTracking.set(outline !== undefined);
    host.viewfinder.strokeColor.set(isHolding ? PaperThemeDark.colors.primary : VIEWFINDER_COLOR);
    if (!outline) return host.viewfinder.goHome({ animate: animate() });
    host.markDetection();
    host.viewfinder.follow(outline, { animate: animate() });
  }

  /** The camera shows nothing of a card any more. */
  function rest() {
    hints.reset();
    hold = initialProgressState;
    good = 0;
    progress.set(0);
    isTracking.set(false);
    show(QUIET);
    inputs.focus.clear();
    if (!isActive()) return;
    inputs.host.viewfinder.strokeColor.set(VIEWFINDER_COLOR);
    inputs.host.viewfinder.goHome({ animate: animate() });
  }

  function onLock(lock: CenteringLock): boolean {
    const match = controller.take(lock);
    if (!match) return false;
    snapshot.cancel();
    const { vibrateOnScan, soundOnScan } = getScannerSettings();
    if (vibrateOnScan) playHaptic('Flick');
    if (soundOnScan) void match.then(chime);
    return true;
  }

  async function measurePhoto(file: File): Promise<CenteringLock | null> {
    const began = performance.now();
    const image = await decodePicture(file);
    const area = { x: 0, y: 0, width: image.width, height: image.height };
    const frame = await vision.measure({ image, area });
    const result = frame && lockFromFrame(frame);
    const lock = result && (await lockOf(frame, result, controller.state.value.targetSlot, 'photo'));
    track({ k: 'cc_photo', measureMs: Math.round(performance.now() - began) });
    return lock;
  }

  return {
    controller,
    feedback,
    progress,
    isTracking,
    onFrame: measuring.onFrame,
    isBusy: measuring.isBusy,
    isPhotoRunning,
    isAtRest: () => !measuring.isBusy() && !isPhotoRunning(),
    update(next: SessionInputs) {
      inputs = next;
    },
    rest,
    cancelShutter: snapshot.cancel,

    pressShutter() {
      const { host } = inputs;
      host.resetBatterySaverTimer();
      if (host.idleState !== 3 && host.cameraStarted) snapshot.arm();
    },

    /** Measures a picture from the library, which takes the same way as one of the camera's. */
    async takePhoto() {
      const { host } = inputs;
      if (isPhotoRunning() || !isActive()) return;
      const visit = host.activationGenSync.value;
      const isStillHere = () => isActive() && host.activationGenSync.value === visit;
      const setRunning = (isPhotoRunning: boolean) => {
        show({ isPhotoRunning });
        host.setPhotoJobRunning(isPhotoRunning);
      };
      host.resetBatterySaverTimer();
      // The system's dialog only opens straight from the press.
      const picking = pickPhoto(PHOTO);
      setRunning(true);
      try {
        const file = await picking;
        if (!file || !isStillHere()) return;
        const lock = await measurePhoto(file);
        if (!isStillHere() || !inputs.host.focused) return;
        if (!lock) notify({ messageKey: 'screens:centering.photo.noCard' });
        else if (!onLock(lock)) notify({ messageKey: 'screens:centering.photo.discarded' }, 'error');
      } catch (error) {
        recordErrorOnce(error);
        if (isStillHere()) notify({ messageKey: 'screens:centering.photo.readFailed' }, 'error');
      } finally {
        setRunning(false);
        measuring.rescan();
      }
    },

    /** The other tool gets the camera. */
    deactivate() {
      snapshot.cancel();
      controller.reportFacts();
    },
  };
}

function chime(match: CenteringMatch | undefined) {
  const { highValueChimeEnabled, highValueThreshold } = getScannerSettings();
  const value = match ? getValue(match.id, match.variant) : null;
  playSound(highValueChimeEnabled && value !== null && value > highValueThreshold ? 'high' : 'normal');
}
