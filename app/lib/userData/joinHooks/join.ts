import { useMemo, useSyncExternalStore } from 'react';
import { useReloadableQuery } from '@app/lib/query';
import { counters } from '../changes';
import { isOwnData, subscribeOwnData } from '../hooks/ownData';
import { currentSyncState } from '../hooks/syncState';

export interface JoinAnswer<Data> {
  data: Data;
  loading: boolean;
  error: boolean;
  /** No newer answer is on its way. */
  isSettled: boolean;
  reload(): void;
}

interface Join<Data> {
  load(): Promise<Data>;
  /** Shown while loading; always the same object. */
  empty: Data;
  /** The inputs that identify the question: when they change, the last answer is no longer shown. */
  about: readonly unknown[];
  /** Versions that change when the same question may have another answer. */
  versions: readonly unknown[];
  enabled?: boolean;
}

/** Whether the data was synced whole. What was asked before must not stand for the answer that it has now. */
const isComplete = () => currentSyncState().lastSyncedAt !== null;

const never = () => new Promise<never>(() => {});

/**
 * Joins the user's data with the catalogue, again whenever something that concerns the answer has changed. The last
 * answer stays until the next one has come. Without `enabled`, and while the data is another user's, nothing is asked
 * and the hook stays loading.
 */
export function useJoin<Data>({
  load,
  empty,
  about,
  versions,
  enabled = true,
}: Join<Data>): JoinAnswer<Data> {
  const state = useUserDataVersion(() => (isOwnData() ? `${counters().epoch}:${isComplete()}` : null));
  const key = [state, enabled, ...about];
  const asked = enabled && state !== null ? load : never;
  const { data, loading, error, isSettled, reload } = useReloadableQuery(asked, empty, key, {
    reloadInputs: [...key, ...versions],
  });
  return useMemo(
    () => ({ data, loading, error, isSettled, reload }),
    [data, loading, error, isSettled, reload],
  );
}

/** Draws the component again only when what it reads has moved. */
export const useUserDataVersion = <Version extends string | number | null>(read: () => Version): Version =>
  useSyncExternalStore(subscribeOwnData, read);
