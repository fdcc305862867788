/*
 * Runs the server on a real local port and checks what clients see of it: bodies and limits,
 * refusals, silent clients, proxies, streamed answers, failures and injected faults. `serve`
 * starts a server with the handler of the test and keeps it in `server`, which is closed after
 * each test. Most requests go through `fetch`; `status` and raw sockets send what `fetch` won't.
 * The last test calls `Faults` directly, without a server.
 */
import { once } from 'node:events';
import { Agent, request as send, type IncomingMessage, type RequestOptions } from 'node:http';
import { connect } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { Faults, type Fault } from './faults.ts';
import type { Handler } from './handler.ts';
import { listen, type Listener } from './listen.ts';

/**
 * Holds one server, so a test may call `serve` once: a second call would lose the first server
 * before it is closed.
 */
let server: Listener | undefined;

afterEach(async () => {
  vi.restoreAllMocks();
  await server?.close();
});

async function serve(handler: Handler, silence?: number) {
  // Port 0 lets the system choose a free one, so the address is known only after listening.
  server = await listen({ port: 0, host: '127.0.0.1', bodyLimit: () => 1000, silence, handler });
  return server.address;
}

/** Sends requests that fetch and browsers refuse to send. */
const status = (address: string, options: RequestOptions, body: string[] = []) =>
  new Promise((resolve, reject) => {
    // The body is drained unread; otherwise the answer would stay unfinished and keep its
    // connection busy.
    const request = send(address, options, (answer) => resolve(answer.resume().statusCode));
    request.on('error', reject);
    // Writing before `end` without a content-length makes Node send the body in chunks.
    for (const piece of body) request.write(piece);
    request.end();
  });

test('bodies pass both ways as they are, up to the limit', async () => {
  const address = await serve(
    async (request) => new Response(await request.arrayBuffer(), { headers: request.headers }),
  );
  // Exactly as long as the limit. The numbers wrap at 256, so each byte value occurs and a
  // conversion to text would show.
  const body = Uint8Array.from({ length: 1000 }, (_, index) => index);
  const echo = await fetch(address, { method: 'POST', body, headers: { 'x-kept': 'yes' } });
  expect(new Uint8Array(await echo.arrayBuffer())).toEqual(body);
  expect(echo.headers.get('x-kept')).toBe('yes');

  // One byte above the limit, and far above it. `fetch` announces the length of both.
  for (const size of [1001, 5_000_000]) {
    const tooMuch = await fetch(address, { method: 'POST', body: 'x'.repeat(size) });
    expect(tooMuch.status).toBe(413);
  }
  // In two chunks without a content-length, so that only counting finds the body too large.
  expect(await status(address, { method: 'POST' }, ['x'.repeat(600), 'x'.repeat(600)])).toBe(413);
});

test('whoever is refused anyway gets the answer before the body has come, and the connection goes on', async () => {
  // The body is read only if there is a key, so the 401 can be sent while the client is still
  // writing.
  const address = await serve(async (request) =>
    request.headers.has('apikey')
      ? new Response(await request.text())
      : Response.json({ message: 'No API key found in request' }, { status: 401 }),
  );
  // With a single kept socket, the second request has to wait until the first exchange is over on
  // both sides.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 });
  const request = send(address, { method: 'POST', agent });
  request.write('half');
  const [answer] = (await once(request, 'response')) as [IncomingMessage];
  expect(answer.resume().statusCode).toBe(401);
  // If the server did not read and drop this rest, the next request on the connection would be
  // held up by it.
  request.end(' and the rest');
  expect(await status(address, { method: 'POST', agent, headers: { apikey: 'known' } }, ['whole'])).toBe(200);
  agent.destroy();
});

test.each([
  ['reads nothing of a large answer', 'GET / HTTP/1.1\r\nHost: localhost\r\n\r\n'],
  ['never finishes a request', 'POST / HTTP/1.1\r\nHost: localhost\r\nContent-Length: 900\r\n\r\nhalf'],
])('the connection of a client that %s ends', async (_, text) => {
  let ended: Promise<unknown> | undefined;
  const address = await serve(async (request) => {
    // Listens before the body is read, because the client that sends 4 of its 900 bytes never lets
    // `text()` finish.
    ended = once(request.signal, 'abort');
    await request.text();
    // An endless answer in pieces of 64 KB: with a client that reads nothing, the buffers fill up
    // and sending comes to a halt.
    return new Response(new ReadableStream({ pull: (stream) => stream.enqueue(new Uint8Array(1 << 16)) }));
  }, 1000);
  const { port } = new URL(address);
  // A paused raw socket takes nothing in, which `fetch` can't imitate. Errors are ignored, since
  // the server may cut the connection.
  const socket = connect(Number(port), '127.0.0.1')
    .pause()
    .on('error', () => {});
  socket.write(text);
  // `ended` is set when the handler runs; awaiting it earlier would await undefined and prove
  // nothing.
  await expect.poll(() => ended).toBeDefined();
  await ended;
  socket.destroy();
});

