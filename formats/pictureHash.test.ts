/*
 * Draws grey pictures from a numeric seed, hashes them and counts the bits in which two hashes
 * differ. A picture that is shrunk, lit differently or printed over must stay within a small
 * distance of itself, while other pictures must lie clearly further away. The limits leave a gap
 * between the two cases: at most 8 against more than 18 of 64 bits, and at most 50 against more
 * than 82 of 256.
 */
import { describe, expect, it } from 'vitest';
import { greyOf, hashPicture, type GreyPicture } from './pictureHash';

/** A picture of soft patches, the same at every size. */
function picture(
  seed: number,
  width = 180,
  light: (grey: number, x: number) => number = (grey) => grey,
): GreyPicture {
  const height = Math.round((width * 88) / 63);
  const patches = Array.from({ length: 40 }, (_, patch) => {
    // A repeatable fraction from 0 up to 1: the same seed, patch and salt give the same roll, and
    // the width plays no part.
    const roll = (salt: number) => Math.abs(Math.sin(seed * 97.3 + patch * 13.7 + salt * 5.1) * 4375.5) % 1;
    return { x: roll(1), y: roll(2) * 0.7, size: 0.03 + roll(3) * 0.15, lift: roll(4) < 0.5 ? -70 : 70 };
  });
  const pixels = Float32Array.from({ length: width * height }, (_, at) => {
    const x = (at % width) / width;
    const y = Math.floor(at / width) / height;
    let grey = 128;
    for (const patch of patches) {
      const far = (x - patch.x) ** 2 + (y - patch.y) ** 2;
      // A patch adds its full lift of 70 at its centre and about 26 at a distance of `size`.
      grey += patch.lift * Math.exp(-far / patch.size ** 2);
    }
    return light(grey, x);
  });
  return { pixels, width, height };
}

/**
 * Without the padding, "1" would give one bit instead of "0001" and shift all bits after it.
 */
const bits = (hash: string) =>
  [...hash].map((digit) => parseInt(digit, 16).toString(2).padStart(4, '0')).join('');

function distances(one: GreyPicture, other: GreyPicture): [number, number] {
  const [a, b] = [hashPicture(one), hashPicture(other)];
  const differing = (left: string, right: string) =>
    [...bits(left)].filter((bit, at) => bit !== bits(right)[at]).length;
  return [differing(a.hash64, b.hash64), differing(a.hash256, b.hash256)];
}

describe('picture hash', () => {
  it('is 16 and 64 hexadecimal digits with half of their bits set', () => {
    const { hash64, hash256 } = hashPicture(picture(1));
    expect(hash64).toMatch(/^[0-9a-f]{16}$/);
    expect(hash256).toMatch(/^[0-9a-f]{64}$/);
    expect(bits(hash64).replaceAll('0', '')).toHaveLength(32);
    expect(bits(hash256).replaceAll('0', '')).toHaveLength(128);
  });

  it.each([
    ['photographed smaller', picture(1, 97)],
    ['smaller than the hash looks', picture(1, 30)],
    ['in dim light', picture(1, 180, (grey) => grey * 0.4 + 10)],
    ['in slanting light', picture(1, 180, (grey, x) => grey + 80 * x)],
  ])('stays close to itself %s', (_, seen) => {
    const [near64, near256] = distances(picture(1), seen);
    expect(near64).toBeLessThanOrEqual(8);
    expect(near256).toBeLessThanOrEqual(50);
  });

  it('leaves the printed name and the text below the drawing nearly out of account', () => {
    const card = picture(1);
    // The spread alone would share the pixels, and the fills below would change `card` too.
    const printed = { ...card, pixels: Float32Array.from(card.pixels) };
    // Rounds to a whole row before multiplying: at 251 rows, 0.02 gives row 5, which starts at
    // pixel 900.
    const line = (share: number) => Math.round(card.height * share) * card.width;
    printed.pixels.fill(255, line(0.02), line(0.07));
    printed.pixels.fill(0, line(0.6));
    const [near64, near256] = distances(card, printed);
    expect(near64).toBeLessThanOrEqual(8);
    expect(near256).toBeLessThanOrEqual(50);
  });

  it('tells other pictures, and the same one upside down, apart', () => {
    const card = picture(1);
    // Pixels lie row by row, so reversing them turns the picture by 180 degrees.
    const turned = { ...card, pixels: Float32Array.from(card.pixels).reverse() };
    for (const other of [picture(2), picture(3), picture(4), turned]) {
      const [far64, far256] = distances(card, other);
      expect(far64).toBeGreaterThan(18);
      expect(far256).toBeGreaterThan(82);
    }
  });

  it('weighs colours as the eye does', () => {
    const { pixels } = greyOf([255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255], 4, 1);
    expect([...(pixels as Uint8Array)]).toEqual([76, 149, 28, 255]);
  });
});
