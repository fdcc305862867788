/** Browsers lay out in parts of a pixel, which sizes that were worked out beforehand miss by less than this. */
const ROUNDING = 0.05;

/** Where each row of a list lies: rows that were drawn count as high as they were, all others as high as usual. */
export class RowHeights {
  readonly usual: number;
  readonly #measured = new Map<number, number>();
  /** The upper edges of the first rows, as far as anybody has asked since one of them changed. */
  readonly #tops = [0];

  constructor(usual: number) {
    this.usual = usual;
  }

  heightOf(row: number): number {
    return this.#measured.get(row) ?? this.usual;
  }

  /** Returns by how much the row is higher than was thought. */
  measure(row: number, height: number): number {
    const grown = height - this.heightOf(row);
    if (Math.abs(grown) < ROUNDING) return 0;
    this.#measured.set(row, height);
    this.#tops.length = Math.min(this.#tops.length, row + 1);
    return grown;
  }

  /** The top of a row. That of the row after the last one is the height of the list. */
  topOf(row: number): number {
    const tops = this.#tops;
    for (let next = tops.length; next <= row; next++) tops.push(tops[next - 1]! + this.heightOf(next - 1));
    return tops[row]!;
  }

  /** The row at this distance from the top, among so many; beyond them the nearest. */
  rowAt(distance: number, count: number): number {
    let [low, high] = [0, count - 1];
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if (this.topOf(middle) <= distance) low = middle;
      else high = middle - 1;
    }
    return low;
  }
}
