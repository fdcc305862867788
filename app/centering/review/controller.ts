/**
 * The card under review: at most a front and a back, the card of the catalogue that it is, and where it is stored. Here
 * is how it comes under review and leaves it.
 */
import { faceMeta, type CenteringLock, type FaceSource } from '@app/lib/centering/faces';
import { dropFace } from '@app/lib/centering/rowBinding';
import type { FaceId, TargetSlot } from '@app/lib/centering/slotRule';
import { findEntry, type CenteringMatch } from '@app/lib/centering/storage';
import { notify } from '@app/lib/notices';
import { track } from '@app/lib/toolTelemetry';
import type { LiveValue } from '@app/utils/liveValue';
import { createCardMatch } from './cardMatch';
import { createCorrections } from './corrections';
import { measuredFace, savedFace } from './face';
import { createReviewState, hasUnsaved, NO_CARDS, START, type Review } from './state';
import { createStoring } from './storing';

interface Options {
  /** Clears away leftover files; awaited before the first write. */
  sweep: () => Promise<unknown>;
  /** The camera is to look for a card again. */
  rescan(): void;
}

export type ReviewController = ReturnType<typeof createReviewController>;

export function createReviewController({ sweep, rescan }: Options) {
  const review = createReviewState();
  const storing = createStoring(review, sweep);
  const corrections = createCorrections(review, storing.saveOpen);
  const { nextTurn, recognise, choose, chooseCard } = createCardMatch(review, {
    chooseLayout: corrections.chooseLayout,
    onChoice: storing.saveOpen,
  });
  /** A saved result is about to come. */
  let isOpening = false;

  function returnToLive(targetSlot: TargetSlot, changes: Partial<Review> = {}) {
    storing.reportFacts();
    review.change({ ...changes, isLive: true, targetSlot, candidates: NO_CARDS });
    rescan();
  }

  function reset() {
    nextTurn();
    storing.dropUnusedPictures();
    returnToLive(0, START);
  }

  /** Leaves the card once it is stored; until then nothing may take it away. Returns whether that worked. */
  async function leaveStored(store: () => Promise<boolean>): Promise<boolean> {
    review.change({ isSaving: true });
    const isStored = await store();
    if (isStored) reset();
    else {
      review.change({ isSaving: false });
      notify({ messageKey: 'screens:centering.saveFailed' }, 'error');
    }
    return isStored;
  }

  return {
    state: review as Pick<LiveValue<Review>, 'value' | 'watch'>,
    /** Whether something under review would be gone with the page. */
    isUnsaved: () => hasUnsaved(review.value) || storing.isBusy(),
    ...corrections,
    choose,
    chooseCard,

    /** Takes a measured face. False: the camera has to measure again, since nobody was waiting for it. */
    take(lock: CenteringLock): Promise<CenteringMatch | undefined> | false {
      if (!review.value.isLive || isOpening) return false;
      const face = measuredFace(lock);
      track({ k: 'cc_lock', kind: face.meta.lockKind, source: lock.source });
      review.change({ [lock.face]: face, selected: lock.face, isLive: false });
      const match = lock.face === 'front' ? recognise(lock) : Promise.resolve(undefined);
      storing.saveOpen();
      return match;
    },

    select: (selected: FaceId) => review.change({ selected }),

    rescan(id: FaceId) {
      const { isSaving, front, open } = review.value;
      if (isSaving) return;
      track({ k: 'cc_rescan' });
      // An open result keeps what it has until something better comes.
      const saved = savedFace(open?.[id] ?? null);
      if (id === 'front') nextTurn();
      const match = id === 'front' ? { recognised: undefined, chosen: undefined } : {};
      returnToLive(id === 'back' && front ? 1 : 0, { [id]: saved, ...match });
    },

    scan(slot: TargetSlot) {
      if (!review.value.isSaving) returnToLive(slot);
    },

    /** Back to a face that waits for its other one. */
    review: (selected: FaceId) => review.change({ selected, isLive: false }),

    /** Turns the measured back into the front, for a card that was scanned the wrong way round. */
    swapToFront() {
      const { back, front, open, isSaving } = review.value;
      if (back?.source.kind !== 'lock' || front || open || isSaving) return;
      const lock: CenteringLock = { ...back.source.payload, face: 'front' };
      const source: FaceSource = { kind: 'lock', payload: lock };
      review.change({ front: { ...back, source, meta: faceMeta(source) }, back: null, selected: 'front' });
      void recognise(lock);
    },

    dropBack() {
      const { open, isSaving } = review.value;
      if (isSaving) return;
      review.change({ back: null, selected: 'front', open: open && dropFace(open, 'back') });
      storing.saveOpen();
    },

    /** Stores a new card; returns whether that worked. */
    async save(): Promise<boolean> {
      const { front, back, isSaving } = review.value;
      if (isSaving || (!front && !back) || !(await leaveStored(storing.saveNew))) return false;
      notify({ messageKey: 'toasts:collection.saved' }, 'success');
      return true;
    },

    discard() {
      if (review.value.isSaving) return;
      track({ k: 'cc_discard' });
      reset();
    },

    /** Leaves an open result, once all of it is stored. */
    async done(): Promise<boolean> {
      if (review.value.isSaving) return false;
      if (storing.hasFailed()) return leaveStored(storing.retry);
      reset();
      return true;
    },

    async openEntry(id: string) {
      storing.reportFacts();
      const isWanted = nextTurn();
      if (storing.isWriting(id)) {
        isOpening = true;
        await storing.whenWritten(id);
        isOpening = false;
        if (!isWanted()) return;
      }
      const open = findEntry(id);
      if (!open) return;
      review.change({
        ...START,
        isLive: false,
        selected: open.front ? 'front' : 'back',
        front: savedFace(open.front),
        back: savedFace(open.back),
        open,
      });
    },

    /** Results were deleted. */
    forget(ids: readonly string[]) {
      for (const id of ids) storing.cancel(id);
      const { open } = review.value;
      if (open && ids.includes(open.id)) reset();
    },

    forgetAll() {
      storing.cancelAll();
      if (review.value.open) reset();
    },

    reportFacts: storing.reportFacts,
  };
}
