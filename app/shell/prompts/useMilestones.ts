import { useEffect, useRef } from 'react';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import { useUserDataCounts } from '@app/lib/userData/hooks';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import type { ReviewPromptTrigger } from '@app/store/slices/temp';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

const STEP = 10;
const levelOf = (count: number) => (count >= STEP ? Math.floor(count / STEP) : -1);

/** Takes a growing collection for a moment at which users like to be asked. */
export function useMilestones(): void {
  const dispatch = useAppDispatch();
  const counts = useUserDataCounts();
  const isReady = useUserDataReady();
  const isSettled = useAppState(({ tempReducer }) => !tempReducer.syncing) && isReady;
  const owned = levelOf(counts.cards);
  const watched = levelOf(counts.watched);
  const hasLists = counts.lists >= 2;
  const before = useRef<{ owned: number; watched: number; hasLists: boolean; isSettled: boolean }>(undefined);
  useEffect(() => {
    const last = before.current;
    before.current = { owned, watched, hasLists, isSettled };
    if (!last?.isSettled || !isSettled) return;
    let trigger: ReviewPromptTrigger | undefined;
    if (owned > last.owned) trigger = 'owned_milestone';
    else if (watched > last.watched) trigger = 'watched_milestone';
    else if (hasLists && !last.hasLists) trigger = 'lists_milestone';
    if (trigger) dispatch(requestReviewPromptCheck(trigger));
  }, [owned, watched, hasLists, isSettled, dispatch]);
}
