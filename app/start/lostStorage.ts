/** Starts the app again when the browser has taken its storage away, at a moment that costs the user nothing. */
import { isFillingIn } from '@platform/keyboard';
import { comeBack, storageLoss } from '@platform/restart';
import { isSheetInUse } from '../lib/sheets/leave';
import { unsavedWork } from '../lib/unsavedWork';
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

/** What the user is entering can still be saved or given up: the collection takes it, and so does the next page. */
function comeBackUnlessBusy() {
  const hasWork = [...unsavedWork].some((isUnsaved) => isUnsaved());
  if (hasWork || isSheetInUse() || isFillingIn()) setTimeout(comeBackUnlessBusy, LOOK_EVERY_MS);
  else void comeBack();
}
