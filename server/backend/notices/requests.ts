// Requests under /push/v1/: an open app keeps one connection, over which it receives notifications line by line.
import type { Delivery } from './delivery.ts';

/** Milliseconds between empty lines (a heartbeat). Proxies end connections that are silent for longer. */
const SIGN_OF_LIFE = 20_000;

export const answerPush =
  (delivery: Delivery) =>
  async (request: Request, path: string, query: URLSearchParams): Promise<Response> => {
    const token = query.get('token') ?? '';
    if (path !== 'messages' || request.method !== 'GET' || token.length < 16 || token.length > 200) {
      return Response.json({ message: 'Not found' }, { status: 404 });
    }
    let stop = () => {};
    const body = new ReadableStream<Uint8Array>({
      start(stream) {
        const write = (line: string) => stream.enqueue(new TextEncoder().encode(`${line}\n`));
        // Sends an empty line at once, since Node sends the headers with the first data.
        write('');
        const alive = setInterval(write, SIGN_OF_LIFE, '');
        const forget = delivery.listen(token, (message) => write(JSON.stringify(message)));
        stop = () => {
          clearInterval(alive);
          forget();
        };
      },
      cancel: () => stop(),
    });
    request.signal.addEventListener('abort', () => stop(), { once: true });
    return new Response(body, {
      headers: { 'content-type': 'application/x-ndjson', 'cache-control': 'no-store' },
    });
  };
