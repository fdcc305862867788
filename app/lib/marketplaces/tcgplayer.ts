/** Links to TCGplayer, which sells each printing of a card as a product of its own. */
import { TCGPLAYER_AFFILIATE_PREFIX, TCGPLAYER_PRODUCT_PAGE } from '@app/config/marketplaces';
import { STRAVO_ANON_KEY, STRAVO_SUPABASE_URL } from '@app/config/stravo';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { ItemId } from '@app/lib/catalog/regions';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { createTimedFetch } from '@app/lib/supabase/timedFetch';
import { fallback, filledText, numericId, object, validOf } from '@app/utils/validation';

/**
 * Goes to createTimedFetch as the limit of the one request that this module makes.
 */
export const PRODUCTS_REQUEST_TIMEOUT_MS = 12_000;
export const PRODUCTS_CACHE_MAX = 200;

/** The product of each printing that has one. */
export type TcgplayerProducts = ReadonlyMap<VariantCode, number>;

const timedFetch = createTimedFetch(undefined, PRODUCTS_REQUEST_TIMEOUT_MS, {});

const productRows = fallback(validOf(object({ variant_id: filledText, source_item_id: numericId })), []);

export async function fetchTcgplayerProducts(itemId: ItemId): Promise<TcgplayerProducts> {
  // Rows without a variant are left out by the server, since the variant becomes the key of the
  // map.
  const query = `select=source_item_id,variant_id&item_id=eq.${itemId}&source=eq.tcgp&variant_id=not.is.null`;
  const response = await timedFetch(`${STRAVO_SUPABASE_URL}/rest/v1/item_maps?${query}`, {
    headers: { apikey: STRAVO_ANON_KEY, Authorization: `Bearer ${STRAVO_ANON_KEY}` },
  });
  // fetch resolves for error statuses too. Throwing makes the promise reject, so that
  // loadTcgplayerProducts forgets the entry instead of keeping an empty answer.
  if (!response.ok) throw new Error(`item_maps HTTP ${response.status}`);
  const rows = productRows(await response.json());
  // If two rows name the same variant, the later one wins.
  return new Map(rows.map(({ variant_id, source_item_id }) => [variant_id, source_item_id]));
}

interface Entry {
  loading: Promise<TcgplayerProducts>;
  products?: TcgplayerProducts;
}

/** In the order in which they were asked for. */
const entries = new Map<ItemId, Entry>();

export function loadTcgplayerProducts(itemId: ItemId): Promise<TcgplayerProducts> {
  const known = entries.get(itemId);
  // Callers who ask while a request is under way share its promise. A hit doesn't move the entry,
  // so the cache drops what was first asked for, not what was least used.
  if (known) return known.loading;
  const entry: Entry = { loading: fetchTcgplayerProducts(itemId) };
  entries.set(itemId, entry);
  // A Map iterates in the order of insertion. The 201st entry makes the size exceed 200, and the
  // first key goes.
  const [oldest] = entries.keys();
  if (entries.size > PRODUCTS_CACHE_MAX) entries.delete(oldest!);
  // A failed load is forgotten, so that the next call tries again. By then the entry may have been
  // dropped and the item asked for anew, hence the comparison: a late failure must not delete its
  // successor.
  entry.loading.then(
    (products) => (entry.products = products),
    () => entries.get(itemId) === entry && entries.delete(itemId),
  );
  return entry.loading;
}

export const peekTcgplayerProducts = (itemId: ItemId): TcgplayerProducts | undefined =>
  entries.get(itemId)?.products;

/** Null for cards that it doesn't sell. */
export function getTcgPlayerLink(item: CatalogItem | null | undefined, productId?: number): string | null {
  if (!item || item.categoryId === 1001) return null;
  return TCGPLAYER_AFFILIATE_PREFIX + encodeURIComponent(`${TCGPLAYER_PRODUCT_PAGE}${productId ?? item.id}`);
}
