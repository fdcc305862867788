/** Joins the camera, the measuring and the card under review, for as long as the centering tool has the camera. */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { playHaptic } from '@platform/haptics';
import { safeArea } from '@platform/safeArea';
import { vision, type Quad } from '@platform/vision';
import { R } from '@platform/vision/centering';
import { windowSize } from '@platform/windowSize';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { playSound } from '@app/components/camera/chimeSounds';
import { useDetectionFocus } from '@app/components/camera/detectionFocus';
import { homeFor, VIEWFINDER_COLOR } from '@app/components/camera/Viewfinder';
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
import { sanitizeEntry, loadList, type CenteringMatch } from '@app/lib/centering/storage';
import { notify } from '@app/lib/notices';
import { pickPhoto } from '@app/lib/pickPhoto';
import { getValue } from '@app/lib/prices/cardValues';
import { getScannerSettings, useScannerSettings } from '@app/lib/scannerSettings';
import { track } from '@app/lib/toolTelemetry';
import { liveValue, useLiveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';
import { useStable } from '@app/utils/useStable';
import { createMeasuring, lockOf, type LiveStatus } from './measuring';
import { createReviewDesk } from './review';
import { sweepOnce } from './sweep';

/** What a picked photo is cut to. */
const PHOTO = { width: 1080, height: 1920 };

/** Milliseconds between two pictures, by how far the battery saver has gone. */
const IDLE_PAUSES = [0, 500, 1000, Infinity];
/** Without a press of the shutter the card is only followed. */
const FOLLOWING_PAUSE = 100;

const HOLDING_COLOR = '#4DB6AC';

export const storedEntry = (id: string) =>
  loadList()
    .map(sanitizeEntry)
    .find((entry) => entry?.id === id) ?? undefined;

/** `isCovered`: something stands before the camera that the user reads or answers. */
export function useCentering(isCovered: boolean) {
  const host = useCameraHostContext();
  const { mode, animatePolygon } = useScannerSettings();
  const needsShutter = usesShutter(mode);
  const isActive = host.tool === 'centering';
  const focus = useDetectionFocus(host);
  const [isPhotoRunning, setPhotoRunning] = useState(false);
  const [hint, setHint] = useState<Hint | null>(null);
  const [isHolding, setHolding] = useState(false);
  const [shutter, setShutter] = useState({ isArmed: false, countsDown: false, shakes: 0 });
  const [live] = useState(() => ({ progress: liveValue(0), isTracking: liveValue(false) }));
  const [feedback] = useState(() => ({ hints: createHintFilter(), progress: initialProgressState, good: 0 }));

  const isMeasuring = () =>
    isActive &&
    host.activeToolSync.value === 1 &&
    host.isActive &&
    !isCovered &&
    !isPhotoRunning &&
    host.model !== null &&
    desk.state.value.isLive;

  const rest = useStable(() => {
    feedback.hints.reset();
    feedback.progress = initialProgressState;
    feedback.good = 0;
    live.progress.set(0);
    live.isTracking.set(false);
    setHint(null);
    setHolding(false);
    focus.clear();
    if (isActive) {
      host.viewfinder.strokeColor.set(VIEWFINDER_COLOR);
      host.viewfinder.goHome({ animate: animatePolygon });
    }
  });

  const onStatus = useStable(({ capture, corners }: LiveStatus) => {
    const holds = capture.state === HOLDING;
    track({
      k: 'cc_status',
      state: capture.state,
      problem: capture.problem,
      restarted: capture.restarted,
      heldS: capture.heldS,
      card: corners !== null,
    });
    snapshot.observeCard(corners !== null);
    feedback.progress = liveProgress(feedback.progress, capture);
    live.progress.set(feedback.progress.peak);
    setHolding(holds);
    setHint(feedback.hints.next(corners ? hintFor(capture.hintReason) : null));
    if (corners) host.markDetection();
    const { width, height } = host.cameraLayout.value;
    const outline = corners?.map(([x, y]) => [x * width, y * height]) as unknown as Quad | undefined;
    const isStuck = holds && capture.hintReason === R.blurred && capture.good <= feedback.good;
    feedback.good = holds ? capture.good : 0;
    focus.observe(outline ? [outline] : [], isStuck);
    live.isTracking.set(outline !== undefined);
    host.viewfinder.strokeColor.set(holds ? HOLDING_COLOR : VIEWFINDER_COLOR);
    if (outline) host.viewfinder.follow(outline, { animate: animatePolygon });
    else host.viewfinder.goHome({ animate: animatePolygon });
  });

  const onLock = useStable((lock: CenteringLock): boolean => {
    const match = desk.take(lock);
    if (!match) return false;
    snapshot.cancel();
    const { vibrateOnScan, soundOnScan } = getScannerSettings();
    if (vibrateOnScan) playHaptic('Flick');
    if (soundOnScan) void match.then(chime);
    return true;
  });

  const onTimeout = useStable((reason: 'cap' | 'noCard') => {
    measuring.rescan();
    if (getScannerSettings().vibrateOnScan) playHaptic('SystemNotificationWarning');
    setShutter((known) => ({ ...known, shakes: known.shakes + 1 }));
    notify({ messageKey: `screens:centering.shutter.${reason === 'cap' ? 'timedOut' : 'noCard'}` });
  });

  const onArmed = useStable((isArmed: boolean) => {
    if (isArmed) measuring.rescan();
    setShutter((known) => ({ ...known, isArmed, countsDown: isArmed && known.countsDown }));
  });

  const options = {
    isMeasuring: useStable(isMeasuring),
    isArmed: useStable(() => !needsShutter || snapshot.isArmed()),
    pause: useStable(() =>
      Math.max(
        IDLE_PAUSES[host.idleStateShared.value]!,
        needsShutter && !snapshot.isArmed() ? FOLLOWING_PAUSE : 0,
      ),
    ),
  };
  const [{ desk, measuring, snapshot }] = useState(() => {
    const measuring = createMeasuring({
      ...options,
      slot: () => desk.state.value.targetSlot,
      onStatus,
      onLock,
    });
    const desk = createReviewDesk({
      sweep: sweepOnce,
      rescan() {
        snapshot.cancel();
        snapshot.resetCard();
        measuring.rescan();
        rest();
      },
    });
    const snapshot = createSnapshotWindow({
      onArmedChange: onArmed,
      onCountdownChange: (countsDown) => setShutter((known) => ({ ...known, countsDown })),
      onTimeout,
    });
    return { desk, measuring, snapshot };
  });
  const review = useLiveValue(desk.state);

  useEffect(() => void sweepOnce(), []);

  // Another mode begins with another hold.
  useEffect(() => () => snapshot.cancel(), [snapshot, mode, isActive, host.focused]);

  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const insets = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  useLayoutEffect(() => {
    if (!isActive) return;
    const { rect, radius } = homeFor('centering', width, height, insets);
    host.viewfinder.setHome(rect, radius, { animate: false, moveCorners: !live.isTracking.value });
  }, [host.viewfinder, isActive, width, height, insets, live]);

  const isLive = review.isLive;
  const measures = isActive && host.isActive && isLive && !isCovered;
  useEffect(() => {
    if (!measures) rest();
  }, [measures, rest]);

  async function takePhoto() {
    if (isPhotoRunning || !isActive) return;
    const own = host.activationGenSync.value;
    const isStillHere = () => host.activationGenSync.value === own && host.activeToolSync.value === 1;
    const setRunning = (isRunning: boolean) => {
      setPhotoRunning(isRunning);
      host.setPhotoJobRunning(isRunning);
    };
    host.resetBatterySaverTimer();
    // The photo dialog opens straight from the press.
    const picking = pickPhoto(PHOTO);
    setRunning(true);
    try {
      const file = await picking;
      if (!file || !isStillHere()) return;
      const began = performance.now();
      const image = await createImageBitmap(file);
      const area = { x: 0, y: 0, width: image.width, height: image.height };
      const frame = await vision.measure({ image, area });
      const result = frame && lockFromFrame(frame);
      const lock = result && (await lockOf(frame, result, desk.state.value.targetSlot, 'photo'));
      track({ k: 'cc_photo', measureMs: Math.round(performance.now() - began) });
      if (!isStillHere()) return;
      if (!lock) notify({ messageKey: 'screens:centering.photo.noCard' });
      else if (!onLock(lock)) notify({ messageKey: 'screens:centering.photo.discarded' }, 'error');
    } catch (error) {
      recordErrorOnce(error);
      if (isStillHere()) notify({ messageKey: 'screens:centering.photo.readFailed' }, 'error');
    } finally {
      setRunning(false);
      measuring.rescan();
    }
  }

  return {
    host,
    desk,
    review,
    measuring,
    isActive,
    isPhotoRunning,
    takePhoto,
    hint: hint ?? (shutter.countsDown ? ('pointAtCard' as const) : null),
    isHolding,
    progress: live.progress,
    isTracking: live.isTracking,
    focus,
    shutter: {
      ...shutter,
      isNeeded: needsShutter,
      press() {
        host.resetBatterySaverTimer();
        if (host.idleState !== 3 && host.cameraStarted) snapshot.arm();
      },
    },
    deactivate() {
      snapshot.cancel();
      desk.reportFacts();
    },
  };
}

export type Centering = ReturnType<typeof useCentering>;

function chime(match: CenteringMatch | undefined) {
  const { highValueChimeEnabled, highValueThreshold } = getScannerSettings();
  const value = match ? getValue(match.id, match.variant) : null;
  playSound(highValueChimeEnabled && value !== null && value > highValueThreshold ? 'high' : 'normal');
}
