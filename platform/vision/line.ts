/** The page's line to the worker. It begins with the first order, and anew after the worker has failed. */
import type { Answer, Order } from './messages';
import type { Tasks } from './tasks';

type Result<Name extends keyof Tasks> = Awaited<ReturnType<Tasks[Name]>>;

/** The worker has gone silent: the browser may have ended it for the memory that it took. */
const SILENCE_MS = 20_000;

interface Waiting {
  resolve(result: unknown): void;
  reject(error: unknown): void;
}

let worker: Worker | undefined;
let number = 0;
const waiting = new Map<number, Waiting>();
let onStart = () => {};

/** What a new worker has to be told before anything else. */
export function tellNewWorkers(tell: () => void): void {
  onStart = tell;
}

export function order<Name extends keyof Tasks>(
  task: Name,
  values: Parameters<Tasks[Name]>,
  transfer: Transferable[] = [],
): Promise<Result<Name>> {
  if (!worker) {
    worker = start();
    onStart();
  }
  const line = worker;
  return new Promise<Result<Name>>((resolve, reject) => {
    const own = ++number;
    const silence = setTimeout(() => end(line, new Error('The camera worker does not answer')), SILENCE_MS);
    const settle =
      <Value>(settled: (value: Value) => void) =>
      (value: Value) => {
        clearTimeout(silence);
        waiting.delete(own);
        settled(value);
      };
    waiting.set(own, { resolve: settle(resolve as (result: unknown) => void), reject: settle(reject) });
    line.postMessage({ number: own, task, with: values } as Order, transfer);
  });
}

/** Gives its memory back. What it was still to answer fails. */
export function endWorker(): void {
  if (worker) end(worker, new Error('The camera worker was ended'));
}

function start(): Worker {
  const started = new Worker(new URL('./vision.worker.ts', import.meta.url), { type: 'module' });
  started.onmessage = ({ data }: MessageEvent<Answer>) => {
    if ('error' in data) waiting.get(data.number)?.reject(data.error);
    else waiting.get(data.number)?.resolve(data.result);
  };
  started.onerror = (event) => {
    event.preventDefault();
    end(started, new Error(`The camera worker failed: ${event.message}`));
  };
  return started;
}

function end(ended: Worker, reason: Error) {
  if (ended !== worker) return;
  worker = undefined;
  ended.terminate();
  for (const { reject } of [...waiting.values()]) reject(reason);
}
