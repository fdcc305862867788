/** How the camera tools are used, in counts, so that their makers see where they fail. */
import type { TelemetryFact } from './facts';

export type * from './facts';
export { addTiming, emptyTiming } from './histograms';

/** Facts count only while a session is live. */
export function track(fact: TelemetryFact, at = Date.now()): void {
  void fact;
  void at;
}
