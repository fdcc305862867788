/**
 * The queue of writes to the backend: one at a time, in the order in which the user made them, so that two changes of the
 * same thing can't race.
 */
import { store } from '../handle';
import { getGeneration, OfflineWriteError, StaleWriteError } from './pending';

let tail: Promise<unknown> = Promise.resolve();

/** For a change that the user makes now: refused while the app is offline. Once accepted, it waits for the network. */
export const enqueueNewWrite = <Answer>(generation: number, job: () => Promise<Answer>): Promise<Answer> =>
  store.getState().tempReducer.offline
    ? Promise.reject(new OfflineWriteError())
    : enqueueWrite(generation, job);

/** The job starts when its turn comes, unless its user has signed out by then. */
export function enqueueWrite<Answer>(generation: number, job: () => Promise<Answer>): Promise<Answer> {
  const result = tail.then(() => {
    if (generation !== getGeneration()) throw new StaleWriteError();
    return job();
  });
  tail = result.catch(() => {});
  return result;
}
