/** Changes that are shown already and that the backend hasn't answered yet. Lives as long as the page. */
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

/** The user has left, or another one has come: nothing of the former one's changes may be told or undone. */
export function resetForSignOut(): void {
  startGeneration();
  forgetContainers();
}
