/**
 * Joins the camera's pictures, the outlines drawn over them and the scan list, for as long as the scanner has the
 * camera.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { safeArea } from '@platform/safeArea';
import { vision } from '@platform/vision';
import { windowSize } from '@platform/windowSize';
import { isCurrentActivationEvent } from '@app/components/camera/activationGen';
import {
  useCameraHostContext,
  useRegisterCameraTool,
  type CameraToolRegistration,
} from '@app/components/camera/CameraHostContext';
import { useDetectionFocus } from '@app/components/camera/detectionFocus';
import { homeFor } from '@app/components/camera/Viewfinder';
import { isCameraMode, SCANNER_MODE } from '@app/config/scannerSettings';
import { notify } from '@app/lib/notices';
import { idCache, useScanListActions, useScanListData } from '@app/lib/scanList';
import { getScannerSettings, useScannerSettings } from '@app/lib/scannerSettings';
import { delegateOf, track, useToolSession } from '@app/lib/toolTelemetry';
import { store, type AppState } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { recordErrorOnce } from '@app/utils/logs';
import { BinderOutlines } from '../binder/BinderOutlines';
import { createBinderOutlines } from '../binder/binderOutlines';
import type { ScannerCallbacks } from '../pipeline/events';
import { useFrameProcessors } from '../pipeline/useFrameProcessors';
import { createScanIntake, MODE_NAMES } from './scanIntake';
import { createScannerOutline } from './scannerOutline';

/**
 * Reads the setting at each call, so controllers that are made once still follow a later change.
 */
const animates = () => getScannerSettings().animatePolygon;

/** A dialog covers the camera, or the app asks for a review. */
const isCovered = ({ tempReducer }: AppState) => tempReducer.pausedScanner || tempReducer.reviewPromptVisible;

/** Flashes black over the picture, to show that it was taken. */
const FLASH: Keyframe[] = [{ opacity: 0 }, { opacity: 1, offset: 0.3 }, { opacity: 0 }];
/**
 * The black is fullest at offset 0.3, which is 36 ms in, and fades over the other 84 ms.
 */
const FLASH_MS = 120;

const ZOOM_TOLERANCE = 0.05;

