import type { BulkAnswer } from '@app/actions/commandTypes';
import type { NoticeKind } from '@app/lib/notices';

interface Copies {
  added: number;
  skipped: number;
}

export interface ScanAddOutcome {
  /** Null where the user has been told already. */
  key: string | null;
  params?: { added: number; total: number };
  kind: NoticeKind;
  long?: boolean;
  /** The cards are in the list. */
  done: boolean;
}

/** The notice after scanned cards were added to a list, or couldn't be. */
export function scanAddToast(answer: BulkAnswer, copies?: Copies, isSelection = false): ScanAddOutcome {
  const text = (key: string) => `components.collectionModalScanner.${key}`;
  const skipped = copies?.skipped ?? 0;
  if (answer === 'Refused') return { key: null, kind: 'info', done: false };
  if (answer !== 'Success')
    return skipped > 0
      ? { key: text('noneAdded'), kind: 'info', long: true, done: false }
      : { key: text('errorAddingToList'), kind: 'error', done: false };
  if (copies && skipped > 0) {
    const params = { added: copies.added, total: copies.added + skipped };
    return { key: text('addedSome'), params, kind: 'success', long: true, done: true };
  }
  return {
    key: isSelection ? 'toasts:collection.added' : text('addedAllToList'),
    kind: 'success',
    done: true,
  };
}
