/** Reads data for screens about people: seldom, and without taking away what is shown. */
import { useEffect, useRef, useState } from 'react';
import { recordSocialFault, type UserCard } from '@app/services/social';
import { useBackOnline } from '@app/lib/network/useBackOnline';
import { followStamp, reconcileCards } from './followStore';

/** An answer counts as fresh for this long. */
export const DISCOVER_REFRESH_MS = 60_000;

/** Passed to a screen's readers when the user pulls it down. */
export interface DiscoverRefresh {
  /** 0 at first, and higher with every pull. */
  readonly token: number;
  /** Called once for each pull, when the reader has its answer or has failed. */
  readonly onSettled: (token: number) => void;
}

interface Read<Answer> {
  answer: Answer | 'error' | null;
  /** Changes the answer locally, after something that the user has done. */
  change: (change: (answer: Answer) => Answer) => void;
  retry: () => void;
}

interface DiscoverReadOptions<Arg, Answer> {
  /** An answer that the device has kept, and when it was given. Only the first counts. */
  seed?: { value: Answer; at: number } | null;
  /** Milliseconds that an answer may last longer than usual, while `fresh` still vouches for it. */
  paceMs?: number;
  fresh?: (arg: Arg) => boolean;
}

interface Held<Arg, Answer> {
  arg: Arg;
  value: Answer | 'error';
}

/** Never fails. */
async function settle<Arg, Answer>(
  read: (arg: Arg) => Promise<Answer>,
  arg: Arg,
): Promise<{ value: Answer } | 'error'> {
  try {
    return { value: await read(arg) };
  } catch (error) {
    recordSocialFault(error);
    return 'error';
  }
}

/**
 * Reads whenever the screen comes to the front, unless the last answer is still new. A later failure leaves what is
 * shown. The functions keep their identity; `arg` holds everything that the answer depends on, the user too. The answer
 * is null until there is one for this `arg`.
 */
export function useDiscoverRead<Arg, Answer>(
  read: (arg: Arg) => Promise<Answer>,
  arg: Arg,
  cardsOf: (answer: Answer) => readonly UserCard[],
  refresh?: DiscoverRefresh,
  { seed, paceMs = DISCOVER_REFRESH_MS, fresh }: DiscoverReadOptions<Arg, Answer> = {},
): Read<Answer> {
  const { token, onSettled } = refresh ?? { token: 0 };
  const [held, setHeld] = useState<Held<Arg, Answer> | null>(seed ? { arg, value: seed.value } : null);
  const [tries, setTries] = useState(0);
  const last = useRef(seed ? { arg, token, tries, at: seed.at } : undefined);
  const reported = useRef(0);

  // Hiding the screen cleans this effect up, and showing it runs it again.
  useEffect(() => {
    if (last.current?.arg === arg && last.current.token === token && last.current.tries === tries) {
      const age = Date.now() - last.current.at;
      if (age < DISCOVER_REFRESH_MS || (age < paceMs && fresh?.(arg) !== false)) return;
    }
    let isWanted = true;
    const since = followStamp();
    void settle(read, arg).then((outcome) => {
      // Reported even for a stale answer, since the screen counts who is still reading.
      if (token > reported.current) {
        reported.current = token;
        onSettled?.(token);
      }
      if (!isWanted) return;
      if (outcome === 'error') {
        // The failure takes the place of what was shown for another `arg`, which has to be read again then.
        if (last.current?.arg !== arg) last.current = undefined;
        const isShown = (held: Held<Arg, Answer> | null) => held?.arg === arg && held.value !== 'error';
        setHeld((held) => (isShown(held) ? held : { arg, value: 'error' }));
        return;
      }
      last.current = { arg, token, tries, at: Date.now() };
      reconcileCards(cardsOf(outcome.value), since);
      setHeld({ arg, value: outcome.value });
    });
    return () => void (isWanted = false);
  }, [read, arg, cardsOf, token, onSettled, tries, paceMs, fresh]);

  const answer = held && held.arg === arg ? held.value : null;
  const retry = () => {
    setHeld(null);
    setTries(tries + 1);
  };
  useBackOnline(answer === 'error', retry);
  return {
    answer,
    change: (change) =>
      setHeld((held) =>
        held && held.value !== 'error' ? { ...held, value: change(held.value as Answer) } : held,
      ),
    retry,
  };
}

const ask = <Answer>(read: () => Promise<Answer>): Promise<Answer> => read();
const FOR_GOOD = { paceMs: Infinity };

/**
 * Like `useDiscoverRead`, for an answer that lasts as long as the screen: only `retry` asks again. `read` keeps its
 * identity while the question is the same.
 */
export const useRead = <Answer>(
  read: () => Promise<Answer>,
  cardsOf: (answer: Answer) => readonly UserCard[],
): Read<Answer> => useDiscoverRead(ask, read, cardsOf, undefined, FOR_GOOD);
