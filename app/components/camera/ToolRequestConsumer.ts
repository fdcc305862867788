import { useEffect } from 'react';
import { applyCameraToolRequest, subscribeCameraToolRequest } from '@app/lib/cameraToolRequest';
import { TOOL_INDEX } from './activationGen';
import { useCameraHostContext } from './CameraHostContext';

/** While the camera is busy it refuses another tool. */
const TRY_AGAIN_MS = 100;

/** Gives the camera to the tool that another screen has asked for. Draws nothing. */
export function ToolRequestConsumer() {
  const { focused, activeToolSync, switchTool } = useCameraHostContext();
  useEffect(() => {
    if (!focused) return;
    let again: ReturnType<typeof setTimeout> | undefined;
    const apply = () => {
      clearTimeout(again);
      const isWaiting = applyCameraToolRequest(
        (tool) => activeToolSync.value === TOOL_INDEX[tool] || switchTool(tool),
      );
      if (isWaiting) again = setTimeout(apply, TRY_AGAIN_MS);
    };
    apply();
    const stop = subscribeCameraToolRequest(apply);
    return () => {
      clearTimeout(again);
      stop();
    };
  }, [focused, activeToolSync, switchTool]);
  return null;
}
