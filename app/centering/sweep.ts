/** Clears away what saves and exports of earlier runs have left behind. Nothing is written before that is done. */
import { whenIdle } from '@platform/idle';
import { sweepOldExports } from '@app/lib/centering/export/run';
import { sweepOrphans } from '@app/lib/centering/storage';
import { recordErrorOnce } from '@app/utils/logs';

const WITHIN_MS = 2000;

let sweeping: Promise<void> | undefined;

/** Runs the cleanup when idle, and only once until the app is started anew. */
export const sweepOnce = (): Promise<void> =>
  (sweeping ??= new Promise((resolve) => {
    whenIdle(() => {
      void Promise.allSettled([sweepOrphans(), sweepOldExports()]).then((outcomes) => {
        for (const outcome of outcomes) if (outcome.status === 'rejected') recordErrorOnce(outcome.reason);
        resolve();
      });
    }, WITHIN_MS);
  }));
