/**
 * Moves an outline until what it frames looks most like a certain card. A wrong border costs a true likeness many bits, a
 * stray one next to none: so this also tells the two apart.
 */
import { hashField } from '@formats/pictureHash';
import type { HashPair, Point, Quad } from '../cards';
import { totalDistance, type Distance, type HashIndex } from '../hashIndex';
import { fieldOf } from './field';
import { placesOn } from './geometry';
import type { Scene } from './scene';

export interface Fit extends Distance {
  readonly corners: Quad;
  readonly hash: HashPair;
}

/** A way to move the four corners, each across and down. */
type Move = readonly [number, number, number, number, number, number, number, number];

/** Shift, scale, rotate, shear. */
const MOVES: readonly Move[] = [
  [1, 0, 1, 0, 1, 0, 1, 0],
  [0, 1, 0, 1, 0, 1, 0, 1],
  [-1, 0, 1, 0, 1, 0, -1, 0],
  [0, -1, 0, -1, 0, 1, 0, 1],
  [0, -1, 0, 1, 0, 1, 0, -1],
  [1, 0, 1, 0, -1, 0, -1, 0],
];

/** For an outline whose shape is known: shift, scale, rotate. */
export const RIGID_MOVES: readonly Move[] = [
  [1, 0, 1, 0, 1, 0, 1, 0],
  [0, 1, 0, 1, 0, 1, 0, 1],
  [-0.7, -1.4, 0.7, -1.4, 0.7, 1.4, -0.7, 1.4],
  [1, -1, 1, 1, -1, 1, -1, -1],
];

/** In card widths. */
const NEAR_STEPS = [0.02, 0.01];

export function fitTo(
  scene: Scene,
  from: Quad,
  index: HashIndex,
  entry: number,
  steps: readonly number[] = NEAR_STEPS,
  moves: readonly Move[] = MOVES,
): Fit {
  const look = (corners: Quad): Fit => {
    const hash = hashField(fieldOf(scene, corners));
    return { corners, hash, ...index.distance(hash, entry) };
  };
  let best = look(from);
  for (const step of steps) {
    for (const move of moves) {
      for (const way of [step, -step]) {
        const place = placesOn(best.corners);
        const corner = (at: number, across: number, down: number): Point =>
          // Scales vertical steps, so that they are as long as horizontal ones.
          place(across + move[2 * at]! * way, down + move[2 * at + 1]! * way * 0.7);
        const next = look([corner(0, 0, 0), corner(1, 1, 0), corner(2, 1, 1), corner(3, 0, 1)]);
        if (totalDistance(next) < totalDistance(best)) best = next;
      }
    }
  }
  return best;
}
