/** How the header's cells are shared out among as few rows as they fit in. */

const GAP = 4;

/** Lengths are CSS pixels, at the usual text size. */
export const CELL_MIN = 46;
const CELL_MAX = 78.2;
const DIGIT = 7;

/** Estimates a cell's width before it is rendered. Its symbol doesn't grow with the texts. */
export function estimateRarityCellWidth(countText: string, symbolWidth: number, textScale = 1): number {
  const content = Math.max(symbolWidth, countText.length * DIGIT * textScale);
  return Math.min(CELL_MAX * Math.max(1, textScale), Math.max(CELL_MIN, content + 12)) + 3;
}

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
