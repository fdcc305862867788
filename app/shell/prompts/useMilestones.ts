/*
 * Turns counts into levels and files a review request when one of them rises. Owned and watched
 * cards reach a level at 10, 20, 30 and so on, scans at 10, 30, 50, and lists count once there are
 * two. Each run of the effect compares the levels with those of the run before, kept in a ref.
 */
import { useEffect, useRef, useSyncExternalStore } from 'react';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import { readScannedCount, watchScannedCount } from '@app/lib/scanList/storedList';
import { useUserDataCounts } from '@app/lib/userData/hooks';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import type { ReviewTrigger } from '@app/store/slices/temp';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

const STEP = 10;
/**
 * Gives -1 for 9, 1 for 10 and 2 for 25, so reaching the first ten is a rise too.
 */
const levelOf = (count: number) => (count >= STEP ? Math.floor(count / STEP) : -1);
/** Scans add up faster: after the first ten, every twenty are a milestone. */
const scanLevelOf = (count: number) => (count >= STEP ? Math.floor((count - STEP) / (2 * STEP)) : -1);

/** Requests the review prompt when the collection reaches a milestone, a moment at which users like to be asked. */
export function useMilestones(): void {
  const dispatch = useAppDispatch();
  const counts = useUserDataCounts();
  const isReady = useUserDataReady();
  const isSettled = useAppState(({ tempReducer }) => !tempReducer.syncing) && isReady;
  const owned = levelOf(counts.cards);
  const watched = levelOf(counts.watched);
  const hasLists = counts.lists >= 2;
  const scanned = scanLevelOf(useSyncExternalStore(watchScannedCount, readScannedCount));
  const before = useRef<{
    owned: number;
    watched: number;
    hasLists: boolean;
    scanned: number;
    isSettled: boolean;
  }>(undefined);
  useEffect(() => {
    const last = before.current;
    before.current = { owned, watched, hasLists, scanned, isSettled };
    // The first run only sets the starting point; what the user already had is no milestone.
    if (!last) return;
    // Both runs must be settled, or the jump when synced data arrives would pass for collecting.
    // Scans are compared without this condition.
    const isCollecting = last.isSettled && isSettled;
    let trigger: ReviewTrigger | undefined;
    if (isCollecting && owned > last.owned) trigger = 'owned_milestone';
    else if (isCollecting && watched > last.watched) trigger = 'watched_milestone';
    else if (isCollecting && hasLists && !last.hasLists) trigger = 'lists_milestone';
    else if (scanned > last.scanned) trigger = 'scan_milestone';
    // One request per run at most: if owned and watched rise together, owned wins.
    if (trigger) dispatch(requestReviewPromptCheck(trigger));
  }, [owned, watched, hasLists, scanned, isSettled, dispatch]);
}
