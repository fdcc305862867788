/** How the header's cells are shared out among as few rows as they fit in. */

const GAP = 4;

/** Lengths are CSS pixels. */
export const CELL_MIN = 46;
const CELL_MAX = 78.2;
const DIGIT = 7;

/** What a cell will take up, known before it is drawn. */
export const estimateRarityCellWidth = (countText: string, symbolWidth: number): number =>
  Math.min(CELL_MAX, Math.max(CELL_MIN, Math.max(symbolWidth, countText.length * DIGIT) + 12)) + 3;

/** The number of cells in each row, from the top: as even as possible, with the fuller rows at the bottom. */
export function splitRarityRows(widths: readonly number[], available: number, gap = GAP): number[] {
  const cells = widths.length;
  for (let rows = 1; rows < cells; rows++) {
    const sizes = Array.from(
      { length: rows },
      (_, row) => Math.floor(cells / rows) + Number(row >= rows - (cells % rows)),
    );
    if (fits(widths, sizes, available, gap)) return sizes;
  }
  return widths.map(() => 1);
}

function fits(widths: readonly number[], sizes: readonly number[], available: number, gap: number): boolean {
  let start = 0;
  return sizes.every((size) => {
    const row = widths.slice(start, (start += size));
    return row.reduce((sum, width) => sum + width, (size - 1) * gap) <= available + 0.5;
  });
}
