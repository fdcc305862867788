import { Dice } from './dice.ts';

/**
 * Smooth noise between -1 and 1 (value noise): it has a random value at each whole number and runs smoothly between
 * them.
 */
export function wave(seed: number, at: number): number {
  const step = Math.floor(at);
  const share = at - step;
  const from = new Dice(seed, step).roll();
  const to = new Dice(seed, step + 1).roll();
  return (from + (to - from) * share * share * (3 - 2 * share)) * 2 - 1;
}
