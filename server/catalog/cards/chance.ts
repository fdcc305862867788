import type { Dice } from '../dice.ts';

/** Some of a list without repeats, the heavier ones more likely and earlier. */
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
