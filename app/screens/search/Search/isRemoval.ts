/** Whether the next list is the previous one with some entries taken out. */
export function isRemoval(previous: readonly string[], next: readonly string[]): boolean {
  let found = 0;
  for (const entry of previous) if (entry === next[found]) found++;
  return next.length < previous.length && found === next.length;
}
