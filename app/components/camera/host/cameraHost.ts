/**
 * Owns the phone's one camera for its two tools: which of them has it, when it runs, and what they share. It is no
 * component, so that a frame never has to wait for a render; the camera screen follows its value.
 */
import { appState } from '@platform/appState';
import { camera, type CameraFrame } from '@platform/camera';
import { whenIdle } from '@platform/idle';
import { createSignal } from '@platform/signal';
import { keepAwake } from '@platform/wake';
import { getLockState, subscribeLock } from '@app/lib/biometricLock';
import { getModelSync, releaseAllModels } from '@app/lib/cameraModel';
import { i18n } from '@app/lib/i18n';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { store } from '@app/store/handle';
import { liveValue } from '@app/utils/liveValue';
import type { CameraHost, CameraToolRegistration, ToolName } from '../CameraHostContext';
import { releaseSound } from '../chimeSounds';
import { createActiveTool } from './activeTool';
import { createBatterySaver, framesPerSecond } from './batterySaver';
import { createFocus } from './focus';
import { createHashDatabase } from './hashDatabase';
import { isEqual } from './isEqual';
import { createModelLoader } from './model';
import { createPicture } from './picture';
import { createPresence } from './presence';
import { createCameraSession } from './session';
import { createSharedViewfinder } from './sharedViewfinder';
import { createTorch } from './torch';

/**
 * What the camera screen renders from. A new object comes only when something in it has changed,
 * so its identity can serve as the sign of a change.
 */
interface CameraHostState {
  readonly value: CameraHost;
  /**
   * Undefined while the tool that has the camera hasn't registered.
   */
  readonly activeReg: CameraToolRegistration | undefined;
  /** The introduction is still to be read. */
  readonly showTooltipModal: boolean;
  readonly previewEverStarted: boolean;
}

/**
 * The parts get callbacks that use torch, focus, isRunning and state, which are set up further
 * down. None of these may be called while the parts are still being made, since reading such a
 * variable too early throws.
 */