test('a proxy beside the server tells who asks, with its own word last', async () => {
  const address = await serve(async (_, { network, seemsLocal }) => Response.json([network, seemsLocal]));
  const ask = async (forwarded?: string) => {
    const headers = forwarded === undefined ? undefined : { 'x-forwarded-for': forwarded };
    return (await fetch(address, { headers })).json();
  };
  expect(await ask()).toEqual(['127.0.0.1', true]);
  // Only the last address counts, as a client can write the earlier ones itself.
  expect(await ask('203.0.113.9, 192.0.2.1')).toEqual(['192.0.2.1', false]);
  // All IPv6 addresses of a network count as one, since a household has as many as it likes.
  expect(await ask('2001:db8:1:2:3:4:5:6')).toEqual(['2001:db8:1:2', false]);
  // Written out, the address is 2001:db8:0:0:0:0:0:7, and its first four groups remain, in lower
  // case.
  expect(await ask('2001:DB8::7')).toEqual(['2001:db8:0:0', false]);
  // A proxy that listens for both kinds of addresses writes IPv4 ones like this.
  for (const address of ['::ffff:198.51.100.7', '::FFFF:c633:6407', '0:0:0:0:0:ffff:198.51.100.7'])
    expect(await ask(address)).toEqual(['198.51.100.7', false]);
  // An unreadable entry falls back to the address of the connection, but the header alone is
  // enough not to seem local.
  expect(await ask('somebody')).toEqual(['127.0.0.1', false]);
});

test('behind a proxy that speaks HTTPS, addresses are the ones that the app sees', async () => {
  const address = await serve(async ({ url }, { seemsLocal }) => Response.json([url, seemsLocal]));
  const answer = await fetch(address, { headers: { 'x-forwarded-proto': 'https' } });
  expect(await answer.json()).toEqual([`${address.replace('http:', 'https:')}/`, false]);
});

test('an answer is on its way before it is complete', async () => {
  let finish = () => {};
  const address = await serve(
    async () =>
      new Response(
        new ReadableStream({
          start(stream) {
            stream.enqueue(Buffer.from('first'));
            // Hands the end of the stream to the test, so that it decides when the answer is
            // complete.
            finish = () => stream.close();
          },
        }),
      ),
  );
  const reader = (await fetch(address)).body!.getReader();
  // The stream is still open here. A server that gathered the whole answer first would never get
  // this far.
  expect(Buffer.from((await reader.read()).value!).toString()).toBe('first');
  finish();
  expect((await reader.read()).done).toBe(true);
});

test('a service that fails answers 500 without its reasons, and the next request is served', async () => {
  // Keeps the expected error out of the test's output and counts it: the reason is printed once on
  // the server, not sent.
  const printed = vi.spyOn(console, 'error').mockReturnValue();
  const address = await serve(async (request) => {
    if (request.url.endsWith('/bad')) throw new Error('the secret is 42');
    return new Response('good');
  });
  const bad = await fetch(`${address}/bad`);
  expect([bad.status, await bad.json()]).toEqual([500, { message: expect.not.stringContaining('42') }]);
  expect(printed).toHaveBeenCalledOnce();
  expect(await (await fetch(address)).text()).toBe('good');
  // None of these is an ordinary request: a target on another host, a method that `Request`
  // refuses, and a host that no URL can have. They get a 400, not a 500.
  for (const odd of [
    { path: 'http://elsewhere.example/' },
    { method: 'TRACE' },
    { headers: { host: 'a b' } },
  ]) {
    expect(await status(address, odd)).toBe(400);
  }
});

// Each row has the kind of fault, what the client gets, and how often the work was done. "refuse"
// and "forget" look alike to the client and differ in that number.
test.each<[Fault['kind'], string, number]>([
  ['delay', 'done', 1],
  ['refuse', 'no answer', 0],
  ['forget', 'no answer', 1],
  ['stall', 'half an answer: do', 1],
  [503, 'status 503', 0],
])(
  'the fault "%s" ends in "%s" after the work was done %i times, and is gone afterwards',
  async (...expected) => {
    const [kind, outcome, done] = expected;
    const faults = new Faults();
    let work = 0;
    const address = await serve((request) =>
      faults.spoil(request, async () => {
        work++;
        return new Response('done');
      }),
    );
    // The fault is used up after one request. The 20 ms matter to "delay" alone, which would
    // otherwise take a second.
    faults.put({ kind, path: '/cards/*', method: 'POST', times: 1, milliseconds: 20 });
    const ask = async (path: string, method = 'POST') => {
      const response = await fetch(address + path, { method }).catch(() => undefined);
      if (!response) return 'no answer';
      if (!response.ok) return `status ${response.status}`;
      const reader = response.body!.getReader();
      // Reads one piece instead of the whole body, since a stalled answer never ends. Half of the
      // four bytes of "done" is "do".
      const first = Buffer.from((await reader.read()).value!).toString();
      if (first === 'done') return first;
      void reader.cancel();
      return `half an answer: ${first}`;
    };
    // Another path and another method must neither meet the fault nor use it up.
    expect([await ask('/other'), await ask('/cards/1', 'GET')]).toEqual(['done', 'done']);
    work = 0;
    // The array is filled from left to right, so `work` is read after the answer has come.
    expect([await ask('/cards/1'), work]).toEqual([outcome, done]);
    expect([await ask('/cards/1'), faults.list()]).toEqual(['done', []]);
  },
);

test('an answer without a body has nothing to stall', async () => {
  const faults = new Faults();
  faults.put({ kind: 'stall', path: '*' });
  // `Response` refuses any body with status 204, even a stalled one, so this answer has to pass
  // through unchanged.
  const empty = async () => new Response(null, { status: 204 });
  expect((await faults.spoil(new Request('http://localhost/'), empty)).status).toBe(204);
});
