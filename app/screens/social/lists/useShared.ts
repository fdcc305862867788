import { useEffect, useRef, useState } from 'react';
import { loadShared, type Page, type SharedLoad, type SharedSource } from '@app/lib/social/sharedPages';
import { useWhenLeft } from '@app/utils/hiddenScreens';

/** Links and notifications may name anything. */
const isId = (id: unknown): id is number => Number.isInteger(id) && (id as number) > 0;

/**
 * Loads once for each id and key, and again at `retry`. While the user looks at one of its cards, the rest goes on
 * coming. `sourceOf` keeps its identity.
 */
export function useShared<Head, Entry, Answer extends Page<Entry>>(
  sourceOf: (id: number, key: string | null) => SharedSource<Head, Entry, Answer>,
  id: unknown,
  key: string | undefined,
): { load: SharedLoad<Head, Entry>; retry: () => void } {
  const [tries, setTries] = useState(0);
  const request = [id, key ?? '', tries].join('|');
  const [held, setHeld] = useState<{ request: string; load: SharedLoad<Head, Entry> }>();
  const wanted = useRef<string>(undefined);

  useEffect(() => {
    // The request was already sent before the screen was hidden.
    if (wanted.current === request) return;
    wanted.current = request;
    const isWanted = () => wanted.current === request;
    const publish = (load: SharedLoad<Head, Entry>) => isWanted() && setHeld({ request, load });
    if (isId(id)) void loadShared(sourceOf(id, key || null), isWanted, publish);
    else publish({ state: 'unavailable' });
  }, [sourceOf, id, key, request]);
  useWhenLeft(() => void (wanted.current = undefined));

  return {
    load: held?.request === request ? held.load : { state: 'loading' },
    retry: () => setTries(tries + 1),
  };
}
