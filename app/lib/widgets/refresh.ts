/*
 * Starts a redraw for each provider without waiting, so one that rejects is recorded while the
 * others go on.
 */
import { widgetHost } from '@platform/widgetHost';
import { recordErrorOnce } from '@app/utils/logs';
import { ANDROID_WIDGETS } from './records';

/** Redraws every widget in the background. */
export function refreshAllWidgets(): void {
  for (const provider of Object.values(ANDROID_WIDGETS)) widgetHost.redraw(provider).catch(recordErrorOnce);
}
