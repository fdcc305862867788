/** The page's side of the connection to the worker that owns the files. The worker starts with the first call. */
import { storageLoss } from '@platform/restart';
import { StorageLostError } from '@platform/storage';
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
    const asked = waiting.get(id);
    waiting.delete(id);
    if (!failure) return asked?.resolve(result);
    const error = unpack(failure);
    asked?.reject(error);
    if (!(error instanceof StorageLostError)) return;
    // Another worker can open the files anew, and takes what is still to be saved. The connections end with this one.
    end(started, error);
    storageLoss.emit(error);
  });
  // The worker's script didn't load, so every pending call fails instead of hanging.
  started.addEventListener('error', ({ message }) =>
    end(started, new Error(`The databases can't be reached: ${message}`)),
  );
  // Looks after the files when the user comes back, before a screen needs them: iPhones take them away from apps in the
  // background.
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden && worker === started) call('check', []).catch(() => {});
  });
  // A page kept for the browser's back button must not keep the files from the next one.
  addEventListener('pagehide', ({ persisted }) => {
    if (persisted) started.terminate();
  });
  return started;
}

function end(ended: Worker, reason: Error) {
  ended.terminate();
  worker = undefined;
  for (const { reject } of waiting.values()) reject(reason);
  waiting.clear();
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
