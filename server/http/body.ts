// Bodies of requests on their way in. They stay with their senders until somebody reads them, so that whoever is refused
// anyway, or never finishes, takes up no memory.
import type { IncomingMessage } from 'node:http';

export interface IncomingBody {
  stream: ReadableStream<Uint8Array>;
  /** More has come than is allowed; the stream has then failed. */
  isTooLarge: boolean;
  /** Lets what is left pass by, since a client that is cut off while it sends never reads its answer. */
  discard(): void;
}

/** `silence` is for how many milliseconds a sender may pause before its connection ends. */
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
      // The answer may take longer.
      message.setTimeout(0);
      if (!isOver) controller.close();
      isOver = true;
    });
    message.once('error', (error) => controller.error(error));
  };
  return body;
}

/**
 * The same request once all of its body is there; nothing, when that is larger than allowed. Work that begins with half a
 * request can't be taken back when the rest never comes.
 */
export async function completed(request: Request, limit: number): Promise<Request | undefined> {
  if (!request.body) return request;
  const pieces: Uint8Array[] = [];
  let size = 0;
  if (Number(request.headers.get('content-length') ?? 0) > limit) return undefined;
  for await (const piece of request.body as unknown as AsyncIterable<Uint8Array>) {
    size += piece.length;
    if (size > limit) return undefined;
    pieces.push(piece);
  }
  return new Request(request, { body: new Uint8Array(Buffer.concat(pieces)) });
}
