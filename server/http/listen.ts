// Between Node's HTTP server and the web platform's requests and answers, in which everything behind it speaks.
import { createServer as createHttpServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { createServer as createHttpsServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { failure, Hangup, type Handler } from './handler.ts';

export interface ListenOptions {
  port: number;
  host: string;
  /** With them the server speaks HTTPS. Both are PEM texts. */
  certificate?: { cert: Buffer; key: Buffer };
  /** The largest body in bytes that a request to this path may carry. */
  bodyLimit(path: string): number;
  handler: Handler;
}

export interface Listener {
  port: number;
  close(): Promise<void>;
}

export async function listen(options: ListenOptions): Promise<Listener> {
  const scheme = options.certificate ? 'https' : 'http';
  const answer = (message: IncomingMessage, response: ServerResponse) => {
    respond(message, response, scheme, options).catch((error: unknown) => {
      // A page that was closed, or a request that was given up, is no fault of ours.
      if (!isGone(error)) console.error(error);
      response.destroy();
    });
  };
  const server = options.certificate
    ? createHttpsServer(options.certificate, answer)
    : createHttpServer(answer);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port, options.host, () => {
      server.off('error', reject);
      resolve();
    });
  });
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      const closed = new Promise((resolve) => server.close(resolve));
      // Answers under way get a moment; a page that keeps its connection open gets no more than that.
      const patience = setTimeout(() => server.closeAllConnections(), 1000);
      await closed;
      clearTimeout(patience);
    },
  };
}

async function respond(
  message: IncomingMessage,
  response: ServerResponse,
  scheme: string,
  { handler, bodyLimit }: ListenOptions,
) {
  const url = `${scheme}://${message.headers.host}${message.url}`;
  if (!message.url?.startsWith('/') || !URL.canParse(url)) {
    return send(failure(400, 'This is no request for a page.'), message, response);
  }
  const body = await readBody(message, bodyLimit(new URL(url).pathname));
  if (!body) {
    const refusal = failure(413, 'The request is too large.', { connection: 'close' });
    return send(refusal, message, response);
  }
  const gone = new AbortController();
  response.once('close', () => gone.abort());
  const request = new Request(url, {
    method: message.method,
    headers: headersOf(message),
    body: body.length ? body : null,
    signal: gone.signal,
  });
  let answer: Response;
  try {
    answer = await handler(request, message.socket.remoteAddress ?? '');
  } catch (error) {
    if (error instanceof Hangup) return void response.destroy();
    if (gone.signal.aborted) return;
    console.error(error);
    answer = failure(500, 'Something went wrong on the server.');
  }
  await send(answer, message, response);
}

/** The whole body, or nothing when it is larger than allowed. */
async function readBody(message: IncomingMessage, limit: number) {
  if (Number(message.headers['content-length'] ?? 0) > limit) return undefined;
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of message as AsyncIterable<Buffer>) {
    size += piece.length;
    if (size > limit) return undefined;
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}

function headersOf(message: IncomingMessage) {
  const headers = new Headers();
  for (const [name, values] of Object.entries(message.headersDistinct)) {
    for (const value of values ?? []) headers.append(name, value);
  }
  return headers;
}

async function send(answer: Response, message: IncomingMessage, response: ServerResponse) {
  response.statusCode = answer.status;
  for (const [name, value] of answer.headers) response.appendHeader(name, value);
  if (!answer.body || message.method === 'HEAD') {
    await answer.body?.cancel();
    response.end();
    return;
  }
  await pipeline(Readable.fromWeb(answer.body as ReadableStream), response);
}

const isGone = (error: unknown) =>
  error instanceof Error &&
  'code' in error &&
  ['ERR_STREAM_PREMATURE_CLOSE', 'ECONNRESET', 'EPIPE', 'ABORT_ERR'].includes(String(error.code));
