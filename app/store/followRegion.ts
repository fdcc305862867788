import { updateSetting } from '@app/actions/scannerActions';
import { followChanges } from './follow';
import { store } from './handle';

/**
 * The scanner's set belongs to one region: with another one it would find nothing. Not a worker, since the region can be
 * changed on the first screen, before those have come.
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
