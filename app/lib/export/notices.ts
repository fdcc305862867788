/** The notices after an export, whatever it was of. */
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';

/** `skipped` is the number of pictures that couldn't be read. */
export function tellExported(skipped = 0): void {
  if (skipped > 0) notify({ messageKey: 'toasts:export.partial', params: { count: skipped } });
  else notify({ messageKey: 'toasts:export.success' }, 'success');
}

export function tellNothingExported(skipped = 0): void {
  if (skipped > 0) notify({ messageKey: 'toasts:export.allFailed', params: { count: skipped } }, 'error');
  else notify({ messageKey: 'toasts:export.noData' });
}

export function tellExportFailed(error: unknown): void {
  recordErrorOnce(error);
  notify({ messageKey: 'toasts:export.failed' }, 'error');
}
