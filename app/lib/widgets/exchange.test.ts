/*
 * Checks how answers of the widget backend are sorted into data, a known state or a failure, and
 * how pictures are turned into data addresses. A mock takes the place of the global `fetch`, so
 * each test decides what comes back for data and pictures alike.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { MoversPayload, WidgetRow } from '@formats/widgetData';
import { fetchWidgetPayload, inlineThumbnails, MAX_CARD_BYTES } from './exchange';
import { FALLBACK_DISPLAY, type WidgetConfig } from './records';

const ask = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', ask);
// `mockReset` returns the mock, and Vitest would call a function returned from here as a cleanup;
// `void` prevents that.
beforeEach(() => void ask.mockReset());

const CARD: WidgetConfig = { kind: 'card', itemId: 7 };
const ANSWER = { success: true, type: 'card', itemId: 7, name: 'Ember Fox', priceText: null };
const failed = { kind: 'failed' };

// A state counts only with its own status and for this kind of widget, so a missing list is a
// failure for a card. A complete answer still needs status 200, `success` as a real true and the
// item that was asked for.
test.each([
  [200, ANSWER, { kind: 'ok', payload: ANSWER }],
  [200, { ...ANSWER, success: 'true' }, failed],
  [200, { ...ANSWER, itemId: 8 }, failed],
  [200, { ...ANSWER, type: 'movers', rows: [] }, failed],
  [200, null, failed],
  [401, { state: 'signed_out' }, { kind: 'state', state: 'signed_out' }],
  [401, { error: 'expired' }, failed],
  [404, { state: 'card_missing' }, { kind: 'state', state: 'card_missing' }],
  [404, { state: 'list_missing' }, failed],
  [500, ANSWER, failed],
])('an answer of %s with %j', async (status, body, result) => {
  ask.mockResolvedValueOnce(Response.json(body, { status }));
  expect(await fetchWidgetPayload(CARD, 'key', FALLBACK_DISPLAY)).toEqual(result);
});

test('pages instead of data and a lost network are failures like any other', async () => {
  ask.mockResolvedValueOnce(new Response('<html>', { status: 401 }));
  expect(await fetchWidgetPayload(CARD, 'key', FALLBACK_DISPLAY)).toEqual(failed);
  ask.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  expect(await fetchWidgetPayload(CARD, 'key', FALLBACK_DISPLAY)).toEqual(failed);
});

/**
 * The parameter after the semicolon must not reach the data address.
 */
const picture = (bytes: number, type = 'image/webp; charset=binary') =>
  new Response(new Uint8Array(bytes), { headers: { 'content-type': type } });

test('a card keeps a picture up to the limit', async () => {
  const payload = { ...ANSWER, imageUrl: 'https://pictures.example/7.webp' } as never;
  // The limit itself is still allowed; one byte more gives null.
  ask.mockResolvedValueOnce(picture(MAX_CARD_BYTES));
  expect(await inlineThumbnails(payload)).toMatchObject({
    imageUrl: expect.stringMatching(/^data:image\/webp;base64,AAAA/),
  });
  ask.mockResolvedValueOnce(picture(MAX_CARD_BYTES + 1));
  expect(await inlineThumbnails(payload)).toMatchObject({ imageUrl: null });
});

test('each picture of a list is fetched once, and one that is none leaves its place empty', async () => {
  // Three zero bytes become exactly "AAAA" in base64, without padding.
  ask.mockImplementation(async (address) =>
    picture(3, String(address).includes('page') ? 'text/html' : undefined),
  );
  const rows = ['same', 'same', 'page'].map((name) => ({ imageUrl: `https://pictures.example/${name}` }));
  const payload = { type: 'movers', rows: rows as WidgetRow[] } as MoversPayload;
  const inlined = (await inlineThumbnails(payload)) as MoversPayload;
  expect(inlined.rows.map(({ imageUrl }) => imageUrl)).toEqual([
    'data:image/webp;base64,AAAA',
    'data:image/webp;base64,AAAA',
    null,
  ]);
  // Three rows name two addresses, and the rows with the same one share its request.
  expect(ask).toHaveBeenCalledTimes(2);
});
