/** Lets any screen ask for one of the camera's tools. The request waits until the camera's screen can switch to it. */
import { createSignal } from '@platform/signal';
import type { ToolName } from '@app/components/camera/CameraHostContext';

let pending: ToolName | null = null;
const requested = createSignal();

/** A newer request replaces an older one. */
export function requestCameraTool(tool: ToolName): void {
  pending = tool;
  requested.emit();
}

/** `apply` returns whether it has switched to the tool. Returns whether a request is still pending. */
export function applyCameraToolRequest(apply: (tool: ToolName) => boolean): boolean {
  const wanted = pending;
  if (wanted === null) return false;
  if (apply(wanted) && pending === wanted) pending = null;
  return pending !== null;
}

export const subscribeCameraToolRequest = requested.subscribe;
