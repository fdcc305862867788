/*
 * Turns a back's hash into a paint function for a drawn card. Each bit used sets the sign of one
 * cosine wave, and the waves are summed once into a grid of greys that the function looks up.
 */
import type { BackHash } from '../backs';
import type { Scene } from './scene';

const SIDE = 64;

/** Paints a picture that has the given hash, by adding up waves whose signs are the hash's bits. */
export function paintBack({ hash64, hash256 }: BackHash): NonNullable<Scene['paint']> {
  // Highest bit first: the digit a gives 1, -1, 1, -1.
  const signs = (digits: string) =>
    [...digits].flatMap((digit) => [8, 4, 2, 1].map((bit) => (parseInt(digit, 16) & bit ? 1 : -1)));
  const [slow, all] = [signs(hash64), signs(hash256)];
  const cells = Array.from({ length: SIDE ** 2 }, (_, cell) => {
    const [x, y] = [((cell % SIDE) + 0.5) / SIDE, (Math.floor(cell / SIDE) + 0.5) / SIDE];
    let grey = 128;
    for (let wave = 1; wave < 256; wave++) {
      const [across, down] = [wave % 16, wave >> 4];
      // Wave 0 is flat and has no bit, hence the -1: wave 17, one across and one down, reads
      // `slow[8]`.
      const sign = across < 8 && down < 8 ? slow[down * 8 + across - 1] : all[wave - 1];
      grey += 3 * sign! * Math.cos(Math.PI * across * x) * Math.cos(Math.PI * down * y);
    }
    return grey;
  });
  return (x, y) => {
    // Both x and y must stay below 1, or the index leaves its row or the grid.
    const grey = cells[Math.floor(y * SIDE) * SIDE + Math.floor(x * SIDE)]!;
    return [grey * 0.75, grey * 0.85, grey * 1.25];
  };
}
