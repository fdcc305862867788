/**
 * The page that the phone keeps while the app is closed: it draws widgets and lets their user set them up, with what is
 * stored and nothing of the app's state. It goes away when the app opens.
 */
import { loadKeyValues, loadLargeTexts } from '@platform/keyValue';
import { ownData } from '@platform/ownership';
import { reports } from '@platform/reports';
import '@platform/safeArea';
import { widgetHost } from '@platform/widgetHost';
import { REPORTS_PATH } from '../config/reports';
import { recordErrorOnce } from '../utils/logs';

async function start() {
  reports.deliverTo(REPORTS_PATH);
  reports.onUncaught(recordErrorOnce);
  try {
    // Where the app is open in another tab, that one has the data, and the widgets stay as they are.
    await ownData(() => {});
    await loadKeyValues();
    await loadLargeTexts();
    widgetHost.register(async () => (await import('./task')).widgetTask);
  } catch (error) {
    recordErrorOnce(error);
  }
}

void start();
