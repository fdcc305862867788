interface Levels {
  from: string;
  to: string;
  high: string;
  low: string;
}

/** Tells screen readers what a glance at the line shows: its first, last, highest and lowest value. */
export const levelsOf = (values: readonly number[], formatValue: (value: number) => string): Levels => ({
  from: formatValue(values[0]!),
  to: formatValue(values.at(-1)!),
  high: formatValue(Math.max(...values)),
  low: formatValue(Math.min(...values)),
});
