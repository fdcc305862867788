import { notify, setBackgroundNotice } from '@app/lib/notices';

const MIN_UPDATING_MS = 1000;
const UPDATING_MAX_MS = 60_000;

/** The run whose notice is shown. A later run takes it over from an earlier one. */
let showing: object | null = null;

interface CatalogNoticeReporter {
  start(): void;
  /** `applied` says whether there is anything new to see. */
  end(applied: boolean): void;
  /** Tells the user that the device is full, once for all jobs of the run. */
  noSpace(): void;
}

/** Tells the user of one run: that the catalogue is being updated, long enough to be read, and that it was. */
export function createCatalogNoticeReporter(): CatalogNoticeReporter {
  const me = {};
  let startedAt: number | undefined;
  let isFull = false;

  const clear = () => {
    if (showing !== me) return false;
    showing = null;
    setBackgroundNotice(null);
    return true;
  };

  return {
    start() {
      if (startedAt !== undefined) return;
      startedAt = Date.now();
      showing = me;
      setBackgroundNotice({ messageKey: 'toasts:catalog.updating' });
      setTimeout(clear, UPDATING_MAX_MS);
    },
    end(applied) {
      if (startedAt === undefined) return;
      const left = Math.max(0, startedAt + MIN_UPDATING_MS - Date.now());
      setTimeout(() => {
        if (clear() && applied && !isFull) notify({ messageKey: 'toasts:catalog.updated' }, 'success');
      }, left);
    },
    noSpace() {
      if (!isFull) notify({ messageKey: 'toasts:catalog.noSpace' }, 'error');
      isFull = true;
    },
  };
}
