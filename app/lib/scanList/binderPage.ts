/**
 * The rows of one binder page. They stand at the top of the list in reading order, also those that the user chose
 * later, until something else is added above them.
 */
export class BinderPage {
  /** In the order in which they were added. */
  #ids: readonly number[] = [];
  /** Their places on the page. */
  readonly #orders = new Map<number, number>();

  constructor(readonly token: number) {}

  get rowIds(): readonly number[] {
    return this.#ids;
  }

  /** Returns the list with the new rows in it: on top, unless all places are known. */
  add(newIds: readonly number[], orders: ReadonlyMap<number, number>, listed: readonly number[]): number[] {
    const head = listed.slice(0, this.#ids.length);
    this.#ids = [...this.#ids, ...newIds];
    for (const [id, order] of orders) this.#orders.set(id, order);

    const orderOf = (id: number) => this.#orders.get(id);
    const isWhole = head.length > 0 && [...newIds, ...head].every((id) => orderOf(id) !== undefined);
    if (!isWhole) return [...newIds, ...listed];
    const sorted = [...newIds, ...head].sort((a, b) => orderOf(a)! - orderOf(b)! || a - b);
    return [...sorted, ...listed.slice(head.length)];
  }

  remove(rowIds: ReadonlySet<number>): void {
    this.#ids = this.#ids.filter((id) => !rowIds.has(id));
  }

  /** Its rows in the order of the list, which may have dropped some. */
  listedIn(listed: readonly number[]): number[] {
    return listed.filter((id) => this.#ids.includes(id));
  }
}
