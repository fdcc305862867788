/** Where the camera's picture comes from: the browser, or the drawn phone with what it holds before its lens. */
import { device } from '@platform/device';

/** What can be set while the camera runs. Anything a camera can't do is left out of its `abilities`. */
export interface CameraSettings {
  torch?: boolean;
  /** Within the camera's own limits; turns the torch on. */
  torchStrength?: number;
  frameRate?: number;
  /** Fractions of the whole picture; null gives focusing back to the camera. */
  focus?: { x: number; y: number } | null;
}

export interface CameraAbilities {
  torch: boolean;
  /** No browser offers it yet. */
  torchStrength?: { min: number; max: number };
  focus: boolean;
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
        // Each call replaces what the one before it asked for, except for what the lens and the lamp do.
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

/** A desk's webcam looks at its user, so the way it looks is only a wish. Scaled pictures would be cropped as well. */
const picture = (frameRate: number) => ({
  facingMode: 'environment',
  width: { ideal: 1920 },
  height: { ideal: 1080 },
  frameRate: { ideal: frameRate },
  resizeMode: 'none',
});
