/**
 * Writes files off the page's thread: 20 MB of a download are hundreds of pieces, and each would interrupt the drawing.
 * For pages that can't write at all, it takes over what they make.
 */
import { remove } from './folders';
import type { Answer, DownloadOrder, Order, Report, Step, WriteOrder } from './messages';
import { replaceFile } from './replace';

/** Throttles the progress reports: the screen can't show more, and each takes the page some time. */
const REPORT_EVERY_MS = 50;

self.onmessage = ({ data: order, ports: [port] }: MessageEvent<Order>) =>
  void ('write' in order ? write(order, port!) : receive(order, port!));

async function receive({ address, path, headers }: DownloadOrder, port: MessagePort) {
  const report = (message: Report) => port.postMessage(message);
  const cancelled = new AbortController();
  port.onmessage = () => cancelled.abort();
  try {
    await remove(path);
    // The browser's cache would keep a second copy.
    const response = await fetch(address, { headers, signal: cancelled.signal, cache: 'no-store' });
    const announced = Number(response.headers.get('Content-Length')) || null;
    let received = 0;
    let reported = -Infinity;
    const progress = () => {
      reported = performance.now();
      // The length is that of the compressed body, and another origin's answer doesn't tell that it was compressed.
      const total = announced !== null && received <= announced ? announced : null;
      report({ received, total });
    };
    const body = response.body?.getReader();
    await replaceFile(path, async (write) => {
      for (let piece = await body?.read(); piece?.value; piece = await body!.read()) {
        received += piece.value.length;
        if (performance.now() - reported >= REPORT_EVERY_MS) progress();
        await write(piece.value);
      }
    });
    progress();
    report({ status: response.status, headers: Object.fromEntries(response.headers) });
  } catch (error) {
    cancelled.abort();
    await remove(path).catch(() => {});
    report({ error });
  }
  port.close();
}

async function write({ write: path }: WriteOrder, port: MessagePort) {
  const answer = (message: Answer) => port.postMessage(message);
  const nextStep = () =>
    new Promise<Step>((resolve) => {
      port.onmessage = ({ data }: MessageEvent<Step>) => resolve(data);
    });
  try {
    await replaceFile(path, async (write) => {
      for (let step = await nextStep(); step !== 'close'; step = await nextStep()) {
        if (step === 'abort') throw new Error('The page has given up');
        await write(step.piece);
        answer('done');
      }
    });
    answer('done');
  } catch (error) {
    answer({ error });
  }
  port.close();
}
