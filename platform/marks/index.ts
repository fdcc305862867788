/** Named moments on the page's performance timeline, where the browser's own tools show them too. */

/** Sets a mark at the present moment, or at `at` milliseconds after the page's start. */
export function mark(name: string, at?: number): void {
  performance.mark(name, { startTime: at });
}

/** Milliseconds from the page's start to the first mark of that name. */
export const markedAt = (name: string): number | undefined =>
  performance.getEntriesByName(name, 'mark')[0]?.startTime;
