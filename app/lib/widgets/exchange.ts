/**
 * Requests a widget's data from the backend. A token stands for the user, since widgets have no session. Nothing here
 * throws: a failure is a result that the widget can draw.
 */
import { request } from '@platform/http';
import type { MissingState, WidgetPayload, WidgetRequest } from '@formats/widgetData';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { imageUrl, type ImageSize } from '@app/lib/catalog/images';
import { createRegionPinnedFetch } from '@app/lib/supabase';
import {
  fieldsOf,
  INVALID,
  isObject,
  listOf,
  nullable,
  number,
  object,
  text,
  where,
  type Schema,
} from '@app/utils/validation';
import type { WidgetConfig, WidgetDisplay, WidgetKind } from './records';

export const WIDGET_API_URL = `${SUPABASE_URL}/functions/v1/get-widget-data`;
export const ROWS_LIMIT = 10;
/** In bytes. Pictures become part of the answer that is kept, and of the drawing. */
export const MAX_CARD_BYTES = 262_144;
const CARD_PICTURE = { size: 'grid', maxBytes: MAX_CARD_BYTES } as const;
const ROW_PICTURE = { size: 'thumb', maxBytes: 102_400 } as const;

const ANSWER_LIMIT_MS = 12_000;
const PICTURE_LIMIT_MS = 6000;

export type WidgetFetchResult =
  { kind: 'ok'; payload: WidgetPayload } | { kind: 'state'; state: MissingState } | { kind: 'failed' };

const FAILED: WidgetFetchResult = { kind: 'failed' };

/** The state that a widget shows when the list, card or watchlist that it was set to has been deleted. */
const MISSING: Readonly<Record<WidgetKind, MissingState | null>> = {
  portfolio: 'list_missing',
  movers: null,
  card: 'card_missing',
  watchlist: 'watchlist_missing',
};

const send = createRegionPinnedFetch(request);

export function requestBody(
  config: WidgetConfig,
  widgetToken: string,
  display: WidgetDisplay,
): WidgetRequest {
  switch (config.kind) {
    case 'portfolio':
      return { widgetToken, type: 'portfolio', listId: config.listId, display };
    case 'movers': {
      const { source, region } = config;
      return { widgetToken, type: 'movers', source, region, limit: ROWS_LIMIT, display };
    }
    case 'card':
      return { widgetToken, type: 'card', itemId: config.itemId, display };
    case 'watchlist': {
      const { watchlistId } = config;
      return { widgetToken, type: 'watchlist', watchlistId, limit: ROWS_LIMIT, display };
    }
  }
}

const exactly = (wanted: unknown) => where((value) => value === wanted);
const rows = listOf(where(isObject));

/** The schema for an answer that holds everything a widget with these settings needs to be drawn. */
function payloadFor(config: WidgetConfig): Schema<unknown> {
  const type = exactly(config.kind);
  switch (config.kind) {
    case 'portfolio':
      return object({ type, valueText: text });
    case 'movers':
      return object({ type, rows });
    case 'card':
      return object({ type, itemId: exactly(config.itemId), name: text, priceText: nullable(text) });
    case 'watchlist':
      return object({
        type,
        watchlistId: exactly(config.watchlistId),
        rows,
        upCount: number,
        downCount: number,
      });
  }
}

export const isPayloadFor = (config: WidgetConfig, value: unknown): value is WidgetPayload =>
  payloadFor(config)(value) !== INVALID;

export async function fetchWidgetPayload(
  config: WidgetConfig,
  token: string,
  display: WidgetDisplay,
): Promise<WidgetFetchResult> {
  try {
    const response = await send(WIDGET_API_URL, {
      method: 'POST',
      headers: { apikey: SUPABASE_KEY, 'Content-Type': 'application/json' },
      body: JSON.stringify(requestBody(config, token, display)),
      signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
    });
    const answer: unknown = await response.json();
    const { state, success } = fieldsOf(answer);
    const missing = { 401: 'signed_out', 404: MISSING[config.kind] }[response.status] as MissingState | null;
    if (missing && state === missing) return { kind: 'state', state: missing };
    const isWhole = response.status === 200 && success === true && isPayloadFor(config, answer);
    return isWhole ? { kind: 'ok', payload: answer } : FAILED;
  } catch {
    return FAILED;
  }
}

/** The picture is named as the catalogue names it. */
async function pictureAsText(
  stored: string,
  { size, maxBytes }: { size: ImageSize; maxBytes: number },
): Promise<string | null> {
  const address = imageUrl({ image: stored }, size);
  if (!address) return null;
  try {
    const response = await request(address, { signal: AbortSignal.timeout(PICTURE_LIMIT_MS) });
    const type = (response.headers.get('content-type') ?? '').split(';')[0]!.trim();
    if (!response.ok || !type.startsWith('image/')) return null;
    const bytes = new Uint8Array(await response.arrayBuffer());
    if (bytes.length === 0 || bytes.length > maxBytes) return null;
    const letters = Array.from(bytes, (byte) => String.fromCharCode(byte));
    return `data:${type};base64,${btoa(letters.join(''))}`;
  } catch {
    return null;
  }
}

/** Puts the pictures into the answer as texts, or none where one can't be fetched. */
export async function inlineThumbnails(payload: WidgetPayload): Promise<WidgetPayload> {
  switch (payload.type) {
    case 'portfolio':
      return payload;
    case 'card': {
      const picture = payload.imageUrl;
      return picture ? { ...payload, imageUrl: await pictureAsText(picture, CARD_PICTURE) } : payload;
    }
    default: {
      const pictures = new Map<string, Promise<string | null>>();
      const pictureOf = (address: string) => {
        const picture = pictures.get(address) ?? pictureAsText(address, ROW_PICTURE);
        pictures.set(address, picture);
        return picture;
      };
      const rows = payload.rows.map(async (row) =>
        row.imageUrl ? { ...row, imageUrl: await pictureOf(row.imageUrl) } : { ...row },
      );
      return { ...payload, rows: await Promise.all(rows) };
    }
  }
}
