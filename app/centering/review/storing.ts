/** How the card under review is stored: a new one once, when the user says so, an opened one after every change. */
import { announce } from '@platform/announce';
import { newFaceResult, storedFaceResult, type FaceSource } from '@app/lib/centering/faces';
import { snapshotFor } from '@app/lib/centering/rowBinding';
import { createSaveCollector } from '@app/lib/centering/saveFacts';
import {
  deleteEntries,
  newEntryId,
  newFaceFileNames,
  saveEntry,
  type CenteringEntry,
  type CenteringFace,
} from '@app/lib/centering/storage';
import { createAutoSaveQueue } from '@app/lib/centering/storage/autoSave';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { recordErrorOnce } from '@app/utils/logs';
import { committed, type ReviewedFace } from './face';
import { shownMatch, type ReviewState } from './state';

/** Every new photo gets names of its own, and keeps them. */
const fileNames = new WeakMap<FaceSource, ReturnType<typeof newFaceFileNames>>();

function resultOf(face: ReviewedFace | null, rowId: string): CenteringFace | null {
  if (!face) return null;
  const { source, meta } = face;
  if (source.kind === 'saved') return storedFaceResult(source.result, committed(face));
  const names = fileNames.get(source) ?? newFaceFileNames(rowId, meta.face);
  fileNames.set(source, names);
  return newFaceResult(meta, names, committed(face));
}

const imagesOf = (face: ReviewedFace | null) =>
  face?.source.kind === 'lock' ? face.source.payload.card : undefined;

const cameraOrPhoto = (face: ReviewedFace | null) =>
  face?.source.kind === 'lock' ? face.source.payload.source : 'live';

/** `sweep` clears away leftover files, and is awaited before the first write. */
export function createStoring(review: ReviewState, sweep: () => Promise<unknown>) {
  /** The user knows that the open result isn't stored. */
  let isFailureKnown = false;
  const facts = createSaveCollector();

  const queue = createAutoSaveQueue({
    write: saveEntry,
    beforeFirstWrite: sweep,
    onWritten(entry) {
      noteSaved(entry);
      if (isFailureKnown) announce(i18n.t('screens:centering.saved'));
      isFailureKnown = false;
    },
    onFailed(error) {
      recordErrorOnce(error);
      // Once is enough, until it works again.
      if (!isFailureKnown) notify({ messageKey: 'screens:centering.saveFailed' }, 'error');
      isFailureKnown = true;
    },
    discard: (id) => void deleteEntries([id]).catch(recordErrorOnce),
  });

  function noteSaved(entry: CenteringEntry) {
    const { front, back } = review.value;
    facts.noteWritten(entry, { front: cameraOrPhoto(front), back: cameraOrPhoto(back) });
  }

  return {
    /** Stores the open result as it is now; a new card waits for the user. */
    saveOpen() {
      const { open, front, back } = review.value;
      if (!open) return;
      const held = { front: resultOf(front, open.id), back: resultOf(back, open.id) };
      const entry = snapshotFor(open, held, shownMatch(review.value));
      if (!entry) return;
      for (const face of [front, back]) {
        const images = imagesOf(face);
        const name = face && fileNames.get(face.source)?.imagePath;
        if (images && name && open[face.meta.face]?.imagePath !== name) queue.stage(name, images);
      }
      review.change({ open: entry });
      queue.enqueue(entry);
    },

    /** Returns whether the new card is stored. */
    async saveNew(): Promise<boolean> {
      const { front, back } = review.value;
      const id = newEntryId();
      const match = shownMatch(review.value);
      const entry: CenteringEntry = {
        id,
        createdAt: Date.now(),
        front: resultOf(front, id),
        back: resultOf(back, id),
        ...(match && { match }),
      };
      try {
        await sweep().catch(() => {});
        await saveEntry(entry, { front: imagesOf(front), back: imagesOf(back) });
        noteSaved(entry);
        return true;
      } catch (error) {
        recordErrorOnce(error);
        return false;
      }
    },

    /** Whether a result that was opened couldn't be stored. */
    hasFailed: () => queue.status === 'failed',
    retry: queue.retry,
    isBusy: () => queue.status === 'writing',
    isWriting: queue.hasWork,
    whenWritten: queue.whenSettled,
    cancel: queue.cancelPending,
    cancelAll: queue.cancelAll,
    dropUnusedPictures: queue.pruneStaged,
    /** Tells the statistics how the saved faces were left. */
    reportFacts: () => facts.report(queue.hasWork),
  };
}
