import { useAnswer, usePatientAnswer } from './answer';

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

/** Like `useQuery`, for a screen that shows failures and offers a retry. */
export function useReloadableQuery<Data>(
  load: () => Promise<Data>,
  initial: Data,
  key: readonly unknown[],
  reloadInputs: readonly unknown[],
): Query<Data> & { error: boolean; reload: () => void } {
  const { answer, isCurrent, retry } = useAnswer(load, initial, key, reloadInputs);
  return {
    data: answer && isCurrent ? answer.data : initial,
    loading: !isCurrent,
    error: isCurrent && answer!.failed,
    reload: retry,
  };
}
