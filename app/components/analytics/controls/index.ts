/** The controls of the analyses, and their headline figures. */
export { ChipRow, type ChipOption } from './ChipRow';
export { CollapsingChipRow } from './CollapsingChipRow';
export { FilterMenu } from './FilterMenu';
export { ProductGradingChips } from './ProductGradingChips';
export { HERO_TILE_HEIGHT, StatTile } from './StatTile';
export { TabSelector } from './TabSelector';
export { ANALYTICS_WINDOWS, WindowChips, type AnalyticsWindow } from './WindowChips';
