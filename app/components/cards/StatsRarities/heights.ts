/** How high each header was when it was last seen, so that its placeholder leaves the list where it will stay. */
const heights = new Map<string, number>();

/** Undefined for a header that wasn't seen yet; 0 for one that had nothing to show. */
export const heightOf = (layoutKey: string | undefined): number | undefined =>
  layoutKey === undefined ? undefined : heights.get(layoutKey);

export function rememberHeight(layoutKey: string | undefined, height: number): void {
  if (layoutKey !== undefined) heights.set(layoutKey, height);
}
