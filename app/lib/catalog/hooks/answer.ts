/** What all hooks that read the catalogue have in common: when they ask, and which answers they take. */
import { startTransition, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { recordErrorOnce } from '@app/utils/logs';

type List = readonly unknown[];

const areSame = (one: List, other: List) =>
  one.length === other.length && one.every((element, place) => Object.is(element, other[place]));

/** The same list for as long as it holds the same. */
function useKept<Elements extends List>(list: Elements): Elements {
  const [kept, keep] = useState(list);
  if (areSame(kept, list)) return kept;
  keep(list);
  return list;
}

interface Answer<Data> {
  key: List;
  data: Data;
  failed: boolean;
}

/**
 * Loads when any of the inputs changes, and keeps the last answer until the next one has come. The key tells what the
 * data belongs to: inputs that aren't part of it, such as a version of the catalogue, renew the data behind the scenes.
 * A failure is reported, and empties only what the key has no data for yet. What takes long can ask whether anybody still
 * wants it.
 */
export function useAnswer<Data>(
  load: (isWanted: () => boolean) => Promise<Data>,
  empty: Data,
  key: List,
  inputs: List,
) {
  const [answer, setAnswer] = useState<Answer<Data>>();
  const [retries, setRetries] = useState(0);
  const asked = useKept([...inputs, retries]);
  // A screen that was hidden runs its effects again when it comes back; most of the time nothing has changed.
  const answered = useRef<List>(undefined);

  const ask = useEffectEvent(async (isCurrent: () => boolean) => {
    try {
      const data = await load(isCurrent);
      if (!isCurrent()) return;
      answered.current = asked;
      startTransition(() => setAnswer({ key, data, failed: false }));
    } catch (error) {
      recordErrorOnce(error);
      if (!isCurrent()) return;
      startTransition(() =>
        setAnswer((last) => (last && areSame(last.key, key) ? last : { key, data: empty, failed: true })),
      );
    }
  });

  useEffect(() => {
    if (answered.current === asked) return;
    let current = true;
    void ask(() => current);
    return () => {
      current = false;
    };
  }, [asked]);

  const retry = useCallback(() => {
    setAnswer((last) => (last?.failed ? undefined : last));
    setRetries((count) => count + 1);
  }, []);

  return { answer, isCurrent: answer !== undefined && areSame(answer.key, key), retry };
}
