/** The page's client for the worker. It starts the worker with the first call, and again after it has failed. */
import type { Answer, Order } from './messages';
import type { Tasks } from './tasks';

type Result<Name extends keyof Tasks> = Awaited<ReturnType<Tasks[Name]>>;

/** A timeout for the worker's answers: browsers silently end a worker that uses too much memory. */
const SILENCE_MS = 20_000;
/** The timeout for the first answers, which have to wait until OpenCV is downloaded and compiled. */
const LOADING_MS = 180_000;

interface Waiting {
  resolve(result: unknown): void;
  reject(error: unknown): void;
}

let worker: Worker | undefined;
let number = 0;
const waiting = new Map<number, Waiting>();
let onStart = () => {};
let silence: ReturnType<typeof setTimeout> | undefined;
let hasLoaded = false;

/** Starts the timeout for the next answer, if any is pending. */
function listen(current: Worker) {
  clearTimeout(silence);
  if (waiting.size === 0) return;
  const goneSilent = () => end(current, new Error('The camera worker does not answer'));
  silence = setTimeout(goneSilent, hasLoaded ? SILENCE_MS : LOADING_MS);
}

/** Sets what is sent to each new worker first. */
export function onWorkerStart(callback: () => void): void {
  onStart = callback;
}

export function callWorker<Name extends keyof Tasks>(
  task: Name,
  values: Parameters<Tasks[Name]>,
  transfer: Transferable[] = [],
): Promise<Result<Name>> {
  if (!worker) {
    worker = start();
    onStart();
  }
  const current = worker;
  return new Promise<Result<Name>>((resolve, reject) => {
    waiting.set(++number, { resolve: resolve as Waiting['resolve'], reject });
    current.postMessage({ number, task, with: values } as Order, transfer);
    if (waiting.size === 1) listen(current);
  });
}

/** From now on answers have the shorter timeout. */
export const markLoaded = (): void => void (hasLoaded = worker !== undefined);

/** Ends the worker to free its memory. Pending calls fail. */
export function endWorker(): void {
  if (worker) end(worker, new Error('The camera worker was ended'));
}

function start(): Worker {
  const started = new Worker(new URL('./vision.worker.ts', import.meta.url), { type: 'module' });
  started.onmessage = ({ data }: MessageEvent<Answer>) => {
    const asked = waiting.get(data.number);
    waiting.delete(data.number);
    if ('error' in data) asked?.reject(data.error);
    else asked?.resolve(data.result);
    listen(started);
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
  hasLoaded = false;
  ended.terminate();
  clearTimeout(silence);
  const unanswered = [...waiting.values()];
  waiting.clear();
  for (const { reject } of unanswered) reject(reason);
}
