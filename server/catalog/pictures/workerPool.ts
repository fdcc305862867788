// A pool of worker threads that draw pictures: drawing one takes as long as answering dozens of other requests.
import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { drawPicture, type Order } from './order.ts';

interface PendingPicture {
  resolve(picture: Uint8Array): void;
  reject(error: unknown): void;
}

interface Thread {
  worker: Worker;
  pending: Map<number, PendingPicture>;
}

/** The size of the pool. The server, its database and other programs need the remaining cores. */
const THREADS = Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)));

const threads: Thread[] = [];
let count = 0;

/**
 * Draws a picture. Tests run the TypeScript sources, which a worker thread can't load, and so draw on the main thread.
 */
export const draw: (order: Order) => Promise<Uint8Array> = import.meta.env.PROD ? drawOnThread : drawPicture;

function drawOnThread(order: Order): Promise<Uint8Array> {
  if (threads.length < THREADS) threads.push(startThread());
  const { worker, pending } = threads.reduce((one, other) =>
    other.pending.size < one.pending.size ? other : one,
  );
  const id = ++count;
  return new Promise((resolve, reject) => {
    pending.set(id, { resolve, reject });
    worker.postMessage({ id, order });
  });
}

function startThread(): Thread {
  // The build puts this file beside the server's own script.
  const worker = new Worker(new URL('./drawing.js', import.meta.url));
  const thread: Thread = { worker, pending: new Map() };
  worker.on('message', ({ id, picture, error }: { id: number; picture?: Uint8Array; error?: unknown }) => {
    const waiting = thread.pending.get(id);
    thread.pending.delete(id);
    if (picture) waiting?.resolve(picture);
    else waiting?.reject(error);
  });
  worker.on('error', (error) => {
    threads.splice(threads.indexOf(thread), 1);
    for (const { reject } of thread.pending.values()) reject(error);
  });
  // An idle worker must not keep the process from ending.
  worker.unref();
  return thread;
}