export function createCameraHost() {
  const cameraStartedRef = { current: false };
  const hashStoreRebuilding = liveValue(false);
  const hashDatabase = createHashDatabase(hashStoreRebuilding);
  const saver = createBatterySaver();
  const picture = createPicture();
  const model = createModelLoader(update);
  const frame = createSharedViewfinder(update);
  const tool = createActiveTool({
    onSwitch(to) {
      // The tool's name and generation have changed by now, so update() shows the new tool between
      // the frame's two steps. The model's failure is forgotten first, so that the new tool
      // doesn't begin with an old error.
      frame.leaveFor(to);
      model.forgetFailure();
      update();
      frame.moveTo(to);
    },
    onChange: update,
    wake: saver.wake,
    loadModel: () => void model.load(),
  });
  const presence = createPresence((isFocused) => {
    // Both gaining and losing the focus put the torch out and begin the idle time anew.
    torch.off();
    saver.wake();
    // While the camera still runs this releases nothing; onStopped then tries again.
    if (isFocused) void model.load();
    else releaseWhenAway();
  });

  const session = createCameraSession({
    framesPerSecond: () => framesPerSecond(saver.idleState.value, getScannerSettings().highFps),
    zoom: () => picture.zoom.value,
    // Goes to the tool registered at this moment. Right after a switch there may be none, and the
    // frame is dropped.
    onFrame: (seen: CameraFrame) => tool.registration?.onFrame(seen),
    onStarted() {
      cameraStartedRef.current = true;
      saver.watch(true);
      // Makes up for a focus reset that was due while no camera was open.
      focus.cameraStarted();
      torch.cameraStarted();
    },
    onStopped() {
      cameraStartedRef.current = false;
      saver.watch(false);
      releaseWhenAway();
    },
    onChange: update,
  });
  // A function, since the open camera changes: focus compares it with the one it asked, to tell a
  // failure from a camera closed meanwhile.
  const currentCamera = () => session.camera;
  const focus = createFocus(currentCamera);
  const torch = createTorch(currentCamera, update);

  let isRunning = false;
  /** The camera is to run. */
  let isActive = false;
  let isPaused = false;

  // An answer that isn't known yet counts as permission, so that it doesn't hold the camera back.
  const hasPermission = () => camera.permission === 'granted' || camera.permission === 'unknown';

  // All of these must hold. The idle state reaches 3 after 120 seconds without a card or touch. A
  // tool that hasn't registered yet gives undefined, which isn't false, so the camera keeps
  // running through a switch.
  const wantsCamera = () =>
    hasPermission() &&
    camera.device !== null &&
    presence.isFocused() &&
    !isPaused &&
    !store.getState().tempReducer.pausedScanner &&
    !getLockState().isLocked &&
    saver.idleState.value < 3 &&
    tool.registration?.wantsCamera !== false;

  /** A phone would rather give the model's memory to the app in front. */
  function releaseWhenAway() {
    // The screen may go away before the camera has stopped, so this is called after both, and only
    // the later call gets past here.
    if (!presence.isAway() || session.state.isStarted || tool.isDraining()) return;
    // Only a registered tool that says false keeps the model; without one it is released.
    if (tool.registration?.canReleaseModel() === false) return;
    releaseAllModels();
    update();
  }

  function retryModelLoad() {
    if (tool.isDraining()) return;
    model.forgetFailure();
    update();
    void model.load();
  }

  // Made once and spread into each state, so these functions and live values keep their identity.
  // The live values change without a new state; whoever needs them at once watches them directly.
  const operations = {
    activeToolSync: tool.activeToolSync,
    activationGenSync: tool.activationGenSync,
    toolHighlight: frame.toolHighlight,
    hashStoreRebuilding,
    zoom: picture.zoom,
    zoomOffset: picture.zoomOffset,
    cameraLayout: picture.cameraLayout,
    cameraStartedRef,
    viewfinder: frame.viewfinder,
    idleStateShared: saver.idleState,
    torchStrengthShared: torch.liveStrength,
    switchTool: tool.switchTo,
    registerTool: tool.register,
    highlightTool(to: ToolName) {
      if (tool.isRegistered(to)) frame.toolHighlight.set(to);
    },
    retryModelLoad,
    // The model is for the turn that asked. If that was turn 4 and the user has gone to the other
    // tool and back, it is now turn 6, and the answer is null although the tool is the same.
    async ensureModel() {
      const asked = tool.generation;
      await model.load();
      return asked === tool.generation ? getModelSync() : null;
    },
    isPreviewRunning: () => session.state.isStarted,
    retryLoad() {
      // Camera and model may both have failed while loadError() names only the camera, so both are
      // tried again.
      if (session.state.hasFailed) session.retry();
      retryModelLoad();
    },
    pauseCamera(paused = !isPaused) {
      // Without an argument it toggles. Asking for what is already so must not pause or resume the
      // torch twice.
      if (paused === isPaused) return;
      isPaused = paused;
      if (paused) torch.pause();
      else torch.resume();
      update();
    },
    setUseTorch: (on: boolean) => torch.set(on, isPaused),
    applyTorchStrengthLive: torch.applyLive,
    commitTorchStrength: torch.commit,
    focusCamera: ((point, kind, onSettled) => {
      // Without a place in the picture nothing is asked and onSettled isn't called. The false
      // tells the caller not to wait for an answer.
      const place = picture.placeOf(point);
      return place !== null && focus.focus(place, kind, onSettled);
    }) as CameraHost['focusCamera'],
    resetCameraFocus: focus.reset,
    resetBatterySaverTimer: saver.wake,
    markDetection: saver.wake,
    setPhotoJobRunning: tool.setPhotoJobRunning,
  };

  const loadError = () => {
    if (session.state.hasFailed) return i18n.t('components.scanner.cameraError');
    return model.hasFailed ? i18n.t('screens:scanner.errorLoadingModel') : null;
  };

  // A snapshot: a part whose change should reach the screen has to call update() as well.
  const readState = (): CameraHostState => {
    const { isStarted, isLoading, wasStarted } = session.state;
    return {
      value: {
        ...operations,
        tool: tool.name,
        activationGen: tool.generation,
        morphing: frame.isMorphing,
        model: getModelSync(),
        device: camera.device,
        hasPermission: hasPermission(),
        isActive,
        cameraStarted: isStarted,
        cameraLoading: isLoading && !model.hasFailed,
        focused: presence.isFocused(),
        loadError: loadError(),
        paused: isPaused,
        useTorch: torch.isWanted,
        torchStrength: torch.strength,
        idleState: saver.idleState.value,
      },
      activeReg: tool.registration,
      showTooltipModal: store.getState().cardScannerReducer.showTooltipModal,
      previewEverStarted: wasStarted,
    };
  };

  // Has to come after all the parts, because it reads them. The first update() compares with it.
  let state = readState();
  const changed = createSignal();
  const holdAwake = createWakeLock();

  /** Settles what follows from everything else, and tells the screen if any of it has changed. */
  function update() {
    // Without a camera screen, changes must not start the camera.
    if (!isRunning) return;
    const wanted = wantsCamera();
    if (wanted !== isActive) {
      // Set before the session is told: should that report a change at once, the nested update()
      // finds nothing more to ask for.
      isActive = wanted;
      session.want(wanted);
    }
    // A tool may keep the screen on even while the camera is off.
    holdAwake(isActive || tool.registration?.keepAwake === true);
    hashDatabase.allowNotices(presence.isFocused() && tool.name === 'scanner');
    const next = readState();
    // Equal content keeps the old object. When only the registration or the introduction changes,
    // the state is new but its value isn't, and what depends on the value alone can stay as it is.
    const value = isEqual(next.value, state.value) ? state.value : next.value;
    if (isEqual({ ...next, value }, state)) return;
    state = { ...next, value };
    changed.emit();
  }

  function follow() {
    // Comes first, since update() asks presence whether the screen has the focus.
    presence.follow();
    update();
  }

  return {
    get state() {
      return state;
    },

    watch: changed.subscribe,

    /** Whether the camera screen is the one that the user sees. */
    setInFront(next: boolean) {
      presence.setInFront(next);
      // Back in front, the highlight returns to the tool that has the camera, unless the frame is
      // just moving between the two.
      if (next && !frame.isMorphing) frame.toolHighlight.set(tool.name);
      follow();
    },

    showIn(element: HTMLVideoElement | null) {
      picture.showIn(element);
      session.show(element);
    },

    /** While the camera screen is there. Returns a function that ends it, after which it may run again. */
    run(): () => void {
      isRunning = true;
      tool.setPresent(true);
      let deviceId = camera.device?.id;
      const followDevice = () => {
        // Only another device resets the zoom; other news of the same camera leaves it.
        if (camera.device?.id !== deviceId) picture.resetZoom();
        deviceId = camera.device?.id;
        presence.askPermission();
        update();
      };
      // With high frame rate on, 30 quiet seconds bring 60 frames down to 30, and 60 seconds to
      // 15. After 120 the torch goes out and update() stops the camera. A failed change of rate is
      // ignored.
      const followIdle = () => {
        if (saver.idleState.value === 3) torch.off();
        const frameRate = framesPerSecond(saver.idleState.value, getScannerSettings().highFps);
        void session.camera?.apply({ frameRate }).catch(() => {});
        update();
      };
      const stops = [
        hashDatabase.run(),
        store.subscribe(follow),
        subscribeLock(update),
        camera.watch(followDevice),
        saver.idleState.watch(followIdle),
        appState.watch(follow),
      ];
      const cancel = whenIdle(() => void model.load(), 500);
      // Changes before this run were passed over, so the state catches up here.
      update();
      return () => {
        cancel();
        // The listeners go first, so that no change of store, lock or idle state reaches a run
        // that is ending.
        for (const stop of stops) stop();
        frame.stop();
        // Reset by hand, so that the next run's first update() sees a difference and asks for the
        // camera again.
        isActive = false;
        session.want(false);
        holdAwake(false);
        releaseSound();
        tool.setPresent(false);
        isRunning = false;
      };
    },
  };
}

/** Returns a function that keeps the screen on, or lets it go off again. */
function createWakeLock() {
  // Set just while the screen is held on. So the repeated calls from update() take one lock and
  // let it go once.
  let letSleep: (() => void) | undefined;
  return (isHeld: boolean) => {
    if (isHeld) letSleep ??= keepAwake();
    else {
      letSleep?.();
      letSleep = undefined;
    }
  };
}
