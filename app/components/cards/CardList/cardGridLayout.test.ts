/*
 * Checks the column count and the tile and image sizes of both grids on narrow and wide screens,
 * and that a width of zero or NaN still gives usable sizes.
 */
import '@app/testing/browser';
import { expect, test } from 'vitest';
import { computeLayout, type GridMode } from './cardGridLayout';

// At 800 the grid has 776 pixels of room: six tiles and five gaps of 8 leave 122.67 for each tile,
// floored to 122.5 at two device pixels per CSS pixel.
test.each<[GridMode, number, number, number, number, number]>([
  ['grid', 360, 3, 3, 320 / 3, 320 / 3],
  ['gridDetails', 360, 3, 2, 162, 146],
  ['grid', 800, 2, 6, 122.5, 122.5],
  ['gridDetails', 800, 2, 4, 185, 169],
  ['grid', 0, 2, 3, 1, 1],
  ['gridDetails', NaN, 2, 2, 1, 1],
])('%s at a width of %d', (mode, width, pixelRatio, columns, tileWidth, imageWidth) => {
  const layout = computeLayout(mode, width, pixelRatio);
  expect(layout).toMatchObject({ columns, tileWidth, imageWidth, imageHeight: imageWidth * 1.375 });
});
