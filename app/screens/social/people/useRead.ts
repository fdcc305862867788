import { useCallback, useEffect, useRef, useState } from 'react';
import { followStamp, reconcileCards } from '@app/lib/social/followStore';
import { isSocialFault, type UserCard } from '@app/services/social';
import { recordErrorOnce } from '@app/utils/logs';

/** Null while it is on its way. */
export type Read<Answer> = Answer | 'error' | null;

/**
 * Asks once for each question, and again at `retry`: what was answered stays while the user is elsewhere. `read` keeps its
 * identity as long as the question is the same. `people` names those in the answer, so that all follow buttons hear what
 * it says of them.
 */
export function useRead<Answer>(
  read: () => Promise<Answer>,
  people: (answer: Answer) => readonly UserCard[],
): { answer: Read<Answer>; change: (change: (answer: Answer) => Answer) => void; retry: () => void } {
  const [held, setHeld] = useState<{ read: unknown; answer: Read<Answer> }>({ read, answer: null });
  const [tries, setTries] = useState(0);
  const answered = useRef<unknown>(undefined);
  useEffect(() => {
    if (answered.current === read) return;
    let isWanted = true;
    const since = followStamp();
    read().then(
      (answer) => {
        if (!isWanted) return;
        answered.current = read;
        reconcileCards(people(answer), since);
        setHeld({ read, answer });
      },
      (error) => {
        if (isSocialFault(error)) recordErrorOnce(error);
        if (isWanted) setHeld({ read, answer: 'error' });
      },
    );
    return () => void (isWanted = false);
  }, [read, people, tries]);
  const change = useCallback(
    (change: (answer: Answer) => Answer) =>
      setHeld((held) =>
        held.answer === null || held.answer === 'error'
          ? held
          : { ...held, answer: change(held.answer as Answer) },
      ),
    [],
  );
  return {
    answer: held.read === read ? held.answer : null,
    change,
    retry() {
      setHeld({ read, answer: null });
      setTries(tries + 1);
    },
  };
}
