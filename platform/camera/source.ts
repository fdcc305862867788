/** The source of the camera's picture: the browser's camera, or the one of the drawn phone. */
import { device } from '@platform/device';

/** Settings that can change while the camera runs. Anything that a camera can't do is missing in its `abilities`. */
export interface CameraSettings {
  torch?: boolean;
  /** The brightness of the torch, within the camera's limits; also turns the torch on. */
  torchStrength?: number;
  frameRate?: number;
  /** Fractions of the whole picture; null gives focusing back to the camera. */
  focus?: { x: number; y: number } | null;
}

interface CameraAbilities {
  torch: boolean;
  /** No browser offers it yet. */
  torchStrength?: { min: number; max: number };
  focus: boolean;
}

export interface CameraFeed {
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
  open(framesPerSecond: number): Promise<CameraFeed>;
}

export const cameraSource = (): CameraSource => device.facts.camera ?? browserCamera;

/** Capabilities that the type library doesn't know yet. */
type Capabilities = MediaTrackCapabilities & { torch?: boolean; focusMode?: string[] };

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
    const stream = await navigator.mediaDevices.getUserMedia({ video: picture(framesPerSecond) });
    const track = stream.getVideoTracks()[0]!;
    const { deviceId = '', torch = false, focusMode = [] } = track.getCapabilities() as Capabilities;
    return {
      id: deviceId,
      stream,
      abilities: { torch, focus: focusMode.includes('single-shot') },
      async apply({ frameRate, torch, focus }) {
        // Each call of `applyConstraints` replaces the constraints of the one before, except for torch and focus.
        if (frameRate) await track.applyConstraints(picture(frameRate));
        const lens = {
          ...(torch !== undefined && { torch }),
          ...(focus && { pointsOfInterest: [focus], focusMode: 'single-shot' }),
          ...(focus === null && { focusMode: 'continuous' }),
        };
        if (Object.keys(lens).length > 0)
          await track.applyConstraints({ advanced: [lens as MediaTrackConstraintSet] });
      },
    };
  },
};

/**
 * Prefers the back camera but accepts any, since a laptop's webcam faces its user. Scaled pictures would be cropped
 * too, hence `resizeMode`.
 */
const picture = (frameRate: number) => ({
  facingMode: 'environment',
  width: { ideal: 1920 },
  height: { ideal: 1080 },
  frameRate: { ideal: frameRate },
  resizeMode: 'none',
});
