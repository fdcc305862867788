// Adapts Node's HTTP server to the web platform's Request and Response, which all handlers use.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { createServer as createHttpsServer } from 'node:https';
import { isIP, type AddressInfo, type Socket } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream as NodeStream } from 'node:stream/web';
import { setTimeout as wait } from 'node:timers/promises';
import { CannotStart } from '../settings.js';
import { incomingBody, type IncomingBody } from './body.ts';
import { failure, Hangup, type Handler } from './handler.ts';
import { senderAt, type Sender } from './sender.ts';

/** Both are PEM texts. */
export interface Certificate {
  cert: Buffer;
  key: Buffer;
}

interface ListenOptions {
  port: number;
  /** The name of the setting with the port, for error messages. */
  portSetting?: string;
  host: string;
  /** Makes the server speak HTTPS. */
  certificate?: Certificate;
  /** The largest body in bytes that a request to this path may carry. */
  bodyLimit(path: string): number;
  /** After how many milliseconds without data a connection is closed, in the middle of a request or an answer. */
  silence?: number;
  handler: Handler;
}

/** Long enough for a phone that loses its network for a moment. */
const SILENCE = 60_000;

export interface Listener {
  /** The server's address, such as http://127.0.0.1:8081. */
  address: string;
  close(): Promise<void>;
}

export async function listen(options: ListenOptions): Promise<Listener> {
  const { port, portSetting = 'PORT', host, certificate } = options;
  const scheme = certificate ? 'https' : 'http';
  const server = certificate ? createSecureServer(certificate) : createServer();
  const underWay = new Set<Promise<void>>();
  server.on('request', (message: IncomingMessage, response: ServerResponse) => {
    const answer = respond(message, response, scheme, options).catch((error: unknown) => {
      // An aborted request, for example when the page was closed, is no error of the server.
      if (!isGone(error)) console.error(error);
      response.destroy();
    });
    underWay.add(answer);
    void answer.then(() => underWay.delete(answer));
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', (error) => reject(new CannotStart(reason(error, port, portSetting, host))));
    server.listen(port, host, resolve);
  });
  const { port: taken } = server.address() as AddressInfo;
  return {
    address: `${scheme}://${reachable(host)}:${taken}`,
    async close() {
      const closed = new Promise((resolve) => server.close(resolve));
      // Running answers get a second to finish. Idle connections, which browsers keep open, are closed without waiting.
      await Promise.race([Promise.all(underWay), wait(1000, undefined, { ref: false })]);
      server.closeAllConnections();
      await closed;
    },
  };
}

function createSecureServer(certificate: Certificate) {
  try {
    return createHttpsServer(certificate);
  } catch (error) {
    throw new CannotStart(`The certificate and its key can't be used: ${(error as Error).message}.`);
  }
}

function reason(error: Error & { code?: string }, port: number, setting: string, host: string) {
  switch (error.code) {
    case 'EADDRINUSE':
      return `Port ${port} is taken by another program: end that one, or name another port in ${setting}.`;
    case 'EACCES':
      return `Port ${port} needs rights that this user lacks: name one above 1023 in ${setting}.`;
    default:
      return `The server can't listen on ${host}: ${error.message}.`;
  }
}

/** A server that listens on all addresses is reached by the local one. */
function reachable(host: string) {
  if (host === '0.0.0.0' || host === '::') return '127.0.0.1';
  return host.includes(':') ? `[${host}]` : host;
}

/**
 * When a reused connection closes without an answer, browsers repeat the request by themselves, even a POST. An answer
 * with two lengths is invalid, so that they report an error instead.
 */
const NO_ANSWER = 'HTTP/1.1 500 Gone\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n';

async function respond(
  message: IncomingMessage,
  response: ServerResponse,
  scheme: string,
  { handler, bodyLimit, silence = SILENCE }: ListenOptions,
) {
  const body = incomingBody(message, bodyLimit(message.url ?? ''), silence);
  try {
    const answer = await answerTo(message, response, scheme, body, handler);
    // Without a timeout, a client that never reads would keep the answer in memory for ever.
    response.setTimeout(silence);
    if (answer) await send(answer, message, response);
  } finally {
    body.discard();
  }
}

