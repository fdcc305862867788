import { useState } from 'react';
import { navigationRef } from '@app/navigation/navigationRef';
import { changesSent, performLogout } from '@app/services/auth/logout';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

const UNSENT = 'screens:settings.unsentBody';

/**
 * Signs out from what stands before the whole app. Notices may not show there: whatever is in the way is told by
 * `obstacle`, the key of a text. Changes that would be lost are such an obstacle once; the next try leaves without them.
 */
export function useSignOut() {
  const [isLeaving, setLeaving] = useState(false);
  const [obstacle, setObstacle] = useState<string>();

  async function leave() {
    if (obstacle !== UNSENT && !(await changesSent())) return setObstacle(UNSENT);
    setObstacle(undefined);
    if (!(await performLogout(store.dispatch, { tell: setObstacle }))) return;
    if (navigationRef.isReady()) navigationRef.reset({ index: 0, routes: [{ name: 'Tabs' }] });
  }

  function signOut() {
    setLeaving(true);
    leave()
      .catch((error) => {
        recordErrorOnce(error);
        setObstacle('screens:lockScreen.signOutFailed');
      })
      .finally(() => setLeaving(false));
  }

  return { isLeaving, obstacle, losesChanges: obstacle === UNSENT, signOut };
}
