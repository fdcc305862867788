/** How a collection's value has changed along its line; the app and its home-screen widgets tell the same. */
import { convertUsd, type MoneyStyle } from './money.ts';

type Line = readonly { value: number }[];

/**
 * If the first value is a smaller part of the largest than this, the collection was still being entered then, and a
 * change in percent would mean nothing.
 */
const SMALLEST_START = 0.01;
const LARGEST_PCT = 999;

/** The change in percent with one decimal; null where it would mean nothing. */
export function meaningfulChangePct(line: Line): number | null {
  const largest = line.reduce((most, { value }) => Math.max(most, value), 0);
  const [first = 0, last = 0] = [line[0]?.value, line.at(-1)?.value];
  if (line.length < 2 || first <= 0 || first < largest * SMALLEST_START) return null;
  const rounded = Math.round((last / first - 1) * 1000) / 10;
  return Math.abs(rounded) > LARGEST_PCT ? null : rounded;
}

interface ValueChange {
  /** 0 where the change rounds to nothing. */
  sign: -1 | 0 | 1;
  /** US dollars; 0 where the change rounds to nothing. */
  usd: number;
  pct: number | null;
}

export function valueChange(line: Line, money: Pick<MoneyStyle, 'rate'> | null): ValueChange | null {
  const [first, last] = [line[0], line.at(-1)];
  if (!first || !last) return null;
  const usd = last.value - first.value;
  const shown = convertUsd(usd, money) ?? usd;
  const isNothing = Math.round(Math.abs(shown) * 100) === 0;
  return {
    sign: isNothing ? 0 : shown > 0 ? 1 : -1,
    usd: isNothing ? 0 : usd,
    pct: line.length > 1 ? meaningfulChangePct(line) : first.value > 0 ? 0 : null,
  };
}
