/** What the import of an older account means for the rest of the app. */
import type { V3ImportState } from '@app/store/slices/temp';

/** It stands before the tabs. */
export const isV3ImportBlocking = (phase: V3ImportState['phase']): boolean =>
  phase === 'running' || phase === 'failed' || phase === 'offline';

/** Nothing else should ask the user anything; a name may come along with the older data. */
export const isV3ImportHoldingPrompts = ({ phase, pendingSummary, summaryOpen }: V3ImportState): boolean =>
  isV3ImportBlocking(phase) || pendingSummary !== null || summaryOpen;
