/** Named moments on the page's performance timeline, where the browser's own tools show them too. */

export function mark(name: string): void {
  performance.mark(name);
}

/** Milliseconds from the page's start to the first mark of that name. */
export const markedAt = (name: string): number | undefined =>
  performance.getEntriesByName(name, 'mark')[0]?.startTime;
