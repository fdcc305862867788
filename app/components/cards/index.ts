/** The cells of every card list, what they share, and the statistics above them. */
export { GridCell } from './GridCell';
export { ListRow } from './ListRow';
export { DetailTile } from './DetailTile';
export { GradeBadge } from './GradeBadge';
export type { CellProps, DetailedCellProps, DetailTileProps, GridCellProps, ListRowProps } from './types';
export { displayNames, toRowView, type CardRowView, type DisplayNames } from './rowView';
export { metaParts, rowMeta } from './metaLine';
export { cellHint, cellLabel, selectionPart } from './spoken';
export {
  GRADED_SOURCE_NAME,
  gradeA11yLabel,
  gradedPriceLabel,
  gradeOptionA11yLabel,
  gradeOptionLabel,
  tierLabel,
} from './gradeLabels';
export { CollectionIcon, CollectionIconBasic } from './icons/CollectionIcon';
export { WatchlistIcon } from './icons/WatchlistIcon';
export {
  copiesA11y,
  groupHoldings,
  holdingsShowPrinting,
  NO_HOLDINGS,
  useHoldings,
  type HoldingGroup,
  type Holdings,
} from './holdings';
export { CardHoldings } from './CardHoldings';
export { estimateChange, MIN_ESTIMATE_COVERAGE, pastValue, type ChangeEstimate } from './estimateChange';
export { cellChange, changeA11y, changeColor, changeText, type CellChange } from './priceChange';
export {
  useWatchedVersions,
  WatchlistScopeProvider,
  watchVersionUsd,
  type WatchedVersionsInfo,
} from './useWatchedVersions';
export { isBareVersion, versionChip, versionLine } from './versionTexts';
export { useIsLoggedIn } from './useIsLoggedIn';
export {
  closeQuickAddSheet,
  getQuickAddRequest,
  openQuickAddSheet,
  subscribeQuickAdd,
  useQuickAddRequest,
  type QuickAddRequest,
} from '@app/lib/sheets/quickAdd';
export {
  closeWatchlistVersion,
  getWatchlistVersionRequest,
  openWatchlistVersion,
  useWatchlistVersionRequest,
  type WatchlistVersionRequest,
} from '@app/lib/sheets/watchlistVersion';
export * from './StatsRarities';
