import { createContext, useContext, useRef, useState } from 'react';
import type { BulkCallback } from '@app/actions/collectionActions';
import { useBulkSelectActions } from '@app/lib/bulkSelect';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { tellDone } from '@app/lib/notices/tellDone';

interface BulkTask {
  /** In the order in which the cards were selected. */
  ids: readonly string[];
  isWaiting: boolean;
  /** Sends a command, unless another still waits for its answer. One that is silent doesn't tell of its success. */
  run: (send: (answer: BulkCallback) => void, isSilent?: boolean) => void;
}

const BulkTaskContext = createContext<BulkTask>({ ids: [], isWaiting: false, run() {} });

export const BulkTaskProvider = BulkTaskContext.Provider;
export const useTask = () => useContext(BulkTaskContext);

/**
 * Runs one command at a time for the selected cards. Success ends the selection, while a refusal leaves all as it is.
 */
export function useBulkTask(onDone: () => void): BulkTask {
  const selection = useBulkSelectActions();
  const [ids] = useState(selection.getSelectedIds);
  const [isWaiting, setWaiting] = useState(false);
  const isBusy = useRef(false);
  return {
    ids,
    isWaiting,
    run(send, isSilent) {
      if (isBusy.current || !onlineOrRefuse()) return;
      isBusy.current = true;
      setWaiting(true);
      send((answer) => {
        isBusy.current = false;
        setWaiting(false);
        if (answer === 'Error') notify({ messageKey: 'toasts:collection.errorUpdatingList' }, 'error');
        if (answer !== 'Success') return;
        selection.clearSelection();
        onDone();
        if (isSilent) tellDone();
      });
    },
  };
}
