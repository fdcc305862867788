/**
 * The running camera: opened while it is wanted and its view is there, closed when either ends. What goes wrong is tried
 * once more in silence, if it may pass, and else shown until the user tries again.
 */
import { camera, CameraTakenError, followFrames, type CameraFrame, type OpenCamera } from '@platform/camera';
import { reports } from '@platform/reports';
import { recordErrorOnce } from '@app/utils/logs';

const RESTART_AFTER_MS = 300;
/** Reported once, as a device that keeps losing its camera. */
const CHRONIC_RESTARTS = 3;

export interface SessionState {
  /** The camera delivers pictures. */
  readonly isStarted: boolean;
  /** The camera has delivered pictures since it was last opened anew. */
  readonly wasStarted: boolean;
  readonly isLoading: boolean;
  readonly hasFailed: boolean;
}

interface Listeners {
  framesPerSecond(): number;
  zoom(): number;
  onFrame(frame: CameraFrame): void;
  onStarted(): void;
  onStopped(): void;
  onChange(): void;
}

const FIRST: SessionState = { isStarted: false, wasStarted: false, isLoading: true, hasFailed: false };

export function createCameraSession(listeners: Listeners) {
  let state = FIRST;
  let isWanted = false;
  let view: HTMLVideoElement | null = null;
  /** True as soon as the camera is asked for, before it has answered. */
  let isOpen = false;
  let open: OpenCamera | undefined;
  /** Whatever began under another number is out of date. */
  let instance = 0;
  let stopFrames = () => {};
  let restarts = 0;
  let isRestarting = false;
  let restart: ReturnType<typeof setTimeout> | undefined;

  function change(changes: Partial<SessionState>) {
    state = { ...state, ...changes };
    listeners.onChange();
  }

  function close() {
    if (!isOpen) return;
    isOpen = false;
    instance++;
    stopFrames();
    open?.close();
    open = undefined;
    if (view) view.srcObject = null;
    if (!state.isStarted) return;
    change({ isStarted: false });
    listeners.onStopped();
  }

  async function start(on: HTMLVideoElement) {
    const own = ++instance;
    isOpen = true;
    try {
      const opened = await camera.open(listeners.framesPerSecond());
      if (own !== instance) return opened.close();
      open = opened;
      for (const track of opened.stream.getTracks())
        track.addEventListener('ended', () => own === instance && fail(new CameraTakenError()));
      on.srcObject = opened.stream;
      stopFrames = followFrames(on, listeners.zoom, (frame) => {
        if (!state.isStarted) begin();
        listeners.onFrame(frame);
      });
      await on.play();
    } catch (error) {
      if (own === instance) fail(error);
    }
  }

  function begin() {
    isRestarting = false;
    change({ isStarted: true, wasStarted: true, isLoading: false });
    listeners.onStarted();
  }

  function fail(error: unknown) {
    close();
    // The user has just said no, or there is none: the screen says so instead of the camera.
    if (camera.permission === 'denied' || !camera.device) return change({ isLoading: false });
    if (error instanceof CameraTakenError && !isRestarting) return restartSilently();
    reports.log(`[Camera] Camera error: ${(error as Error).message}`);
    // A device may forbid its camera altogether.
    if ((error as Error).name !== 'SecurityError') recordErrorOnce(error);
    change({ isLoading: false, hasFailed: true });
  }

  function restartSilently() {
    isRestarting = true;
    restarts++;
    if (restarts === CHRONIC_RESTARTS)
      recordErrorOnce(
        new Error('[Camera] chronic stream-config failures: 3+ silent session restarts this session'),
      );
    change(FIRST);
    clearTimeout(restart);
    restart = setTimeout(() => {
      restart = undefined;
      follow();
    }, RESTART_AFTER_MS);
    reports.log('[Camera] stream-config failure — restarting camera session (one-shot retry)');
  }

  function follow() {
    const runs = isWanted && view !== null && !state.hasFailed && restart === undefined;
    if (runs && !isOpen) void start(view!);
    else if (!runs) close();
  }

  return {
    get state() {
      return state;
    },
    /** The open camera, whose picture runs or is about to. */
    get camera() {
      return open;
    },
    want(wanted: boolean) {
      isWanted = wanted;
      follow();
    },
    show(on: HTMLVideoElement | null) {
      if (on !== view) close();
      view = on;
      follow();
    },
    retry() {
      clearTimeout(restart);
      restart = undefined;
      close();
      change(FIRST);
      follow();
    },
  };
}
