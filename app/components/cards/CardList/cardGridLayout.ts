/** The ways to look at a card list, and the sizes that they and their cells share. Lengths are CSS pixels. */
import { windowSize } from '@platform/windowSize';
import type { ViewMode } from '@app/store/slices/list';
import { layout } from '@app/theme/space';

export type { ViewMode };

export const VIEW_MODES: readonly ViewMode[] = ['grid', 'gridDetails', 'list'];

export const toViewMode = (value: unknown): ViewMode => VIEW_MODES.find((mode) => mode === value) ?? 'grid';

/** A card's height for its width. */
export const CARD_ASPECT = 1.375;
/** Beside grids, headers and the lines between rows. */
export const GUTTER = layout.gridGutter;
export const TILE_PAD = 8;
export const LIST_THUMB = { width: 46, height: 64 } as const;
export const CELL_ICON = 24;

export type GridMode = Exclude<ViewMode, 'list'>;

export interface CardGridLayout {
  mode: GridMode;
  columns: number;
  gap: number;
  tileWidth: number;
  imageWidth: number;
  imageHeight: number;
}

const GRIDS: Readonly<Record<GridMode, { gap: number; tile: number; columns: number }>> = {
  grid: { gap: 8, tile: 105, columns: 3 },
  gridDetails: { gap: 12, tile: 165, columns: 2 },
};

/** Edges between two pixels of the screen are blurred. */
export const floorToPixel = (length: number, pixelRatio = windowSize.pixelRatio): number =>
  Math.floor(length * pixelRatio) / pixelRatio;

/** Puts as many tiles into a row as stay wide enough. Narrow screens get the fewest that make a grid. */
export function computeLayout(
  mode: GridMode,
  width: number,
  pixelRatio = windowSize.pixelRatio,
): CardGridLayout {
  const { gap, tile, columns: fewest } = GRIDS[mode];
  const room = Math.max(0, (Number.isFinite(width) ? width : 0) - 2 * GUTTER);
  const columns = Math.max(fewest, Math.floor((room + gap) / (tile + gap)));
  const whole = (length: number) => Math.max(1, floorToPixel(length, pixelRatio));
  const tileWidth = whole((room - (columns - 1) * gap) / columns);
  const imageWidth = mode === 'grid' ? tileWidth : whole(tileWidth - 2 * TILE_PAD);
  return { mode, columns, gap, tileWidth, imageWidth, imageHeight: imageWidth * CARD_ASPECT };
}
