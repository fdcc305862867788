/** The page's side of the worker that writes files. It starts with the first job. */
import type { Order } from './messages';

interface Started {
  worker: Worker;
  /** Rejects when the worker's script can't be loaded. */
  failure: Promise<never>;
}

let started: Started | undefined;

function start(): Started {
  const worker = new Worker(new URL('./download.worker.ts', import.meta.url), { type: 'module' });
  const failure = new Promise<never>((_, reject) => {
    worker.onerror = () => {
      started = undefined;
      reject(new Error('The files’ worker could not be started'));
    };
  });
  failure.catch(() => {});
  return { worker, failure };
}

/** Gives the worker a job. Its messages come through the port, unless the script can't be loaded. */
export function begin(order: Order): { port: MessagePort; failure: Promise<never> } {
  started ??= start();
  const { port1, port2 } = new MessageChannel();
  started.worker.postMessage(order, [port2]);
  return { port: port1, failure: started.failure };
}
