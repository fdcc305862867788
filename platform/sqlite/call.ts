/** The page's side of the connection to the worker that owns the files. The worker starts with the first call. */
import { unpack, type Answer, type Calls, type Question } from './messages';

interface Waiting {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

const waiting = new Map<number, Waiting>();
let worker: Worker | undefined;
let last = 0;

function start(): Worker {
  const started = new Worker(new URL('./worker/databases.worker.ts', import.meta.url), { type: 'module' });
  started.addEventListener('message', ({ data: { id, result, failure } }: MessageEvent<Answer>) => {
    const asked = waiting.get(id)!;
    waiting.delete(id);
    if (failure) asked.reject(unpack(failure));
    else asked.resolve(result);
  });
  // The worker's script didn't load, so every pending call fails instead of hanging.
  started.addEventListener('error', ({ message }) => {
    for (const { reject } of waiting.values())
      reject(new Error(`The databases can't be reached: ${message}`));
    waiting.clear();
    started.terminate();
    worker = undefined;
  });
  // A page kept for the browser's back button must not keep the files from the next one.
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) started.terminate();
  });
  return started;
}

/** Calls the databases worker. Objects in `handOver` are transferred, so the page loses them; the rest is copied. */
export function call<Name extends keyof Calls>(
  name: Name,
  details: Parameters<Calls[Name]>,
  handOver: Transferable[] = [],
): Promise<ReturnType<Calls[Name]>> {
  worker ??= start();
  const question: Question = { id: ++last, call: name, details };
  worker.postMessage(question, handOver);
  return new Promise<unknown>((resolve, reject) => waiting.set(question.id, { resolve, reject })) as Promise<
    ReturnType<Calls[Name]>
  >;
}
