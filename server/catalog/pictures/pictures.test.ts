/*
 * Checks the pictures from the outside: faces go in, and the encoded pictures or hashes that come
 * out are compared. The central concern is that a hash computed from a face alone matches the one
 * taken from the pixels of its drawn card, and that reprints stay close while other drawings stay
 * apart. The remaining tests cover repeatability, printable names, transparent backgrounds and
 * portraits. Faces are derived from an illustration number, so no test depends on chance.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { greyOf, hashPicture, type PictureHash } from '@formats/pictureHash';
import { describe, expect, it } from 'vitest';
import { drawCard, drawSealed, drawSetLogo, drawSetSymbol, hashCard, type CardFace } from './index';
import { printable } from './text';
import { portrait } from '../portraits.ts';

const TYPES = [
  'Grass',
  'Fire',
  'Water',
  'Lightning',
  'Psychic',
  'Fighting',
  'Darkness',
  'Metal',
  'Fairy',
  'Dragon',
];
const RARITIES = [
  'Common',
  'Holo Rare',
  'Double Rare',
  'Illustration Rare',
  'Hyper Rare',
  'Secret Rare',
  'Promo',
];
const set = { id: 7, code: 'FLT', name: 'First Light', symbol: 3 };

/**
 * The remainders choose the fields: illustration 13 is a trainer of type Lightning with rarity
 * Promo. Fields in `print` win because they are spread last, but kind and hp are worked out before
 * that, so overriding kind leaves hp as it was.
 */
function card(illustration: number, print: Partial<CardFace> = {}): CardFace {
  const kind = (['pokemon', 'pokemon', 'pokemon', 'trainer', 'energy'] as const)[illustration % 5]!;
  return {
    illustration,
    variation: 0,
    name: `Mossling ${illustration % 40}`,
    kind,
    types: [TYPES[illustration % TYPES.length]!],
    hp: kind === 'pokemon' ? 90 : undefined,
    number: `${illustration}/198`,
    rarity: RARITIES[illustration % RARITIES.length],
    artist: 'Mira Holt',
    set,
    ...print,
  };
}

/**
 * Counts the differing bits of two hex strings. Each turn of the loop clears the lowest set bit: c
 * and a differ by 0110, which becomes 0100 and then 0, giving 2.
 */
function distance(one: string, other: string): number {
  let difference = BigInt(`0x${one}`) ^ BigInt(`0x${other}`);
  let bits = 0;
  for (; difference > 0n; difference &= difference - 1n) bits++;
  return bits;
}
/**
 * Both limits are inclusive, and both hashes have to keep to theirs.
 */
const within = (one: PictureHash, other: PictureHash, near64: number, near256: number) =>
  distance(one.hash64, other.hash64) <= near64 && distance(one.hash256, other.hash256) <= near256;

/**
 * Decodes the picture and returns its RGBA bytes, four to a pixel, row by row.
 */
async function pixelsOf(picture: Uint8Array) {
  const image = await loadImage(Buffer.from(picture));
  const context = createCanvas(image.width, image.height).getContext('2d');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, image.width, image.height);
}

describe('cards', () => {
  it('are recognised by the hash that was made without drawing them', async () => {
    const hashes = Array.from({ length: 400 }, (_, illustration) => hashCard(card(illustration)));
    // A step of 29 shares no factor with the 5 kinds, 7 rarities or 10 types, so the 14 cards
    // drawn here include each of them at least once. All 400 cards are still hashed, as rivals for
    // the nearest match.
    for (let illustration = 0; illustration < 400; illustration += 29) {
      const { data, width, height } = await pixelsOf(await drawCard(card(illustration)));
      const seen = hashPicture(greyOf(data, width, height));
      expect(within(seen, hashes[illustration]!, 18, 70)).toBe(true);
      // Finds the index of the closest hash, which equals the illustration number because the
      // array was built in that order. On a tie the earlier index stays.
      const nearest = hashes.reduce(
        (best, hash, at) =>
          distance(hash.hash256, seen.hash256) < distance(hashes[best]!.hash256, seen.hash256) ? at : best,
        0,
      );
      expect(nearest).toBe(illustration);
    }
  });

  it('keep close hashes as reprints in other frames, and far ones as other drawings of the same name', () => {
    let mistaken = 0;
    for (let illustration = 0; illustration < 200; illustration++) {
      const hash = hashCard(card(illustration));
      // The variation runs from 1 to 4, never 0, which is the one that the original has.
      const print = { variation: 1 + (illustration % 4), rarity: 'Common', set: { ...set, id: 8 } };
      expect(within(hash, hashCard(card(illustration, print)), 16, 96)).toBe(true);
      // Basic energies look alike on purpose, and nobody needs to tell their printings apart by camera.
      if (card(illustration).kind === 'energy') continue;
      // Name, type and kind stay those of the first card, so a difference in the hash comes from
      // the illustration number alone.
      const other = hashCard({ ...card(illustration), illustration: illustration + 1000 });
      // Two pairs of limits, each strict on one hash and looser on the other. Distances of 10 and
      // 90 count as mistaken by the first pair, while 14 and 80 fit neither.
      if (within(hash, other, 12, 96) || within(hash, other, 16, 64)) mistaken++;
    }
    // About one pair in two thousand is that similar by chance.
    expect(mistaken).toBeLessThan(2);
  });

  it('come out the same every time, and each reprint a little different', async () => {
    const [first, again, reprint] = await Promise.all(
      [card(3), card(3), card(3, { variation: 1 })].map(drawCard),
    );
    expect(again).toEqual(first);
    expect(reprint).not.toEqual(first);
  });

  it('write names only with letters that their own font has', () => {
    expect(printable('Nidoran♀ δ')).toBe('Nidoran F Delta');
    expect(printable('Flabébé’s Łódź ★')).toBe('Flabébé’s Łódź Star');
    expect(printable('リザード ex')).toBe('ex');
  });
});

it.each([
  ['a set’s mark', () => drawSetSymbol(set)],
  ['a set’s logo', () => drawSetLogo({ ...set, series: 'Dawn' })],
  ['a sealed product', () => drawSealed({ id: 4, name: 'First Light Tin', kind: 'tin', set })],
  ['a product of an unknown kind', () => drawSealed({ id: 5, name: 'First Light Mug', kind: 'mug', set })],
])('%s stands on nothing, with light and dark in it', async (_, draw) => {
  const { data, width, height } = await pixelsOf(await draw());
  // The fourth byte is the alpha of the top left pixel, which has to be fully transparent.
  expect(data[3]).toBe(0);
  // Keeps the byte offsets of nearly opaque pixels, so that faint edges can't pass for light or
  // dark. The sums of red, green and blue below can reach 765.
  const solid = Array.from({ length: width * height }, (_, at) => at * 4).filter((at) => data[at + 3]! > 250);
  expect(solid.some((at) => data[at]! + data[at + 1]! + data[at + 2]! > 700)).toBe(true);
  expect(solid.some((at) => data[at]! + data[at + 1]! + data[at + 2]! < 200)).toBe(true);
});

it('every species has portraits, and nothing else has', async () => {
  const { width, height } = await loadImage(Buffer.from((await portrait(25, 1))!));
  expect([width, height]).toEqual([192, 192]);
  expect(await portrait(25, 2)).not.toEqual(await portrait(25, 1));
  expect(await portrait(99_999, 1)).toBeUndefined();
});
