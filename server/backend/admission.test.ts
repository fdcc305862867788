// Nobody can halt the server for others, with an account or without one.
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { senderAt } from '../http/sender.ts';
import { addList, callFunction, KEY, openTestBackend, PASSWORD, type TestBackend } from './testing.ts';

/**
 * Every test in this file shares this backend, so ann's lists and the pricing counts carry over
 * from one test to the next.
 */
let backend: TestBackend;
let ann: { client: SupabaseClient; id: string };
/** How many collections are being priced, and how many were at most. */
const pricing = { now: 0, most: 0 };

beforeAll(async () => {
  backend = await openTestBackend({
    async worthByDay() {
      // The count goes up before it is compared, so the highest value includes this call. The
      // pause below keeps a pricing open for ten milliseconds. Without it, two of them could not
      // overlap, and `most` would stay at 1 whatever the queues did.
      pricing.most = Math.max(pricing.most, ++pricing.now);
      await new Promise((resolve) => setTimeout(resolve, 10));
      pricing.now--;
      return { points: [], truncated: false };
    },
  });
  ann = await backend.signedIn('ann');
});
afterAll(() => backend.close());

const tokenOf = async (client: SupabaseClient) => (await client.auth.getSession()).data.session!.access_token;

interface Sent {
  method?: string;
  token?: string;
  body?: ReadableStream;
  signal?: AbortSignal;
  /** When the client has read the answer. */
  hasRead?: Promise<void>;
}

/** Sends a request as the server's port does, for any client behind one address. */
function send(path: string, { token, hasRead, ...more }: Sent = {}): Promise<Response> {
  // Without a token no authorization header is sent, and the request counts for its sender instead
  // of an account.
  const headers = { apikey: KEY, ...(token && { authorization: `Bearer ${token}` }) };
  const request = new Request(`http://backend.test/${path}`, {
    ...more,
    headers,
    duplex: 'half',
  } as RequestInit);
  // With the same address each time, requests without an account compete for the places of one
  // sender.
  return backend.service.handle(request, senderAt('192.0.2.1', { hasRead }));
}

/** Sends requests of which nothing comes after the first byte, until the signal ends their connections. */
function sendUnfinished(path: string, signal: AbortSignal, token?: string) {
  // Fifty is more than the 4 places of an account and the 32 of a sender. If an unfinished body
  // took such a place, none would be left.
  for (let time = 0; time < 50; time++) {
    const body = new ReadableStream({
      start(stream) {
        stream.enqueue(Buffer.from('{'));
        // The body has to fail as well, or whoever reads it would wait on after the connection has
        // ended.
        signal.addEventListener('abort', () => stream.error(signal.reason));
      },
    });
    send(path, { method: 'POST', token, body, signal }).catch(() => {});
  }
}

test('requests that never finish hold up neither the owner of an ended token nor others behind their address', async () => {
  const stolen = await tokenOf(ann.client);
  const connections = new AbortController();
  sendUnfinished('rest/v1/collections', connections.signal, stolen);
  await ann.client.auth.signInWithPassword({ email: 'ann@cards.example', password: PASSWORD });
  // This ends the session of the stolen token but keeps the new one of this client. The first
  // fifty requests were sent while the old session stood. The next fifty come after its end, so
  // both ways of reading a body are tried.
  await ann.client.auth.signOut({ scope: 'others' });
  const token = await tokenOf(ann.client);
  sendUnfinished('rest/v1/collections', connections.signal, stolen);
  sendUnfinished('functions/v1/submit-contact', connections.signal);
  expect((await send('rest/v1/collections', { token })).status).toBe(200);
  // A 404 is enough here: it shows that the request got past admission and was looked up.
  expect((await send('functions/v1/missing', { method: 'POST' })).status).toBe(404);
  connections.abort();
});

test('an account has a few answers at most that wait to be read, and others get theirs', async () => {
  const token = await tokenOf(ann.client);
  let read = () => {};
  // The promise runs its function at once, so `read` is already the real one when it is called
  // below. Until then each answer keeps its account's place.
  const hasRead = new Promise<void>((resolve) => (read = resolve));
  let answered = 0;
  const asked = Array.from({ length: 10 }, async () => {
    await send('rest/v1/collections', { token, hasRead });
    answered++;
  });
  const { client } = await backend.signedIn('bob');
  expect((await client.from('collections').select()).error).toBeNull();
  // Four is the `each` of the accounts' queue. Ann's other six requests still wait, although bob's
  // came later and was answered.
  expect(answered).toBe(4);
  read();
  await Promise.all(asked);
});

test('however often a widget asks, one collection is priced once at a time, and its owner gets a turn', async () => {
  await addList(ann.client, { name: 'Binder' }, [{ item_id: 1 }]);
  const { data: widgetToken } = await ann.client.rpc('get_or_create_widget_token');
  const display = { symbol: '$', rate: 1, numberLocale: 'en' };
  let answered = 0;
  const widgets = Array.from({ length: 30 }, async () => {
    const asked = { widgetToken, type: 'portfolio', listId: null, display };
    expect(await callFunction(backend.client(), 'get-widget-data', asked)).toMatchObject({ success: true });
    answered++;
  });
  // The owner asks once the widgets are under way. Fewer than 30 answers afterwards show that she
  // didn't have to wait for the whole row of them.
  await expect.poll(() => answered).toBeGreaterThan(0);
  expect(await callFunction(ann.client, 'get-portfolio-history', { timeframe: '7d' })).toMatchObject({
    userId: ann.id,
  });
  expect(answered).toBeLessThan(30);
  await Promise.all(widgets);
  expect(pricing.most).toBe(1);
});

test('a long list is emptied and deleted at once, but not changed again and again', async () => {
  const rows = (count: number) => Array.from({ length: count }, () => ({ item_id: 1 }));
  const id = await addList(ann.client, { name: 'Attic' }, rows(10_000));
  await ann.client
    .from('collection_items')
    .insert({ client_id: crypto.randomUUID(), collection_id: id, item_id: 1, quantity: 1 });
  const copies = ann.client.from('collection_items');
  expect(await copies.update({ quantity: 2 }).eq('collection_id', id)).toMatchObject({ status: 413 });
  // Each row has item 1, so this filter matches none. The same change to the same list passes
  // because it touches no rows.
  expect((await copies.update({ quantity: 2 }).eq('collection_id', id).lt('item_id', 1)).error).toBeNull();
  const removal = { deleted_at: new Date().toISOString() };
  // Setting `deleted_at` is how rows are removed, and it may touch as many as there are: 10,000
  // from the list and the one inserted above.
  expect((await copies.update(removal, { count: 'exact' }).eq('collection_id', id)).count).toBe(10_001);
});
