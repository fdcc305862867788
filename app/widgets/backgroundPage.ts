/**
 * The script of `widgets.html`, the page that the phone keeps while the app is closed. It draws widgets and lets the
 * user set them up, from stored values alone and without the app's state. The phone drops it when the app opens.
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
    // This waits for as long as the app is open in another tab: that one owns the data, and the widgets stay as they
    // are.
    await ownData(() => {});
    await loadKeyValues();
    await loadLargeTexts();
    widgetHost.register(async () => (await import('./task')).widgetTask);
  } catch (error) {
    recordErrorOnce(error);
  }
}

void start();
