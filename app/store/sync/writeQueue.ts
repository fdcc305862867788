/**
 * The queue of writes to the backend: one at a time, in the order in which the user made them, so that two changes of the
 * same thing can't race.
 */
// The calls themselves come with the workers, after the first screen.
import { toUserDataError } from '@app/services/userData/errors';
import { getGeneration, OfflineWriteError, StaleWriteError } from './pending';

let tail: Promise<unknown> = Promise.resolve();
let isOffline = () => false;

let lastTicket = 0;
/**
 * The last write without an answer. Those that were waiting behind it fail with its error, instead of each timing out
 * in turn.
 */
let unanswered: { until: number; error: unknown } = { until: 0, error: undefined };

export function setOfflineProbe(probe: () => boolean): void {
  isOffline = probe;
}

/** The job starts when its turn comes. It is refused if its user has signed out or the network is gone by then. */
export function enqueueWrite<Answer>(generation: number, job: () => Promise<Answer>): Promise<Answer> {
  const ticket = ++lastTicket;
  return enqueueRetryingWrite(generation, async () => {
    if (isOffline()) throw new OfflineWriteError();
    if (ticket <= unanswered.until) throw unanswered.error;
    try {
      return await job();
    } catch (error) {
      if (['network', 'timeout'].includes(toUserDataError(error).kind))
        unanswered = { until: lastTicket, error };
      throw error;
    }
  });
}

/** For a job that retries by itself until it reaches the backend, and so isn't refused while the app is offline. */
export function enqueueRetryingWrite<Answer>(
  generation: number,
  job: () => Promise<Answer>,
): Promise<Answer> {
  const result = tail.then(() => {
    if (generation !== getGeneration()) throw new StaleWriteError();
    return job();
  });
  tail = result.catch(() => {});
  return result;
}
