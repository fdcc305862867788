import { useState } from 'react';
import { navigationRef } from '@app/navigation/navigationRef';
import { changesSent, performLogout } from '@app/services/auth/logout';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

const UNSENT = 'screens:settings.unsentBody';

/**
 * Signs out from an overlay that covers the whole app, where notices may not show. `obstacle` is the key of the text
 * that says why signing out has failed. Changes that would be lost are such an obstacle once; the next try signs out
 * without them.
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
