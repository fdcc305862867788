import { useMemo, useState } from 'react';
import { stillHidden, withheldWords, type Withheld } from '@app/lib/social/withheldWords';
import type { ListIndex } from '@app/lib/userData/hooks';
import { getProfileLists, type PublicListSummary } from '@app/services/social';
import { useOwnAnswer } from './useOwnAnswer';

const NONE: Withheld = new Map();

async function readOwnLists(userId: string): Promise<PublicListSummary[] | null> {
  const answer = await getProfileLists(userId);
  return answer === 'unavailable' ? null : answer;
}

/** The lists whose name and description others don't see. */
export function useOwnTextHiddenLists(lists: ListIndex['byId']): ReadonlySet<string> {
  const [known, setKnown] = useState<{ userId: string; withheld: Withheld }>();
  const userId = useOwnAnswer(readOwnLists, (userId, summaries) => {
    if (summaries) setKnown({ userId, withheld: withheldWords(summaries, lists) });
  });
  const withheld = known && known.userId === userId ? known.withheld : NONE;
  return useMemo(() => stillHidden(withheld, lists), [withheld, lists]);
}
