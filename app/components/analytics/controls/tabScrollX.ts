/** Spreads the tabs over what doesn't fit: the first stands at 0, the last at the end. */
export function tabScrollX(
  index: number,
  count: number,
  contentWidth: number,
  viewportWidth: number,
): number {
  const overflow = contentWidth - viewportWidth;
  if (overflow <= 0 || count < 2 || index <= 0) return 0;
  return Math.round((overflow * Math.min(index, count - 1)) / (count - 1));
}
