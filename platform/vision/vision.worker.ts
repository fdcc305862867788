/** Looks at pictures off the page's thread. Orders are answered one after another. */
import type { Answer, Order } from './messages';
import { tasks } from './tasks';

let last: Promise<unknown> = Promise.resolve();

self.onmessage = ({ data: order }: MessageEvent<Order>) => {
  last = last.then(() => carryOut(order));
};

async function carryOut({ number, task, with: values }: Order) {
  const answer = (message: Answer) => self.postMessage(message);
  try {
    const run = tasks[task] as (...values: unknown[]) => unknown;
    answer({ number, result: await run(...values) });
  } catch (error) {
    // OpenCV throws bare numbers.
    answer({ number, error: error instanceof Error ? error : new Error(`OpenCV failed (${String(error)})`) });
  }
}