export function useScanning() {
  const host = useCameraHostContext();
  const list = useScanListActions();
  const { mode, matchConfidence, filterSet } = useScannerSettings();
  const isActive = host.tool === 'scanner';
  const isFocused = isActive && host.focused;
  const flash = useRef<HTMLDivElement>(null);
  const [isWorking, setWorking] = useState(false);
  const [isPhotoRunning, setPhotoRunning] = useState(false);
  const focus = useDetectionFocus(host);

  // The state initializer runs once per mount, so these three keep their identity and their state
  // across renders. What they take from this first render grows old, unless it is handed on again
  // as below.
  const [{ intake, outline, pockets }] = useState(() => {
    const outline = createScannerOutline(host.viewfinder, animates);
    return {
      outline,
      // The single card's outline is hidden while pockets are outlined, since it would lie across the page.
      pockets: createBinderOutlines(animates, (isDrawn) => outline.setHidden(isDrawn)),
      intake: createScanIntake(list, { host, isFocused }),
    };
  });
  // Without a dependency list this runs after every commit. Otherwise the intake would go on
  // judging by the host and focus of the first render.
  useLayoutEffect(() => intake.update({ host, isFocused }));

  // A result may arrive after the user has moved on. It counts only with the scanner in focus, in
  // the mode that asked for it, and while its activation is still the current one.
  const isOurs = (gen: number, of: number) =>
    isFocused && mode === of && isCurrentActivationEvent(gen, 'scanner', host);

  const callbacks: ScannerCallbacks = {
    processDetectionMatches: intake.processDetectionMatches,
    updateCanvasPolygons(polygons) {
      // In binder mode the single outline isn't moved, but the focus still learns what is in view.
      if (mode !== SCANNER_MODE.binder) outline.updatePolygons(polygons);
      focus.observe(polygons);
    },
    // Only the focus is told at once; the outline goes home by its own timer when no polygons
    // come.
    onDetectionsLost: () => focus.observe([]),
    updateCanvasMatchStatus: outline.setMatchStatus,
    updateBinderOutlines: pockets.update,

    // Returns false for a result that is no longer wanted, before anything is tracked, drawn or
    // told.
    onTapResult(result, gen) {
      if (!isOurs(gen, SCANNER_MODE.tap)) return false;
      const { status, matchGroups } = result;
      track({ k: 'tap', status });
      outline.showResult(result);
      if (status === 'nomatch') notify({ messageKey: 'screens:scanner.cardDetectedNoMatch' });
      else if (status === 'none') notify({ messageKey: 'screens:scanner.noMatches' });
      else if (matchGroups) intake.processDetectionMatches(matchGroups, false, gen, { rescannable: true });
      return true;
    },

    onBinderResult(commit, gen, { nothing }) {
      if (!isOurs(gen, SCANNER_MODE.binder)) return false;
      const { groups, matched, unmatched } = commit;
      pockets.showResult(commit);
      // `multi` counts the groups with more than one candidate: sizes 1, 1 and 3 give 1.
      track({
        k: 'binder',
        matched: matched.length,
        unmatched: unmatched.length,
        multi: groups.filter((group) => group.length > 1).length,
        seen: matched.length + unmatched.length,
      });
      // Gets the number of cards that were really added. With 5 added and 2 unmatched both notices
      // appear; `nothing` matters only when no pocket is unmatched.
      function tell(added: number) {
        if (added > 0)
          notify({ messageKey: 'screens:scanner.binderAdded', params: { count: added } }, 'success');
        if (unmatched.length > 0)
          notify({ messageKey: 'screens:scanner.binderNotRecognized', params: { count: unmatched.length } });
        else if (nothing) notify({ messageKey: 'screens:scanner.noMatches' });
      }
      // With no groups there is nothing for the intake to accept, so the user is told directly and
      // no batch is begun.
      if (groups.length === 0) tell(0);
      else intake.processDetectionMatches(groups, false, gen, { batch: list.beginBatch(), onAccepted: tell });
      return true;
    },

    // Only texts that begin with `screens:` are used as message keys. Anything else gives the
    // general photo error, so its own wording isn't shown.
    showToastOnJS(message) {
      if (message.startsWith('screens:')) notify({ messageKey: message });
      else notify({ messageKey: 'toasts:scanner.photoFailed' }, 'error');
    },
    recordErrorOnceOnJS: recordErrorOnce,
    setLoadingJS: setWorking,
    triggerShutterFlash: () => void flash.current?.animate(FLASH, FLASH_MS),
  };

  const { onFrame, frameBusy, photoJobRunning, processPhoto, requestTapMatch, resetBinder } =
    useFrameProcessors({
      host,
      callbacks,
      mode,
      matchConfidence,
      // Both are functions, to be answered when asked. The pause reads the intake, the list and
      // the store directly, so it holds even before a render has caught up.
      isScreenActive: () => isFocused,
      isPaused: () => intake.isAsking() || list.data.pauseScanner || isCovered(store.getState()),
    });

  // Memoized so that the host gets a new registration only when one of the dependencies changes,
  // not at every render.
  const registration = useMemo(
    (): CameraToolRegistration => ({
      onFrame,
      wantsCamera: isCameraMode(mode),
      frameInFlight: frameBusy,
      photoJobRunning,
      // A frame in flight or a running photo job blocks the release; both must have ended.
      canReleaseModel: () => !frameBusy() && !photoJobRunning(),
      onDeactivate() {
        outline.deactivate();
        resetBinder();
        pockets.clear();
        idCache.rest();
      },
      viewfinderVisible: true,
      viewfinderExtras: mode === SCANNER_MODE.binder && <BinderOutlines controller={pockets} />,
      keepAwake: false,
    }),
    [onFrame, mode, frameBusy, photoJobRunning, outline, resetBinder, pockets],
  );
  useRegisterCameraTool('scanner', registration);

  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const insets = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  const { viewfinder, resetBatterySaverTimer } = host;
  // Home has to be set before the outline is sent there, or it would go to the old place. This
  // runs again when the window or its insets change, for instance on rotation, and before the
  // browser paints.
  useLayoutEffect(() => {
    if (!isActive) return;
    const { rect, radius } = homeFor('scanner', width, height, insets);
    viewfinder.setHome(rect, radius, { animate: animates(), moveCorners: false });
    outline.resetToViewfinder();
  }, [isActive, width, height, insets, viewfinder, outline]);

  // Back from the other tool, the same card counts as a new one.
  useWhenChanged(isActive, () => idCache.clear());

  // Match colours and pockets belong to the mode that found them, so they don't carry over. The
  // change also starts the battery saver's time anew.
  useWhenChanged(mode, () => {
    outline.clearMatchState();
    pockets.clear();
    resetBatterySaverTimer();
  });

  const isWaiting = useScanListData(({ pauseScanner }) => pauseScanner);
  // The rendered counterpart of the `isPaused` given to the frame processors: effects need a value
  // whose change renders again.
  const isPaused = useAppState(isCovered) || isWaiting;
  useEffect(() => {
    if (isPaused) pockets.clearLive();
  }, [isPaused, pockets]);

  const isLooking = isFocused && !isPaused && !host.paused && !isPhotoRunning;
  // The cache runs only while pictures can be looked at. The cleanup rests it on a pause, lost
  // focus, a running photo or unmounting; `onDeactivate` rests it too, so two rests may follow
  // each other.
  useEffect(() => {
    if (!isLooking) return;
    idCache.resume();
    return () => idCache.rest();
  }, [isLooking]);

  // A mere pause isn't included, so the focus keeps what it has until the scanner or the camera is
  // inactive.
  const seesNothing = !isActive || !host.isActive;
  useEffect(() => {
    if (seesNothing) focus.clear();
  }, [seesNothing, focus]);

  const region = useAppState(({ listReducer }) => listReducer.region);
  // Resting goes before idling: idle state 3 is reported as paused, lower states above 0 as idle.
  const isResting = isPaused || host.paused || host.idleState === 3;
  useToolSession({
    tool: 'scanner',
    mode: MODE_NAMES[mode] ?? 'auto',
    hostTool: host.tool,
    focused: host.focused,
    timeState: isResting ? 'paused' : host.idleState > 0 ? 'idle' : 'active',
    extra: {
      model_id: 'scanner',
      delegate: delegateOf(host.model),
      set_filter: filterSet !== '',
      catalog_regions: region || 'en',
    },
  });

  const portrait = height >= width;
  const torch = host.useTorch;
  // The snapshot is a boolean, so zooming renders again only when 1.05 is crossed, not at each
  // step.
  const zoomed = useSyncExternalStore(host.zoom.watch, () => host.zoom.value > 1 + ZOOM_TOLERANCE);
  // `mode` isn't in the event but is a dependency, so that each mode begins with a fresh context.
  useEffect(() => {
    if (isFocused) track({ k: 'context', portrait, torch, zoomed });
  }, [isFocused, mode, portrait, torch, zoomed]);

  return {
    flash,
    focus,
    isLoading: isWorking || !host.model || host.cameraLoading,
    requestTapMatch,
    async scanPhoto() {
      // The local flag makes the id cache rest, the host's tells the camera; they have to change
      // together.
      const setRunning = (isRunning: boolean) => {
        setPhotoRunning(isRunning);
        host.setPhotoJobRunning(isRunning);
      };
      setRunning(true);
      // Clears both flags even when the photo fails; the rejection still reaches the caller.
      await processPhoto().finally(() => setRunning(false));
    },
    /** The cards in view are looked at as if they had just come. */
    forget() {
      // Applies in every mode; the binder also has state and live outlines of its own to drop.
      vision.forget();
      if (mode !== SCANNER_MODE.binder) return;
      resetBinder();
      pockets.clearLive();
    },
  };
}