async function answerTo(
  message: IncomingMessage,
  response: ServerResponse,
  scheme: string,
  body: IncomingBody,
  handler: Handler,
): Promise<Response | undefined> {
  const tooLarge = () => failure(413, 'The request is too large.');
  if (body.isTooLarge) return tooLarge();
  const gone = new AbortController();
  const hasRead = new Promise<void>((resolve) => response.once('close', resolve));
  void hasRead.then(() => gone.abort());
  // Answers contain addresses of this server, which must have the scheme by which the client reached it.
  const outside = forwarded(message, 'proto') === 'https' ? 'https' : scheme;
  const request = requestFrom(message, outside, body.stream, gone.signal);
  if (!request) return failure(400, 'This is no request for a page.');
  try {
    const answer = await handler(request, senderOf(message, hasRead));
    return body.isTooLarge ? tooLarge() : answer;
  } catch (error) {
    if (error instanceof Hangup) return void message.socket.end(NO_ANSWER);
    if (gone.signal.aborted) return undefined;
    if (body.isTooLarge) return tooLarge();
    console.error(error);
    return failure(500, 'Something went wrong on the server.');
  }
}

/**
 * A header that a proxy has added. Only a proxy on this machine is trusted, and of its header only the last value:
 * anybody could have sent the others.
 */
function forwarded({ socket, headers }: IncomingMessage, name: 'for' | 'proto'): string | undefined {
  return isFromHere(socket)
    ? headers[`x-forwarded-${name}`]?.toString().split(',').at(-1)!.trim()
    : undefined;
}

const plain = (ip = '') => ip.replace(/^::ffff:/, '');

function isFromHere({ remoteAddress, localAddress }: Socket): boolean {
  const peer = plain(remoteAddress);
  return peer === plain(localAddress) || peer === '::1' || peer.startsWith('127.');
}

function senderOf(message: IncomingMessage, hasRead: Promise<void>): Sender {
  const { socket, headers } = message;
  const client = forwarded(message, 'for') ?? '';
  const isProxy = ['x-forwarded-for', 'x-forwarded-proto', 'forwarded', 'via'].some(
    (name) => name in headers,
  );
  return senderAt(isIP(client) ? client : (socket.remoteAddress ?? ''), {
    seemsLocal: isFromHere(socket) && !isProxy,
    hasRead,
  });
}

/** Returns undefined for a request with an invalid address or method. */
function requestFrom(message: IncomingMessage, scheme: string, body: ReadableStream, signal: AbortSignal) {
  const { method = 'GET', url = '', headers, headersDistinct } = message;
  if (!url.startsWith('/')) return undefined;
  const entries = Object.entries(headersDistinct).flatMap(([name, values = []]) =>
    values.map((value): [string, string] => [name, value]),
  );
  try {
    return new Request(`${scheme}://${headers.host}${url}`, {
      method,
      headers: entries,
      body: ['GET', 'HEAD'].includes(method) ? null : body,
      // Required by fetch's standard for a body that is still being received.
      duplex: 'half',
      signal,
    } as RequestInit);
  } catch {
    return undefined;
  }
}

async function send(answer: Response, message: IncomingMessage, response: ServerResponse) {
  response.statusCode = answer.status;
  for (const [name, value] of answer.headers) response.appendHeader(name, value);
  if (!answer.body || message.method === 'HEAD') {
    await answer.body?.cancel();
    response.end();
    return;
  }
  await pipeline(Readable.fromWeb(answer.body as NodeStream), response);
}

const isGone = (error: unknown) =>
  error instanceof Error &&
  'code' in error &&
  ['ERR_STREAM_PREMATURE_CLOSE', 'ECONNRESET', 'EPIPE', 'ABORT_ERR'].includes(String(error.code));
