import { useMemo } from 'react';
import { useReloadableQuery } from '@app/lib/query';
import { stillHidden, withheldWords, type Withheld } from '@app/lib/social/withheldWords';
import { useSyncedUserId } from '@app/lib/userData/joinHooks';
import type { ListIndex } from '@app/lib/userData/hooks';
import { getProfileLists, recordSocialFault, SocialError } from '@app/services/social';
import { useStable } from '@app/utils/useStable';

const NONE: Withheld = new Map();

async function readOwnLists(userId: string) {
  const answer = await getProfileLists(userId);
  if (answer === 'unavailable') throw new SocialError('the own lists', answer, '');
  return answer;
}

/** The lists whose name and description others don't see. */
export function useOwnTextHiddenLists(lists: ListIndex['byId']): ReadonlySet<string> {
  const userId = useSyncedUserId();
  // Compared with the lists' names and descriptions at the moment of the answer, since that is what it is about.
  const withheldNow = useStable((summaries: Awaited<ReturnType<typeof readOwnLists>>) =>
    withheldWords(summaries, lists),
  );
  const { data: withheld } = useReloadableQuery(
    async () => (userId ? withheldNow(await readOwnLists(userId)) : NONE),
    NONE,
    [userId],
    { maxAge: 60_000, onError: recordSocialFault },
  );
  return useMemo(() => stillHidden(withheld, lists), [withheld, lists]);
}
