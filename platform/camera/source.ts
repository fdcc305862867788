/** Where the camera's picture comes from: the browser, or the drawn phone with what it holds before its lens. */
import { device } from '@platform/device';

/** What can be set while the camera runs. Anything a camera can't do is left out of its `abilities`. */
export interface CameraSettings {
  torch?: boolean;
  zoom?: number;
  /** Fractions of the whole picture; null gives focusing back to the camera. */
  focus?: { x: number; y: number } | null;
}

export interface CameraAbilities {
  torch: boolean;
  focus: boolean;
  zoom?: { min: number; max: number };
}

export interface CameraLine {
  readonly id: string;
  readonly stream: MediaStream;
  readonly abilities: CameraAbilities;
  apply(settings: CameraSettings): Promise<void>;
}

export interface CameraSource {
  /** Undefined where the browser doesn't tell before the camera is opened. */
  permission(): Promise<PermissionState | undefined>;
  hasCamera(): Promise<boolean>;
  /** Asks for the permission where it is still to be had. Fails as `getUserMedia` does. */
  open(framesPerSecond: number): Promise<CameraLine>;
}

export const cameraSource = (): CameraSource => device.facts.camera ?? browserCamera;

/** What the type library doesn't know yet. */
type Capabilities = MediaTrackCapabilities & {
  torch?: boolean;
  zoom?: { min: number; max: number };
  focusMode?: string[];
};

const browserCamera: CameraSource = {
  async permission() {
    try {
      return (await navigator.permissions.query({ name: 'camera' as PermissionName })).state;
    } catch {
      return undefined;
    }
  },

  async hasCamera() {
    const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
    return devices.some(({ kind }) => kind === 'videoinput');
  },

  async open(framesPerSecond) {
    // A desk's webcam looks at its user, so the way it looks is a wish. Scaled pictures would be cropped as well.
    const video = {
      facingMode: 'environment',
      width: { ideal: 1920 },
      height: { ideal: 1080 },
      frameRate: { ideal: framesPerSecond },
      resizeMode: 'none',
    };
    const stream = await navigator.mediaDevices.getUserMedia({ video });
    const track = stream.getVideoTracks()[0]!;
    const { deviceId = '', torch = false, zoom, focusMode = [] } = track.getCapabilities() as Capabilities;
    return {
      id: deviceId,
      stream,
      abilities: { torch, zoom, focus: focusMode.includes('single-shot') },
      apply: (settings) =>
        track.applyConstraints({ advanced: [constraintsFor(settings) as MediaTrackConstraintSet] }),
    };
  },
};

const constraintsFor = ({ focus, ...others }: CameraSettings) => ({
  ...others,
  ...(focus && { pointsOfInterest: [focus], focusMode: 'single-shot' }),
  ...(focus === null && { focusMode: 'continuous' }),
});
