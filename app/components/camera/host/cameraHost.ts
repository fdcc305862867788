/**
 * Owns the phone's one camera for its two tools: which of them has it, when it runs, and what they share. It is no
 * component, so that a frame never has to wait for a render; the camera screen follows its value.
 */
import { appState } from '@platform/appState';
import { camera, shownArea, type CameraFrame } from '@platform/camera';
import { whenIdle } from '@platform/idle';
import { safeArea } from '@platform/safeArea';
import { createSignal } from '@platform/signal';
import { keepAwake } from '@platform/wake';
import { windowSize } from '@platform/windowSize';
import { getLockState, subscribeLock } from '@app/lib/biometricLock';
import { getModelSync, preloadModel, releaseAllModels } from '@app/lib/cameraModel';
import { i18n } from '@app/lib/i18n';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { store } from '@app/store/handle';
import { liveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';
import { nextActivationGen, TOOL_INDEX } from '../activationGen';
import type { CameraHost, CameraToolRegistration, Size, ToolName } from '../CameraHostContext';
import { initSound, releaseSound } from '../chimeSounds';
import { createToolSwitcher } from '../toolSwitch';
import { createViewfinder, homeFor, VIEWFINDER_COLOR } from '../Viewfinder';
import { createBatterySaver, framesPerSecond } from './batterySaver';
import { createFocus } from './focus';
import { createHashDatabase } from './hashDatabase';
import { createCameraSession } from './session';
import { createTorch } from './torch';

/** The viewfinder's way to the other tool's frame. */
const MORPH_MS = 300;

interface CameraHostState {
  readonly value: CameraHost;
  readonly activeReg: CameraToolRegistration | undefined;
  /** The introduction is still to be read. */
  readonly showTooltipModal: boolean;
  readonly previewEverStarted: boolean;
}

export function createCameraHost() {
  let tool: ToolName = 'scanner';
  let activationGen = nextActivationGen();
  const registrations = new Map<ToolName, CameraToolRegistration>();
  let isInFront = false;
  let isPaused = false;
  let isMorphing = false;
  let isPhotoJobRunning = false;
  let hasAskedPermission = false;
  let modelFailed = false;
  let isActive = false;
  let endMorph = () => {};

  const activeToolSync = liveValue<number>(TOOL_INDEX.scanner);
  const activationGenSync = liveValue(activationGen);
  const toolHighlight = liveValue<ToolName>('scanner');
  const hashStoreRebuilding = liveValue(false);
  const zoom = liveValue(1);
  const zoomOffset = liveValue(1);
  const cameraLayout = liveValue<Size>({ width: 0, height: 0 });
  const cameraStartedRef = { current: false };

  const home = (of: ToolName) => {
    const { width, height } = windowSize.current;
    return homeFor(of, width, height, safeArea.insets);
  };
  const viewfinder = createViewfinder(home('scanner'));
  const saver = createBatterySaver();
  const hashDatabase = createHashDatabase(hashStoreRebuilding);

  const session = createCameraSession({
    framesPerSecond: () => framesPerSecond(saver.idleState.value, getScannerSettings().highFps),
    zoom: () => zoom.value,
    onFrame: (frame: CameraFrame) => registrations.get(tool)?.onFrame(frame),
    onStarted() {
      cameraStartedRef.current = true;
      saver.watch(true);
      focus.cameraStarted();
      torch.cameraStarted();
    },
    onStopped() {
      cameraStartedRef.current = false;
      saver.watch(false);
      releaseWhenAway();
    },
    onChange: () => update(),
  });
  const currentCamera = () => session.camera;
  const focus = createFocus(currentCamera);
  const torch = createTorch(currentCamera, () => update());

  const isAway = () => appState.current !== 'active';
  const isFocused = () => isInFront && !isAway();
  const hasPermission = () => camera.permission === 'granted' || camera.permission === 'unknown';

  const wantsCamera = () =>
    hasPermission() &&
    camera.device !== null &&
    isFocused() &&
    !isPaused &&
    !store.getState().tempReducer.pausedScanner &&
    !getLockState().isLocked &&
    saver.idleState.value < 3 &&
    // Undefined right after a switch, when the new tool hasn't registered yet.
    registrations.get(tool)?.wantsCamera !== false;

  /** The model is a hundred megabytes, which a phone would rather give to the app in front. */
  function releaseWhenAway() {
    const registration = registrations.get(tool);
    if (!isAway() || session.state.isStarted || switcher.isDraining()) return;
    if (registration?.canReleaseModel() === false) return;
    releaseAllModels();
    update();
  }

  async function loadModel() {
    if (getModelSync()) return;
    try {
      await preloadModel();
    } catch (error) {
      recordErrorOnce(error);
      modelFailed = true;
    }
    update();
  }

  const switcher = createToolSwitcher<ToolName>({
    getTool: () => tool,
    isAllowed: () =>
      !isPhotoJobRunning &&
      ![...registrations.values()].some((registration) => registration.photoJobRunning()),
    setActiveToolSync: (to) => activeToolSync.set(TOOL_INDEX[to]),
    getRegistration: (of) => registrations.get(of),
    commit(to) {
      const { rect, radius } = home(to);
      viewfinder.beginMorph(rect, radius);
      viewfinder.strokeColor.set(VIEWFINDER_COLOR);
      isMorphing = true;
      activationGen = nextActivationGen();
      activationGenSync.set(activationGen);
      tool = to;
      modelFailed = false;
      update();
      morphTo(to);
    },
    resetBatterySaverTimer: saver.wake,
    // Scanner and centering tool share one detection model.
    swapModel: () => void loadModel(),
  });

  /** The new tool draws first: two frames, so that its own outline doesn't jump into the movement. */
  function morphTo(to: ToolName) {
    endMorph();
    let timer: ReturnType<typeof setTimeout> | undefined;
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        const { animatePolygon } = getScannerSettings();
        toolHighlight.set(to);
        viewfinder.endMorph(animatePolygon, to === 'centering' ? 1 : 0);
        timer = setTimeout(
          () => {
            isMorphing = false;
            update();
          },
          animatePolygon ? MORPH_MS : 0,
        );
      });
    });
    endMorph = () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }

  const operations = {
    activeToolSync,
    activationGenSync,
    toolHighlight,
    hashStoreRebuilding,
    zoom,
    zoomOffset,
    cameraLayout,
    cameraStartedRef,
    viewfinder,
    idleStateShared: saver.idleState,
    torchStrengthShared: torch.liveStrength,
    switchTool: switcher.switchTool,
    registerTool(of: ToolName, registration: CameraToolRegistration | null) {
      const known = registrations.get(of);
      if (!registration) registrations.delete(of);
      else if (known && isSameRegistration(known, registration)) return;
      else registrations.set(of, registration);
      if (known || registration) update();
    },
    highlightTool(to: ToolName) {
      if (registrations.has(to)) toolHighlight.set(to);
    },
    retryModelLoad() {
      if (switcher.isDraining()) return;
      modelFailed = false;
      update();
      void loadModel();
    },
    async ensureModel() {
      const asked = activationGen;
      await loadModel();
      return asked === activationGen ? getModelSync() : null;
    },
    isPreviewRunning: () => session.state.isStarted,
    retryLoad() {
      if (session.state.hasFailed) session.retry();
      operations.retryModelLoad();
    },
    pauseCamera(paused = !isPaused) {
      if (paused === isPaused) return;
      isPaused = paused;
      if (paused) torch.pause();
      else torch.resume();
      update();
    },
    setUseTorch: (on: boolean) => torch.set(on, isPaused),
    applyTorchStrengthLive: torch.applyLive,
    commitTorchStrength: torch.commit,
    focusCamera: (({ x, y }, kind, onSettled) => {
      if (!view) return false;
      const area = shownArea(view, zoom.value);
      const point = {
        x: (area.x + (x / view.clientWidth) * area.width) / view.videoWidth,
        y: (area.y + (y / view.clientHeight) * area.height) / view.videoHeight,
      };
      return focus.focus(point, kind, onSettled);
    }) as CameraHost['focusCamera'],
    resetCameraFocus: focus.reset,
    resetBatterySaverTimer: saver.wake,
    markDetection: saver.wake,
    setPhotoJobRunning: (isRunning: boolean) => void (isPhotoJobRunning = isRunning),
  };

  const loadError = () => {
    if (session.state.hasFailed) return i18n.t('components.scanner.cameraError');
    return modelFailed ? i18n.t('screens:scanner.errorLoadingModel') : null;
  };

  const readState = (): CameraHostState => {
    const { isStarted, isLoading, wasStarted } = session.state;
    return {
      value: {
        ...operations,
        tool,
        activationGen,
        morphing: isMorphing,
        model: getModelSync(),
        device: camera.device,
        hasPermission: hasPermission(),
        isActive,
        cameraStarted: isStarted,
        cameraLoading: isLoading && !modelFailed,
        focused: isFocused(),
        loadError: loadError(),
        paused: isPaused,
        useTorch: torch.isWanted,
        torchStrength: torch.strength,
        idleState: saver.idleState.value,
      },
      activeReg: registrations.get(tool),
      showTooltipModal: store.getState().cardScannerReducer.showTooltipModal,
      previewEverStarted: wasStarted,
    };
  };

  let state = readState();
  const changed = createSignal();
  let view: HTMLVideoElement | null = null;
  let isRunning = false;
  let wasFocused = false;
  let letSleep: (() => void) | undefined;
  const sleep = () => {
    letSleep?.();
    letSleep = undefined;
  };

  /** Settles what follows from everything else, and tells the screen if any of it has changed. */
  function update() {
    if (!isRunning) return;
    const wanted = wantsCamera();
    if (wanted !== isActive) {
      isActive = wanted;
      session.want(wanted);
    }
    const staysAwake = isActive || registrations.get(tool)?.keepAwake === true;
    if (staysAwake) letSleep ??= keepAwake();
    else sleep();
    hashDatabase.allowNotices(isFocused() && tool === 'scanner');
    const next = readState();
    const value = isEqual(next.value, state.value) ? state.value : next.value;
    if (isEqual({ ...next, value }, state)) return;
    state = { ...next, value };
    changed.emit();
  }

  function followFocus() {
    if (wasFocused !== isFocused()) {
      wasFocused = isFocused();
      torch.off();
      saver.wake();
      if (wasFocused) void loadModel();
      else releaseWhenAway();
    }
    followSound();
    askPermission();
    update();
  }

  function followSound() {
    if (isInFront && getScannerSettings().soundOnScan) initSound();
    else releaseSound();
  }

  /** Asks for access to the camera by itself only once; after that the user has to press a button. */
  function askPermission() {
    const { showTooltipModal } = store.getState().cardScannerReducer;
    if (hasAskedPermission || !isInFront || showTooltipModal || camera.permission !== 'prompt') return;
    hasAskedPermission = true;
    camera.requestPermission().catch(recordErrorOnce);
  }

  return {
    get state() {
      return state;
    },

    watch: changed.subscribe,

    /** Whether the camera screen is the one that the user sees. */
    setInFront(next: boolean) {
      isInFront = next;
      if (next && !isMorphing) toolHighlight.set(tool);
      followFocus();
    },

    showIn(element: HTMLVideoElement | null) {
      view = element;
      session.show(element);
    },

    /** While the camera screen is there. Returns a function that ends it, after which it may run again. */
    run(): () => void {
      isRunning = true;
      activeToolSync.set(TOOL_INDEX[tool]);
      let deviceId = camera.device?.id;
      const followDevice = () => {
        if (camera.device?.id !== deviceId) {
          zoom.set(1);
          zoomOffset.set(1);
        }
        deviceId = camera.device?.id;
        askPermission();
        update();
      };
      const followIdle = () => {
        if (saver.idleState.value === 3) torch.off();
        const frameRate = framesPerSecond(saver.idleState.value, getScannerSettings().highFps);
        void session.camera?.apply({ frameRate }).catch(() => {});
        update();
      };
      const stops = [
        hashDatabase.run(),
        store.subscribe(followFocus),
        subscribeLock(update),
        camera.watch(followDevice),
        saver.idleState.watch(followIdle),
        appState.watch(followFocus),
      ];
      const cancel = whenIdle(() => void loadModel(), 500);
      update();
      return () => {
        cancel();
        for (const stop of stops) stop();
        endMorph();
        isActive = false;
        session.want(false);
        sleep();
        releaseSound();
        activeToolSync.set(-1);
        isRunning = false;
      };
    },
  };
}

const isEqual = <Record extends object>(a: Record, b: Record): boolean =>
  (Object.keys(a) as (keyof Record)[]).every((key) => Object.is(a[key], b[key]));

/** A tool tells anew after each of its renders, mostly the same. */
const isSameRegistration = (a: CameraToolRegistration, b: CameraToolRegistration) =>
  isEqual({ viewfinderExtras: undefined, ...a }, { viewfinderExtras: undefined, ...b });
