interface Levels {
  from: string;
  to: string;
  high: string;
  low: string;
}

/** What eyes take from a line at once, for the words in its place. */
export const levelsOf = (values: readonly number[], formatValue: (value: number) => string): Levels => ({
  from: formatValue(values[0]!),
  to: formatValue(values.at(-1)!),
  high: formatValue(Math.max(...values)),
  low: formatValue(Math.min(...values)),
});
