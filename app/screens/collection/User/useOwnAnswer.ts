import { useEffect, useEffectEvent, useRef } from 'react';
import { useSyncedUserId } from '@app/lib/userData/joinHooks';
import { recordSocialFault } from '@app/services/social';

/** For how long an answer is good enough for whoever comes and goes, in milliseconds. */
const FRESH = 60_000;

/**
 * Asks the backend about the user whenever they come to the screen, and returns who that is. What is taken is null where
 * no answer came; the next visit asks again then.
 */
export function useOwnAnswer<Answer>(
  ask: (userId: string) => Promise<Answer | null>,
  take: (userId: string, answer: Answer | null) => void,
): string | null {
  const userId = useSyncedUserId();
  const answered = useRef<{ userId: string; at: number }>(undefined);
  const request = useEffectEvent(ask);
  const receive = useEffectEvent(take);
  // Runs anew each time the user comes back to the tab.
  useEffect(() => {
    const { current: last } = answered;
    if (!userId || (last?.userId === userId && Date.now() - last.at < FRESH)) return;
    let isWanted = true;
    const failed = (error: unknown) => {
      recordSocialFault(error);
      return null;
    };
    void request(userId)
      .catch(failed)
      .then((answer) => {
        if (!isWanted) return;
        if (answer !== null) answered.current = { userId, at: Date.now() };
        receive(userId, answer);
      });
    return () => void (isWanted = false);
  }, [userId]);
  return userId;
}
