/** How the import of an older account blocks the rest of the app. */
import type { V3ImportState } from '@app/store/slices/temp';

/** Whether the import's overlay covers the tabs. */
export const isV3ImportBlocking = (phase: V3ImportState['phase']): boolean =>
  phase === 'running' || phase === 'failed' || phase === 'offline';

/** Whether other prompts have to wait for the import, which may also bring a username. */
export const isV3ImportHoldingPrompts = ({ phase, pendingSummary, summaryOpen }: V3ImportState): boolean =>
  isV3ImportBlocking(phase) || pendingSummary !== null || summaryOpen;
