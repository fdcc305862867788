/**
 * The queue of writes to the backend: one at a time, in the order in which the user made them, so that two changes of the
 * same thing can't race.
 */
import { getGeneration, OfflineWriteError, StaleWriteError } from './pending';

let tail: Promise<unknown> = Promise.resolve();
let isOffline = () => false;

export function setOfflineProbe(probe: () => boolean): void {
  isOffline = probe;
}

/** The job starts when its turn comes. It is refused if its user has signed out or the network is gone by then. */
export function enqueueWrite<Answer>(generation: number, job: () => Promise<Answer>): Promise<Answer> {
  const result = tail.then(() => {
    if (generation !== getGeneration()) throw new StaleWriteError();
    if (isOffline()) throw new OfflineWriteError();
    return job();
  });
  tail = result.catch(() => {});
  return result;
}
