const NO_IDS: readonly number[] = [];

/**
 * The binder page that was scanned last. Its rows stand at the top of the list in reading order, also those that the user
 * chose later, until something else is added above them.
 */
export function createBinderPage() {
  /** The number of the page that lasts, if any does. */
  let token: number | undefined;
  let pages = 0;
  /** In the order in which they were added. */
  let rowIds = NO_IDS;
  /** In the order of the list, which may have dropped some. */
  let listedIds = NO_IDS;
  /** The rows' places on the page. */
  const orders = new Map<number, number>();

  function end() {
    token = undefined;
    rowIds = listedIds = NO_IDS;
    orders.clear();
  }

  return {
    get rowIds() {
      return rowIds;
    },
    get listedIds() {
      return listedIds;
    },

    /** Returns the new page's number. */
    begin(): number {
      end();
      token = ++pages;
      return token;
    },
    end,

    /**
     * Returns the list with the new rows in it: on top, unless all places on the page are known. Rows of no page or another
     * one end this page.
     */
    add(
      batch: number | undefined,
      newIds: readonly number[],
      places: ReadonlyMap<number, number>,
      listed: readonly number[],
    ): number[] {
      if (token === undefined || token !== batch) {
        end();
        return [...newIds, ...listed];
      }
      const head = listed.slice(0, rowIds.length);
      rowIds = [...rowIds, ...newIds];
      for (const [id, place] of places) orders.set(id, place);

      const isWhole = head.length > 0 && [...newIds, ...head].every((id) => orders.has(id));
      if (!isWhole) return [...newIds, ...listed];
      const sorted = [...newIds, ...head].sort((a, b) => orders.get(a)! - orders.get(b)! || a - b);
      return [...sorted, ...listed.slice(head.length)];
    },

    /** The page ends with its last row. */
    remove(gone: ReadonlySet<number>): void {
      rowIds = rowIds.filter((id) => !gone.has(id));
      if (rowIds.length === 0) end();
    },

    /** To be called whenever the list has become another. */
    follow(listed: readonly number[]): void {
      if (rowIds.length > 0) listedIds = listed.filter((id) => rowIds.includes(id));
    },
  };
}
