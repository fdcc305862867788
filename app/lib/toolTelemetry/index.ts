/** How the camera tools are used, in counts, so that their makers see where they fail. */
export type * from './facts';
export { addTiming, emptyTiming } from './histograms';
export { flushToolTelemetry, startToolTelemetry } from './queue';
export {
  beginSession,
  endSession,
  liveTool,
  setTimeState,
  track,
  updateMeta,
  type TimeState,
} from './session';
export { delegateOf, useToolSession } from './useToolSession';
