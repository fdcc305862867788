/**
 * The way of every change to the backend: one at a time, in the order in which the user made them. So a later change of
 * the same thing never overtakes an earlier one.
 */
import { getGeneration, OfflineWriteError, StaleWriteError } from './pending';

let tail: Promise<unknown> = Promise.resolve();
let isOffline = () => false;

export function setOfflineProbe(probe: () => boolean): void {
  isOffline = probe;
}

/** The job is asked for only when its turn has come, and refused if its user has left or the network has gone by then. */
export function enqueueWrite<Answer>(generation: number, job: () => Promise<Answer>): Promise<Answer> {
  const result = tail.then(() => {
    if (generation !== getGeneration()) throw new StaleWriteError();
    if (isOffline()) throw new OfflineWriteError();
    return job();
  });
  tail = result.catch(() => {});
  return result;
}
