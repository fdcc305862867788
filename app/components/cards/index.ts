/** The cells of every card list, what they share, and the statistics above them. */
export { GridCell } from './GridCell';
export { ListRow } from './ListRow';
export { DetailTile } from './DetailTile';
export type { DetailedCellProps } from './types';
export { toRowView, type CardRowView } from './rowView';
export { WatchlistIcon } from './icons/WatchlistIcon';
export { WatchlistScopeProvider } from './useWatchedVersions';
export { useIsLoggedIn } from './useIsLoggedIn';
export * from './StatsRarities';
