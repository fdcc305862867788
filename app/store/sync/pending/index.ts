/** Optimistic updates that the backend hasn't answered yet. They live as long as the page. */
import { containerKey, type ContainerKind } from '../keys';
import { renameKeys, startGeneration } from './registry';
import { forgetContainers, setAlias } from './tempIds';

export * from './errors';
export {
  beginWrite,
  blockedContainerKeys,
  getGeneration,
  hasUnsettledWrites,
  isBlocked,
  isPending,
  patchConfirmedRowId,
  pendingItemKeys,
  pendingItemValues,
  pruneSettled,
  requestMark,
  settleWrite,
  stashSkipped,
  type KeyRestore,
  type PendingWrite,
  type StashedRows,
  type WriteEntry,
} from './registry';
export {
  aliasOf,
  isTempId,
  nextTempId,
  registerTempInsert,
  resolveContainerId,
  seedTempIds,
} from './tempIds';

/** The backend has given a new list or watchlist its id. */
export function renameContainer(kind: ContainerKind, tempId: string, serverId: string): void {
  setAlias(tempId, serverId);
  renameKeys(containerKey(kind, tempId), containerKey(kind, serverId));
}

/** The signed-in user has changed: failures of the former user's changes are neither reported nor rolled back. */
export function resetForSignOut(): void {
  startGeneration();
  forgetContainers();
}
