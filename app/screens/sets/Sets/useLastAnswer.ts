import { useEffect, useMemo } from 'react';
import { whenIdle } from '@platform/idle';
import { keyValueStore } from '@platform/keyValue';
import { readStoredJson } from '@app/utils/storedJson';
import { anything, fieldsOf } from '@app/utils/validation';

const values = keyValueStore();

/** The stored value of each key, so that a screen that comes back doesn't store it again. */
const stored = new Map<string, unknown>();

/**
 * The answer, or while there is none yet the one that the same question had last, in an earlier run of the app too.
 * Under each key only the latest question is remembered.
 */
export function useLastAnswer<Data>(
  key: string,
  question: string,
  answer: Data | undefined,
): Data | undefined {
  const isAwaited = answer === undefined;
  const last = useMemo(
    () => (isAwaited ? recall<Data>(key, question) : undefined),
    [key, question, isAwaited],
  );
  useEffect(() => {
    if (answer === undefined || stored.get(key) === answer) return;
    return whenIdle(() => {
      values.set(key, JSON.stringify({ question, answer }));
      stored.set(key, answer);
    });
  }, [key, question, answer]);
  return answer ?? last;
}

function recall<Data>(key: string, question: string): Data | undefined {
  const known = fieldsOf(readStoredJson(key, anything));
  return known.question === question ? (known.answer as Data | undefined) : undefined;
}
