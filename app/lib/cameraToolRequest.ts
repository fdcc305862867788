/** Any screen may ask for one of the camera's tools. The wish waits until the camera's screen is there to fulfil it. */
import { createSignal } from '@platform/signal';
import type { ToolName } from '@app/components/camera/CameraHostContext';

let pending: ToolName | null = null;
const requested = createSignal();

/** A newer wish takes the place of an older one. */
export function requestCameraTool(tool: ToolName): void {
  pending = tool;
  requested.emit();
}

/** `apply` answers whether the wish is fulfilled; this, whether one still waits. */
export function applyCameraToolRequest(apply: (tool: ToolName) => boolean): boolean {
  const wanted = pending;
  if (wanted === null) return false;
  if (apply(wanted) && pending === wanted) pending = null;
  return pending !== null;
}

export const subscribeCameraToolRequest = requested.subscribe;
