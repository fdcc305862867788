export { ChangeBuilder } from './builder';
export {
  addSystemListener,
  cellVersion,
  counters,
  emit,
  globalVersion,
  itemVersion,
  listCounter,
  listJournalSince,
  listMembershipVersion,
  listVersion,
  salesVersion,
  subscribeUserData,
  watchedVersion,
  watchlistVersion,
  type ChangeCounters,
} from './events';
export {
  buildOwned,
  countOwned,
  getOwned,
  getOwnedMap,
  patchOwned,
  type OwnedEntry,
  type OwnedMap,
} from './owned';
