export {
  answerOnce,
  clearSelectionIf,
  contextRefusal,
  isStale,
  userDataReadyOrRefuse,
  writeContext,
  type WriteContext,
} from './context';
export { OFFLINE_TOAST_INTERVAL_MS, reportWriteFailure } from './failures';
export { listMeta, watchlistFields, type ListMeta, type WatchlistFields } from './values';
export { commitChanges, isInFlight, type Step } from './commit';
export { applyRestores } from './restores';
export { idOf, settleSaved } from './write';
