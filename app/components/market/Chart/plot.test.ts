/*
 * Pins down where `plotOf` puts a line in a plot 160 high: values that hardly differ at 152, 8
 * above the bottom, a real range from 8 to 152.
 */
import { expect, test } from 'vitest';
import { plotOf } from './plot';

const series = (...values: number[]) => values.map((value, day) => ({ timestamp: day * 86_400_000, value }));

test('a line is level where the value changes by less than a cent', () => {
  const heights = (plot: ReturnType<typeof plotOf>) => plot!.line.map(({ y }) => Math.round(y));
  const level = plotOf(series(41_197.000000007, 41_197), 300, 160);
  expect(new Set(heights(level))).toEqual(new Set([152]));
  expect(level!.lowest).toBeNull();
  expect(plotOf(series(4, 4.5, 4), 300, 160)).toMatchObject({ highest: { y: 8 }, lowest: { y: 152 } });
});
