import { useEffect, useRef, useState, type ComponentType } from 'react';
import { notify } from '@app/lib/notices';
import { noteOpenSheet } from '@app/lib/sheets/leave';
import type { SheetRequest, SheetRequestStore } from '@app/lib/sheets/sheetRequest';
import { recordErrorOnce } from '@app/utils/logs';

export interface HostedSheetProps<Payload> {
  /** Null while the sheet is closed, or on its way out. */
  request: SheetRequest<Payload> | null;
  /** To be called once the sheet is gone. */
  onClose: () => void;
}

/**
 * A sheet that stands once beside the tabs for all screens. Its script is fetched when somebody first asks for it, and
 * from then on the sheet stays, so that it can slide away after its request is gone. `prepare` fetches the script early.
 */
export function lazySheet<Payload extends { owner?: unknown }>(
  requests: Pick<SheetRequestStore<Payload>, 'useRequest' | 'get' | 'close'>,
  load: () => Promise<{ default: ComponentType<HostedSheetProps<Payload>> }>,
) {
  function SheetHost() {
    const request = requests.useRequest();
    const [Sheet, setSheet] = useState<ComponentType<HostedSheetProps<Payload>>>();
    const isAwaited = request !== null && !Sheet;
    useEffect(() => {
      if (!isAwaited) return;
      load().then(
        (loaded) => setSheet(() => loaded.default),
        (error) => {
          recordErrorOnce(error);
          requests.close();
          notify({ messageKey: 'screens:download.errors.network' }, 'error');
        },
      );
    }, [isAwaited]);

    /** The number of the request during which something was typed. */
    const typedIn = useRef(0);
    const seq = request?.seq;
    useEffect(() => {
      if (seq === undefined) return;
      return noteOpenSheet({ hasInput: () => typedIn.current === seq, close: () => requests.close() });
    }, [seq]);

    if (!Sheet) return null;
    // Another list may have asked for the sheet while it was still leaving.
    const close = () => request && requests.get()?.seq === request.seq && requests.close();
    return (
      <div style={{ display: 'contents' }} onInput={() => (typedIn.current = seq ?? 0)}>
        <Sheet request={request} onClose={close} />
      </div>
    );
  }
  // A failure is told when the sheet is opened, not while it is loaded ahead.
  return Object.assign(SheetHost, { prepare: () => void load().catch(() => {}) });
}
