export { idOf, settleSaved } from './answer';
export {
  answerOnce,
  clearSelectionIf,
  contextRefusal,
  isStale,
  userDataReadyOrRefuse,
  writeContext,
  type WriteContext,
} from './context';
export { reportWriteFailure } from './failures';
export { listMeta, watchlistFields, type ListMeta, type WatchlistFields } from './values';
export type { Step } from '../outbox/deliver';
export { commitChanges, isInFlight } from './commit';
export { applyRestores } from './restores';
