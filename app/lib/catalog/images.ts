import { TCGPLAYER_PICTURE_HOST } from '@app/config/marketplaces';
import { STRAVO_SUPABASE_URL } from '@app/config/stravo';

/** For small rows and pickers, for grid cells, and for the card screen. */
export type ImageSize = 'thumb' | 'grid' | 'detail';

const ASSETS = `${STRAVO_SUPABASE_URL}/storage/v1/object/public/assets/`;

/** A marketplace offers each of its pictures in several sizes, which its addresses name at the end. */
const PRODUCT_PICTURE = new RegExp(
  `^(https://${TCGPLAYER_PICTURE_HOST.replaceAll('.', '\\.')}/product/[0-9]+)_(?:[0-9]+w|in_[0-9]+x[0-9]+)\\.jpg$`,
  'i',
);
const PRODUCT_SIZES: Readonly<Record<ImageSize, string>> = {
  thumb: '200w',
  grid: '400w',
  detail: 'in_1000x1000',
};

/** The address behind a picture that the catalogue names: its own, or a path in the service's public store. */
export function resolveStoredImageUrl(stored: string | null | undefined): string | null {
  const reference = stored?.trim();
  if (!reference) return null;
  if (/^https?:\/\//i.test(reference)) return reference;
  return reference.startsWith('//') ? `https:${reference}` : ASSETS + reference;
}

/** The address of an item's picture, in a fitting size where there are several. */
export function imageUrl(item: { image?: string | null } | null | undefined, size: ImageSize): string | null {
  const address = resolveStoredImageUrl(item?.image);
  const product = address === null ? null : PRODUCT_PICTURE.exec(address);
  return product ? `${product[1]}_${PRODUCT_SIZES[size] ?? PRODUCT_SIZES.detail}.jpg` : address;
}
