// Request bodies. They are not read before a handler asks for them, so that a client that is refused anyway, or that
// never finishes, uses no memory.
import type { IncomingMessage } from 'node:http';

export interface IncomingBody {
  stream: ReadableStream<Uint8Array>;
  /** Whether the body exceeded the limit, in which case the stream has failed. */
  isTooLarge: boolean;
  /**
   * Reads and ignores the rest of the body: a client whose connection is closed while it sends never reads the answer.
   */
  discard(): void;
}

/** `silence` is how many milliseconds a client may pause before its connection is closed. */
export function incomingBody(message: IncomingMessage, limit: number, silence: number): IncomingBody {
  let size = 0;
  let isRead = false;
  let isOver = false;
  const body: IncomingBody = {
    stream: new ReadableStream(
      {
        pull(controller) {
          if (!isRead) listenTo(controller);
          message.resume();
        },
        cancel() {
          isOver = true;
          body.discard();
        },
      },
      { highWaterMark: 0 },
    ),
    isTooLarge: Number(message.headers['content-length'] ?? 0) > limit,
    discard() {
      message.removeAllListeners('data');
      message.resume();
    },
  };
  const listenTo = (controller: ReadableStreamDefaultController<Uint8Array>) => {
    isRead = true;
    message.setTimeout(silence);
    message.on('data', (piece: Buffer) => {
      size += piece.length;
      if (size <= limit) {
        message.pause();
        controller.enqueue(new Uint8Array(piece));
      } else {
        body.isTooLarge = true;
        isOver = true;
        controller.error(new Error('The request is too large.'));
        body.discard();
      }
    });
    message.once('end', () => {
      // The timeout only applies to the client's part: the answer may take longer.
      message.setTimeout(0);
      if (!isOver) controller.close();
      isOver = true;
    });
    message.once('error', (error) => controller.error(error));
  };
  return body;
}

/** Milliseconds for a whole body. */
const SLOWEST = 5 * 60_000;

/**
 * Reads the whole body before the request is handled, since a change can't be undone when the second half of its data
 * never arrives. Returns undefined when the body is larger than `limit`, or takes longer than the slowest network.
 */
export async function bufferBody(request: Request, limit: number): Promise<Request | undefined> {
  if (!request.body) return request;
  const pieces: Uint8Array[] = [];
  let size = 0;
  if (Number(request.headers.get('content-length') ?? 0) > limit) return undefined;
  const started = performance.now();
  for await (const piece of request.body as unknown as AsyncIterable<Uint8Array>) {
    size += piece.length;
    if (size > limit || performance.now() - started > SLOWEST) return undefined;
    pieces.push(piece);
  }
  return new Request(request, { body: new Uint8Array(Buffer.concat(pieces)) });
}
