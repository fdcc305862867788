/** Cards and sets whose prices have moved, as rows and as tiles. */
export { CardRows, MoverRow, MoverRowsSkeleton } from './MoverRow';
/** For other rows of items, which stand in the same lists. */
export { default as itemRowStyles } from './Movers.module.css';
export { MoverTile, MoverTileSkeleton, TILE_IMAGE_HEIGHT, TILE_WIDTH } from './MoverTile';
export { SetMoverRow, SetRowsSkeleton } from './SetMoverRow';
