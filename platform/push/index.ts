/**
 * Messages that a server sends by itself. A phone's own service would wake the app for them; a page hears them for as
 * long as it is open.
 */
import { request } from '@platform/http';
import { keyValueStore } from '@platform/keyValue';
import { network } from '@platform/network';

const TOKEN_KEY = 'push.token';
const PAUSES_MS = [2000, 10_000, 60_000];

/** Returns the random id by which a server knows this device. It stays the same as long as the app's data is kept. */
export function pushToken(): string {
  const values = keyValueStore();
  const kept = values.getText(TOKEN_KEY);
  if (kept) return kept;
  const token = crypto.randomUUID();
  values.set(TOKEN_KEY, token);
  return token;
}

/**
 * Receives JSON values from the address, one per line, and reconnects when the connection is lost or silent; returns an
 * unsubscribe function.
 */
export function listenToPush(
  address: string,
  headers: Record<string, string>,
  receive: (message: unknown) => void,
): () => void {
  const over = new AbortController();
  void stayInTouch(address, headers, receive, over.signal);
  return () => over.abort();
}

async function stayInTouch(
  address: string,
  headers: Record<string, string>,
  receive: (message: unknown) => void,
  signal: AbortSignal,
) {
  for (let failures = 0; !signal.aborted; failures++) {
    try {
      const { ok, body } = await request(address, { headers, signal });
      if (ok && body) {
        failures = 0;
        await readLines(body, receive);
      }
    } catch {
      // Losing the connection is normal for a phone, so there is no error to report.
    }
    if (!signal.aborted) await pause(PAUSES_MS[failures] ?? PAUSES_MS.at(-1)!, signal);
  }
}

async function readLines(body: ReadableStream<Uint8Array>, receive: (message: unknown) => void) {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  for (let rest = ''; ;) {
    const { done, value } = await reader.read();
    if (done) return;
    const lines = (rest + decoder.decode(value, { stream: true })).split('\n');
    rest = lines.pop()!;
    for (const line of lines) if (line) receive(JSON.parse(line));
  }
}

/** Waits before the next attempt, but not longer than until the network returns. */
const pause = (milliseconds: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    const stop = network.watch(() => network.online && end());
    signal.addEventListener('abort', end, { once: true });
  });
