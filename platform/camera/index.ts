/**
 * The phone's camera: who may use it, what it can do, and its running picture. One is open at a time; the picture goes
 * into a video element of the screen, and `followFrames` hands out what the user sees there.
 */
import { device, observeDevice } from '@platform/device';
import { cameraSource, type CameraFeed } from './source';

export { followFrames, shownArea, type CameraFrame } from './frames';
export type { CameraFeed, CameraSettings, CameraSource } from './source';

export interface CameraDevice {
  /** Empty until the camera has been opened once. */
  readonly id: string;
  readonly minZoom: number;
  /** Enlarging the picture costs sharpness, and beyond this it no longer helps. */
  readonly maxZoom: number;
  readonly hasTorch: boolean;
  readonly torchStrengths: { readonly min: number; readonly max: number } | null;
  readonly supportsFocusMetering: boolean;
}

type CameraPermission = PermissionState | 'unknown';

const UNOPENED: CameraDevice = {
  id: '',
  minZoom: 1,
  maxZoom: 4,
  hasTorch: false,
  torchStrengths: null,
  supportsFocusMetering: false,
};

let permission: CameraPermission = 'unknown';
/** Null when the device has no camera. */
let found: CameraDevice | null = UNOPENED;
let tell = () => {};

async function lookAgain() {
  const source = cameraSource();
  const [state, hasCamera] = await Promise.all([source.permission(), source.hasCamera()]);
  if (source !== cameraSource()) return;
  // Where the browser doesn't tell the permission, the last attempt to open the camera has shown it.
  if (state) permission = state;
  found = hasCamera ? (found ?? UNOPENED) : null;
  tell();
}

const follow = (changed: () => void) => {
  tell = changed;
  const look = () => void lookAgain().catch(reportError);
  look();
  navigator.mediaDevices?.addEventListener('devicechange', look);
  navigator.permissions?.query({ name: 'camera' as PermissionName }).then(
    (status) => status.addEventListener('change', look),
    () => {},
  );
  device.watch(look);
};

const known = observeDevice<readonly [CameraPermission, CameraDevice | null]>(
  (before) => (before?.[0] === permission && before[1] === found ? before : [permission, found]),
  follow,
);

export const camera = {
  get permission() {
    return known.value[0];
  },

  /** Null when there is no camera. */
  get device() {
    return known.value[1];
  },

  /** Calls the watcher when the permission or the device has become another; returns an unsubscribe function. */
  watch: known.watch,

  /** Asks the user, where that is still possible. */
  async requestPermission(): Promise<CameraPermission> {
    try {
      end(await open(30));
    } catch (error) {
      if (!isRefusal(error)) throw error;
    }
    return permission;
  },

  /** Fails when the camera can't be had: refused, gone, or in another app's hands. */
  open,
};

export interface OpenCamera extends Pick<CameraFeed, 'stream' | 'apply'> {
  readonly device: CameraDevice;
  close(): void;
}

async function open(framesPerSecond: number): Promise<OpenCamera> {
  try {
    const line = await cameraSource().open(framesPerSecond);
    const { torch, torchStrength, focus } = line.abilities;
    permission = 'granted';
    found = {
      ...UNOPENED,
      id: line.id,
      hasTorch: torch,
      torchStrengths: torchStrength ?? null,
      supportsFocusMetering: focus,
    };
    tell();
    return { device: found, stream: line.stream, apply: line.apply, close: () => end(line) };
  } catch (error) {
    if (isRefusal(error)) permission = 'denied';
    if ((error as Error).name === 'NotFoundError') found = null;
    tell();
    throw TROUBLES.has((error as Error).name) ? new CameraTakenError(error) : error;
  }
}

/** Another app is using the camera, or has not yet released it. A retry a moment later may succeed. */
export class CameraTakenError extends Error {
  override name = 'CameraTakenError';
  constructor(cause?: unknown) {
    super('The camera is in use', { cause });
  }
}

const TROUBLES = new Set(['NotReadableError', 'AbortError']);

const isRefusal = (error: unknown) => (error as Error).name === 'NotAllowedError';

function end({ stream }: Pick<CameraFeed, 'stream'>) {
  for (const track of stream.getTracks()) track.stop();
}
