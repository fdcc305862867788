import { updateSetting } from '@app/actions/scannerActions';
import { followChanges } from './follow';
import { store } from './handle';

/**
 * Clears the set that the scanner is limited to when the region changes: it would find nothing in another region. This
 * is no worker, since the region can be changed on the first screen, before the workers have loaded.
 */
export function followRegion(): void {
  followChanges(
    ({ listReducer }) => listReducer.region,
    () => {
      if (store.getState().cardScannerReducer.settings.filterSet)
        store.dispatch(updateSetting('filterSet', ''));
    },
  );
}
