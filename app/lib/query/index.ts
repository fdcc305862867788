import { useAnswer, usePatientAnswer, type ReadOptions } from './answer';

export type { ReadOptions } from './answer';

interface Query<Data> {
  data: Data;
  loading: boolean;
}

/**
 * Loads anything and loads it again when one of the reload inputs changes. Another key shows the initial value until
 * its data is here; otherwise the old data stays visible meanwhile. What can't be loaded goes on loading.
 */
export function useQuery<Data>(
  load: () => Promise<Data>,
  initial: Data,
  key: readonly unknown[],
  reloadInputs: readonly unknown[],
): Query<Data> {
  const { answer, isCurrent } = usePatientAnswer(load, initial, key, reloadInputs);
  return { data: answer && isCurrent ? answer.data : initial, loading: !isCurrent };
}

interface ReloadableOptions<Data> extends ReadOptions<Data> {
  /** The key, unless more than that renews the data. */
  reloadInputs?: readonly unknown[];
}

interface ReloadableQuery<Data> extends Query<Data> {
  error: boolean;
  /** Nothing has changed since the data was asked for. */
  isSettled: boolean;
  reload: () => void;
  change: (change: (data: Data) => Data) => void;
}

/**
 * Like `useQuery`, for a screen that shows failures and offers a retry, and for the answers of a server: nothing on the
 * device tells when those have changed, so `maxAge` says when they are stale.
 */
export function useReloadableQuery<Data>(
  load: (isWanted: () => boolean) => Promise<Data>,
  initial: Data,
  key: readonly unknown[],
  { reloadInputs = key, ...options }: ReloadableOptions<Data> = {},
): ReloadableQuery<Data> {
  const { answer, isCurrent, isSettled, retry, change } = useAnswer(
    load,
    initial,
    key,
    reloadInputs,
    options,
  );
  return {
    data: answer && isCurrent ? answer.data : initial,
    loading: !isCurrent,
    error: isCurrent && answer!.failed,
    isSettled,
    reload: retry,
    change,
  };
}
