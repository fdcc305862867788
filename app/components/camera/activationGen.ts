/**
 * Frames take a while, and the camera may have gone to the other tool before their results arrive. So each time that a
 * tool gets the camera has a number, which its results carry.
 */
import type { CameraHost, ToolName } from './CameraHostContext';

export const TOOL_INDEX = { scanner: 0, centering: 1 } as const;

const counter = () => {
  let last = 0;
  return () => ++last;
};

export const nextActivationGen = counter();

/** Makes the centering tool begin its capture anew. */
export const nextCenteringRescanNonce = counter();

/** Whether a result still belongs to the tool that has the camera. */
export const isCurrentActivationEvent = (
  eventGen: number,
  tool: ToolName,
  { activationGenSync, activeToolSync }: Pick<CameraHost, 'activationGenSync' | 'activeToolSync'>,
): boolean => eventGen === activationGenSync.value && activeToolSync.value === TOOL_INDEX[tool];
