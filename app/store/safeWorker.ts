import { call } from 'redux-saga/effects';
import type { SagaIterator } from 'redux-saga';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';

/** For a failure that the user has to know of. The message is a text, not a key. */
export function toastAndRecord(error: unknown, message = i18n.t('errors.generic')): void {
  notify(message, 'error');
  recordErrorOnce(error);
}

export type Worker<Action extends { type: string } = never> = (action: Action) => SagaIterator | void;

/** The worker, with its failure told to the user instead of ending every other worker as well. */
export const safeWorker = <Action extends { type: string }>(worker: Worker<Action>) =>
  function* (action: Action): SagaIterator {
    try {
      yield call(worker, action);
    } catch (error) {
      toastAndRecord(error);
    }
  };
