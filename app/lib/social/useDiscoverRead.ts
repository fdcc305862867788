/** Reads data for screens about people: seldom, and without taking away what is shown. */
import { useRef } from 'react';
import { recordSocialFault, type UserCard } from '@app/services/social';
import { useBackOnline } from '@app/lib/network/useBackOnline';
import { useReloadableQuery, type ReadOptions } from '@app/lib/query';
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

/**
 * Reads whenever the screen comes to the front, unless the last answer is still new. A later failure leaves what is
 * shown. `arg` holds everything that the answer depends on, the user too. The answer is null until there is one for this
 * `arg`.
 */
export function useDiscoverRead<Arg, Answer extends object | string>(
  read: (arg: Arg) => Promise<Answer>,
  arg: Arg,
  cardsOf: (answer: Answer) => readonly UserCard[],
  refresh?: DiscoverRefresh,
  { seed, maxAge = DISCOVER_REFRESH_MS }: Pick<ReadOptions<Answer>, 'seed' | 'maxAge'> = {},
): Read<Answer> {
  const { token, onSettled } = refresh ?? { token: 0 };
  const reported = useRef(0);
  async function load(isWanted: () => boolean): Promise<Answer> {
    const since = followStamp();
    try {
      const answer = await read(arg);
      if (isWanted()) reconcileCards(cardsOf(answer), since);
      return answer;
    } finally {
      // Reported even for a stale answer, since the screen counts who is still reading.
      if (token > reported.current) {
        reported.current = token;
        onSettled?.(token);
      }
    }
  }
  const { data, error, reload, change } = useReloadableQuery<Answer | null>(load, null, [arg], {
    demand: token,
    seed,
    maxAge,
    onError: recordSocialFault,
  });
  useBackOnline(error, reload);
  return {
    answer: error ? 'error' : data,
    change: (renew) => change((answer) => answer && renew(answer)),
    retry: reload,
  };
}

const ask = <Answer>(read: () => Promise<Answer>): Promise<Answer> => read();
const FOR_GOOD = { maxAge: Infinity };

/**
 * Like `useDiscoverRead`, for an answer that lasts as long as the screen: only `retry` asks again. `read` keeps its
 * identity while the question is the same.
 */
export const useRead = <Answer extends object | string>(
  read: () => Promise<Answer>,
  cardsOf: (answer: Answer) => readonly UserCard[],
): Read<Answer> => useDiscoverRead(ask, read, cardsOf, undefined, FOR_GOOD);
