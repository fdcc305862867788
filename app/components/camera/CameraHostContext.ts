/** The one camera as its two tools see it: the scanner and the centering tool share it, and one of them has it. */
import { createContext, use, useLayoutEffect, type ReactNode } from 'react';
import type { CameraDevice, CameraFrame } from '@platform/camera';
import type { CameraModel } from '@app/lib/cameraModel';
import type { LiveValue } from '@app/utils/liveValue';
import type { ViewfinderController } from './Viewfinder';

export type ToolName = 'scanner' | 'centering';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** 0 is awake; 1 and 2 look at fewer frames; at 3 the camera rests until somebody touches the screen. */
export type IdleState = 0 | 1 | 2 | 3;

/** A tap may try what the camera's own attempts have given up. */
export type FocusKind = 'auto' | 'tap' | 'refocus';

export interface CameraHost {
  readonly tool: ToolName;
  /** Another number for each time that a tool gets the camera. */
  readonly activationGen: number;
  /** The tool's place in `TOOL_INDEX`, or -1 once the camera screen is gone. Changes before anything else does. */
  readonly activeToolSync: LiveValue<number>;
  readonly activationGenSync: LiveValue<number>;
  /** False: not now, and nothing has changed. */
  switchTool(tool: ToolName): boolean;
  /** Without a registration the tool withdraws. */
  registerTool(tool: ToolName, registration: CameraToolRegistration | null): void;
  readonly toolHighlight: LiveValue<ToolName>;
  highlightTool(tool: ToolName): void;
  /** The viewfinder is on its way to the other tool's shape. */
  readonly morphing: boolean;

  readonly model: CameraModel | null;
  retryModelLoad(): void;
  /** Null when the camera has gone to the other tool meanwhile. */
  ensureModel(): Promise<CameraModel | null>;

  /** Null where there is no camera at all. */
  readonly device: CameraDevice | null;
  readonly hasPermission: boolean;
  /** The camera is to run. */
  readonly isActive: boolean;
  /** The camera delivers pictures. */
  readonly cameraStarted: boolean;
  readonly cameraStartedRef: { readonly current: boolean };
  readonly cameraLoading: boolean;
  isPreviewRunning(): boolean;
  /** The screen is in front, and the app too. */
  readonly focused: boolean;
  readonly loadError: string | null;
  retryLoad(): void;
  readonly paused: boolean;
  /** Without a value it turns the other way. */
  pauseCamera(paused?: boolean): void;
  /** The camera's view as it is laid out. */
  readonly cameraLayout: LiveValue<Size>;

  readonly zoom: LiveValue<number>;
  readonly zoomOffset: LiveValue<number>;
  readonly useTorch: boolean;
  setUseTorch(on: boolean): void;
  /** From 0 to 1. */
  readonly torchStrength: number;
  readonly torchStrengthShared: LiveValue<number>;
  applyTorchStrengthLive(strength: number): void;
  commitTorchStrength(strength: number): void;
  /** False: not possible now. The point lies in the camera's view, in its own pixels. */
  focusCamera(
    point: { x: number; y: number },
    kind?: FocusKind,
    onSettled?: (inFocus: boolean) => void,
  ): boolean;
  resetCameraFocus(): void;

  readonly idleState: IdleState;
  readonly idleStateShared: LiveValue<IdleState>;
  resetBatterySaverTimer(): void;
  /** A card is in view. */
  markDetection(): void;

  /** The scanner's cards are being exchanged: nothing can be matched for a moment. */
  readonly hashStoreRebuilding: LiveValue<boolean>;
  readonly viewfinder: ViewfinderController;
  /** While a tool works on a picked photo it keeps the camera. */
  setPhotoJobRunning(isRunning: boolean): void;
}

/** A tool's side of the camera: the frames and events that it receives, and what the host may ask it. */
export interface CameraToolRegistration {
  /** Called for every frame of the preview while the tool has the camera. */
  readonly onFrame: (frame: CameraFrame) => void;
  readonly wantsCamera: boolean;
  readonly frameInFlight: () => boolean;
  readonly photoJobRunning: () => boolean;
  readonly canReleaseModel: () => boolean;
  /** The other tool is getting the camera. */
  readonly onDeactivate: () => void;
  readonly viewfinderVisible: boolean;
  /** Drawn inside the viewfinder. */
  readonly viewfinderExtras?: ReactNode;
  /** Keeps the screen on even while the camera rests. */
  readonly keepAwake: boolean;
}

export const CameraHostContext = createContext<CameraHost | null>(null);

export function useCameraHostContext(): CameraHost {
  const host = use(CameraHostContext);
  if (!host) throw new Error('useCameraHostContext outside the camera screen');
  return host;
}

/** Tells the host after every render; it sees by itself whether anything has changed. */
export function useRegisterCameraTool(tool: ToolName, registration: CameraToolRegistration): void {
  const { registerTool } = useCameraHostContext();
  useLayoutEffect(() => registerTool(tool, registration));
  useLayoutEffect(() => () => registerTool(tool, null), [tool, registerTool]);
}
