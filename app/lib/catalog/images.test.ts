/*
 * Checks how a stored picture reference turns into an address, and how a product picture's address
 * is rewritten for each size, with the service's base address mocked to a fixed one.
 */
import { expect, test, vi } from 'vitest';

vi.mock('@app/config/stravo', () => ({ STRAVO_SUPABASE_URL: 'https://cards' }));

import { TCGPLAYER_PICTURE_HOST } from '@app/config/marketplaces';
import { imageUrl, resolveStoredImageUrl } from './images';

// Spaces are trimmed first, so a blank text counts as no picture just as null does.
test.each([
  [' cards/sv1/001.png ', 'https://cards/storage/v1/object/public/assets/cards/sv1/001.png'],
  ['//host/a.png', 'https://host/a.png'],
  ['HTTPS://host/a.png', 'HTTPS://host/a.png'],
  [' ', null],
  [null, null],
])('%j lies at %s', (stored, address) => expect(resolveStoredImageUrl(stored)).toBe(address));

const product = (end: string, scheme = 'https') => `${scheme}://${TCGPLAYER_PICTURE_HOST}/product/12_${end}`;

test('a product picture is asked for in a fitting size', () => {
  const sizes = (image: string) =>
    (['thumb', 'grid', 'detail'] as const).map((size) => imageUrl({ image }, size));
  const all = [product('200w.jpg'), product('400w.jpg'), product('in_1000x1000.jpg')];
  expect(sizes(product('in_1000x1000.jpg'))).toEqual(all);
  expect(sizes(product('200w.jpg'))).toEqual(all);
  // A query string, plain http or an unknown size name keeps the pattern from matching, so all
  // three sizes give the stored address back unchanged.
  for (const other of [product('200w.jpg?x'), product('200w.jpg', 'http'), product('big.jpg')])
    expect(new Set(sizes(other))).toEqual(new Set([other]));
  expect(imageUrl(undefined, 'grid')).toBeNull();
});
