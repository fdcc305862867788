/** Seeded pseudo-random numbers: the same seed always gives the same sequence. */
export class Dice {
  #state: number;

  constructor(...seeds: number[]) {
    let state = 0x9e3779b9;
    for (const seed of seeds) state = scramble((state ^ seed) + 0x6d2b79f5);
    this.#state = state;
  }

  /** From 0 up to, but not including, 1. */
  roll(): number {
    this.#state = (this.#state + 0x6d2b79f5) | 0;
    return (scramble(this.#state) >>> 0) / 4294967296;
  }

  between(low: number, high: number): number {
    return low + (high - low) * this.roll();
  }

  /** A whole number from 0 up to, but not including, `end`. */
  below(end: number): number {
    return Math.floor(this.roll() * end);
  }

  pick<T>(choices: readonly T[]): T {
    return choices[this.below(choices.length)]!;
  }

  chance(share: number): boolean {
    return this.roll() < share;
  }

  /** Either 1 or -1. */
  side(): 1 | -1 {
    return this.chance(0.5) ? 1 : -1;
  }

  /** A generator for details. However many numbers it is asked for, this one's sequence stays the same. */
  apart(): Dice {
    return new Dice(this.#state, 77);
  }
}

/** Picks some of a list without repeats. Those with a higher weight are likelier and come earlier. */
export function sample<Each>(
  list: readonly Each[],
  count: number,
  dice: Dice,
  weight: (each: Each) => number = () => 1,
): Each[] {
  const waits = Float64Array.from(list, (each) => -Math.log(1 - dice.roll()) / weight(each));
  return Array.from(list.keys())
    .sort((a, b) => waits[a]! - waits[b]!)
    .slice(0, count)
    .map((index) => list[index]!);
}

export function seedOf(text: string): number {
  let seed = 2166136261;
  for (let at = 0; at < text.length; at++) seed = Math.imul(seed ^ text.charCodeAt(at), 16777619);
  return seed;
}

function scramble(value: number): number {
  value = Math.imul(value ^ (value >>> 16), 0x85ebca6b);
  value = Math.imul(value ^ (value >>> 13), 0xc2b2ae35);
  return value ^ (value >>> 16);
}
