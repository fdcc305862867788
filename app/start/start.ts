/**
 * From the first script to the first screen. The order matters: only the page that owns the stored data may read it
 * or change the app's files, and everything that screens and stores read at once must be here before they load.
 */
import { forgetHandedOver, loadKeyValues, loadLargeTexts } from '@platform/keyValue';
import { mark } from '@platform/marks';
import { keepAppOffline, takeNewVersion } from '@platform/offline';
import { ownData } from '@platform/ownership';
import { reports } from '@platform/reports';
import { cameBackInVain, restart, restartHere } from '@platform/restart';
import { prepareResident } from '@platform/sqlite';
import { widgetHost } from '@platform/widgetHost';
import { REPORTS_PATH } from '../config/reports';
import { USER_DB_NAME } from '../config/userData';
import { recordErrorOnce } from '../utils/logs';
import { prefetchTexts } from './language';
import { comeBackWhenStorageIsLost } from './lostStorage';
import { showStartError, startErrorOf } from './startErrors';

export async function start(): Promise<void> {
  mark('nativeLaunchStart', 0);
  mark('nativeLaunchEnd');
  reports.deliverTo(REPORTS_PATH);
  reports.onUncaught(recordErrorOnce);
  if (cameBackInVain) return showStartError('failed', { label: 'tryAgain', run: () => restartHere() });
  comeBackWhenStorageIsLost();
  // Both only preload. An error is ignored here, since loading the same again for the first screen fails and is
  // reported.
  import('./libraries').catch(() => {});
  prefetchTexts().catch(() => {});
  try {
    let alone = true;
    await ownData((takeOver) => {
      alone = false;
      forgetHandedOver();
      void showStartError('openElsewhere', { label: 'useHere', run: takeOver });
    });
    // Not after a takeover: the tab that owned the data may be reloading, and a new version would remove files that it
    // still needs.
    if (alone && (await takeNewVersion())) return restart();
    await Promise.all([loadKeyValues(), prepareResident(USER_DB_NAME)]);
    mark('runJsBundleStart');
    const { showApp } = await import('../shell/showApp');
    await showApp();
  } catch (error) {
    recordErrorOnce(error);
    void showStartError(startErrorOf(error), { label: 'tryAgain', run: restart });
    return;
  }
  widgetHost.register(async () => {
    await loadLargeTexts();
    return (await import('../widgets/task')).widgetTask;
  });
  keepAppOffline().catch(recordErrorOnce);
}
