/** Receives files off the page's thread: 20 MB are hundreds of pieces, and each would interrupt the drawing. */
import { openWriter, remove } from './folders';
import type { Order, Report } from './messages';

/** Throttles the progress reports: the screen can't show more, and each takes the page some time. */
const REPORT_EVERY_MS = 50;

self.onmessage = ({ data: order, ports: [port] }: MessageEvent<Order>) => void receive(order, port!);

async function receive({ address, path, headers }: Order, port: MessagePort) {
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
    const counter = new TransformStream<Uint8Array, Uint8Array>({
      transform(piece, controller) {
        received += piece.length;
        if (performance.now() - reported >= REPORT_EVERY_MS) progress();
        controller.enqueue(piece);
      },
    });
    const writer = await openWriter(path);
    if (response.body) await response.body.pipeThrough(counter).pipeTo(writer);
    else await writer.close();
    progress();
    report({ status: response.status, headers: Object.fromEntries(response.headers) });
  } catch (error) {
    await remove(path).catch(() => {});
    report({ error });
  }
  port.close();
}
