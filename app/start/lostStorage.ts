/** Starts the app again when the browser has taken its storage away, at a moment that costs the user nothing. */
import { isFillingIn } from '@platform/keyboard';
import { comeBack, storageLoss } from '@platform/restart';
import { isSheetInUse } from '../lib/sheets/leave';
import { recordErrorOnce } from '../utils/logs';

const LOOK_EVERY_MS = 500;

export function comeBackWhenStorageIsLost(): void {
  let isComing = false;
  storageLoss.subscribe((error) => {
    recordErrorOnce(error);
    if (isComing) return;
    isComing = true;
    comeBackUnlessBusy();
  });
}

/** What the user is typing can still be saved or given up: the collection takes it, and so does the next page. */
function comeBackUnlessBusy() {
  if (isSheetInUse() || isFillingIn()) setTimeout(comeBackUnlessBusy, LOOK_EVERY_MS);
  else void comeBack();
}
