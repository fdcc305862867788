/**
 * The card under review: at most a front and a back, the card of the catalogue that it is, and where it is stored. A new
 * card is stored once, when the user says so; one that was opened again is stored after every change.
 */
import { announce } from '@platform/announce';
import type { Match } from '@platform/vision';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import {
  clearEdited,
  confirmAmber,
  faceMeta,
  newFaceResult,
  stateFromLock,
  storedFaceResult,
  withMatchLayout,
  type CenteringLock,
  type FaceMeta,
  type FaceSource,
} from '@app/lib/centering/faces';
import { isEreaderCard } from '@app/lib/centering/ereader';
import { faceLayout, type CardLayout } from '@app/lib/centering/geometry';
import {
  pushSnapshot,
  seedHistory,
  undoStep,
  withLayout,
  type FaceHistory,
  type FaceState,
} from '@app/lib/centering/history';
import { identify } from '@app/lib/centering/identify';
import { buildMatch, buildMatchFromCard, candidateIds, matchCandidateIds } from '@app/lib/centering/match';
import { dropFace, snapshotFor } from '@app/lib/centering/rowBinding';
import { createSaveCollector } from '@app/lib/centering/saveFacts';
import type { FaceId, TargetSlot } from '@app/lib/centering/slotRule';
import {
  deleteEntries,
  newEntryId,
  findEntry,
  newFaceFileNames,
  saveEntry,
  type CenteringEntry,
  type CenteringFace,
  type CenteringMatch,
  type NewImages,
} from '@app/lib/centering/storage';
import { createAutoSaveQueue } from '@app/lib/centering/storage/autoSave';
import { storedPicture } from '@app/lib/centering/storedPictures';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { noteChoice } from '@app/lib/openChoices';
import { track } from '@app/lib/toolTelemetry';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';

export interface ReviewedFace {
  readonly source: FaceSource;
  readonly meta: FaceMeta;
  /** Null when the stored photo is gone. */
  readonly picture: Promise<Blob | null>;
  /** The last state is the one that counts. */
  readonly history: FaceHistory;
  /** The face as the editor shows it, in the middle of a drag too. */
  readonly live: LiveValue<FaceState>;
}

export interface Review {
  /** The camera is measuring. Faces that were measured before are kept meanwhile. */
  readonly isLive: boolean;
  readonly targetSlot: TargetSlot;
  readonly selected: FaceId;
  readonly front: ReviewedFace | null;
  readonly back: ReviewedFace | null;
  /** The saved result that is open, as it was last handed on to be stored. */
  readonly open: CenteringEntry | null;
  /** The card as it was recognised, and as the user chose it: null when they said that it isn't in the catalogue. */
  readonly recognised?: CenteringMatch;
  readonly chosen?: CenteringMatch | null;
  /** Cards that look alike, until the user has chosen. */
  readonly candidates: readonly string[];
  readonly isSaving: boolean;
}

const NO_CARDS: readonly string[] = [];

const START: Review = {
  isLive: true,
  targetSlot: 0,
  selected: 'front',
  front: null,
  back: null,
  open: null,
  candidates: NO_CARDS,
  isSaving: false,
};

export const shownMatch = ({ open, recognised, chosen }: Review): CenteringMatch | undefined =>
  chosen === undefined ? (open ? open.match : recognised) : (chosen ?? undefined);

export const shownFace = (review: Review): ReviewedFace | null =>
  review[review.selected] ?? review.front ?? review.back;

/** Whether a new card with at least one measured face is still to be saved. */
export const hasUnsaved = ({ open, front, back }: Review): boolean =>
  open === null && (front !== null || back !== null);

export const committed = ({ history }: ReviewedFace): FaceState => history.at(-1)!;

export const isNew = (face: ReviewedFace | null) => face?.source.kind === 'lock';

const reviewed = (source: FaceSource, state: FaceState, picture: Promise<Blob | null>): ReviewedFace => ({
  source,
  meta: faceMeta(source),
  picture,
  history: seedHistory(state),
  live: liveValue(state),
});

function savedFace(result: CenteringFace | null): ReviewedFace | null {
  if (!result) return null;
  const { lines, flags } = result;
  const state = { lines, flags, layout: faceLayout(result) };
  const picture = result.imagePath ? storedPicture(result.imagePath).catch(() => null) : null;
  return reviewed({ kind: 'saved', result }, state, picture ?? Promise.resolve(null));
}

const imagesOf = (face: ReviewedFace | null) =>
  face?.source.kind === 'lock' ? face.source.payload.card : undefined;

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

interface Options {
  /** Clears away leftover files; awaited before the first write. */
  sweep: () => Promise<unknown>;
  /** The camera is to look for a card again. */
  rescan(): void;
}

export type ReviewController = ReturnType<typeof createReviewController>;

export function createReviewController({ sweep, rescan }: Options) {
  const state = liveValue(START);
  /** Goes up whenever the card changes or is recognised anew: answers to earlier requests are stale. */
  let turn = 0;
  let isOpening = false;
  /** The user knows that the open result isn't stored. */
  let hasFailed = false;
  const facts = createSaveCollector();
  state.watch(() => noteChoice('centering', !state.value.isLive && state.value.candidates.length > 0));

  const queue = createAutoSaveQueue({
    write: saveEntry,
    beforeFirstWrite: sweep,
    onWritten(entry) {
      noteSaved(entry);
      if (hasFailed) announce(i18n.t('screens:centering.saved'));
      hasFailed = false;
    },
    onFailed(error) {
      recordErrorOnce(error);
      // Once is enough, until it works again.
      if (!hasFailed) notify({ messageKey: 'screens:centering.saveFailed' }, 'error');
      hasFailed = true;
    },
    discard: (id) => void deleteEntries([id]).catch(recordErrorOnce),
  });

  const change = (changes: Partial<Review>) => state.set({ ...state.value, ...changes });

  function noteSaved(entry: CenteringEntry) {
    const { front, back } = state.value;
    const sourceOf = (face: ReviewedFace | null) =>
      face?.source.kind === 'lock' ? face.source.payload.source : 'live';
    facts.noteWritten(entry, { front: sourceOf(front), back: sourceOf(back) });
  }

  /** Stores the open result as it is now; a new card waits for the user. */
  function autoSave() {
    const { open, front, back } = state.value;
    if (!open) return;
    const held = { front: resultOf(front, open.id), back: resultOf(back, open.id) };
    const entry = snapshotFor(open, held, shownMatch(state.value));
    if (!entry) return;
    for (const face of [front, back]) {
      const images = imagesOf(face);
      const name = face && fileNames.get(face.source)?.imagePath;
      if (images && name && open[face.meta.face]?.imagePath !== name) queue.stage(name, images);
    }
    change({ open: entry });
    queue.enqueue(entry);
  }

  function returnToLive(targetSlot: TargetSlot, changes: Partial<Review> = {}) {
    facts.report(queue.hasWork);
    change({ ...changes, isLive: true, targetSlot, candidates: NO_CARDS });
    rescan();
  }

  function reset() {
    turn++;
    queue.pruneStaged();
    returnToLive(0, { ...START, recognised: undefined, chosen: undefined });
  }

  function update(id: FaceId, next: FaceState) {
    const face = state.value[id];
    if (!face) return;
    face.live.set(next);
    change({ [id]: { ...face, history: pushSnapshot(face.history, next) } });
    autoSave();
  }

  const updateShown = (next: (face: ReviewedFace) => FaceState) => {
    const face = shownFace(state.value);
    if (face) update(face.meta.face, next(face));
  };

  function setLayout(id: FaceId, layout: CardLayout) {
    const face = state.value[id];
    if (face && committed(face).layout !== layout) update(id, { ...committed(face), layout });
  }

  function choose(match: CenteringMatch | null) {
    if (match && isEreaderCard(match.id, peekItem)) setLayout('front', 'ereader');
    change({ chosen: match, candidates: NO_CARDS });
    autoSave();
  }

  /** Names the front, and lets its card tell the layout. */
  async function recognise(lock: CenteringLock): Promise<CenteringMatch | undefined> {
    const own = ++turn;
    change({ recognised: undefined, chosen: undefined, candidates: NO_CARDS });
    const matches = await identify(lock.card);
    if (own !== turn) return undefined;
    const settle = () => {
      const { defaultVariant } = getScannerSettings();
      const recognised = buildMatch(matches, peekItem, defaultVariant);
      const { open, chosen } = state.value;
      const candidates = open || chosen !== undefined ? NO_CARDS : matchCandidateIds(matches, peekItem);
      change({ recognised, candidates });
      followMatch(lock, matches);
      return shownMatch(state.value);
    };
    const ids = candidateIds(matches);
    if (!ids.every((id) => peekItem(id))) {
      await ensureItems(ids).catch(recordErrorOnce);
      if (own !== turn) return undefined;
    }
    return settle();
  }

  function followMatch(lock: CenteringLock, matches: readonly Match[]) {
    const { front, open } = state.value;
    if (open || front?.source.kind !== 'lock' || front.source.payload !== lock) return;
    const { layout } = withMatchLayout(lock, shownMatch(state.value)?.id, candidateIds(matches));
    if (layout === lock.layout) return;
    const history = withLayout(front.history, lock.layout, layout);
    front.live.set(history.at(-1)!);
    change({ front: { ...front, history, meta: { ...front.meta, detectedLayout: layout } } });
  }

  async function openEntry(id: string) {
    facts.report(queue.hasWork);
    const own = ++turn;
    if (queue.hasWork(id)) {
      isOpening = true;
      await queue.whenSettled(id);
      isOpening = false;
      if (own !== turn) return;
    }
    const open = findEntry(id);
    if (!open) return;
    state.set({
      ...START,
      isLive: false,
      selected: open.front ? 'front' : 'back',
      front: savedFace(open.front),
      back: savedFace(open.back),
      open,
    });
  }

  return {
    state: state as Pick<LiveValue<Review>, 'value' | 'watch'>,

    /** Takes a measured face. False: the camera has to measure again, since nobody was waiting for it. */
    take(lock: CenteringLock): Promise<CenteringMatch | undefined> | false {
      if (!state.value.isLive || isOpening) return false;
      const source: FaceSource = { kind: 'lock', payload: lock };
      const face = reviewed(source, stateFromLock(lock), Promise.resolve(lock.card.jpeg));
      track({ k: 'cc_lock', kind: face.meta.lockKind, source: lock.source });
      change({ [lock.face]: face, selected: lock.face, isLive: false });
      const match = lock.face === 'front' ? recognise(lock) : Promise.resolve(undefined);
      autoSave();
      return match;
    },

    select: (selected: FaceId) => change({ selected }),

    /** The editor has finished a change of the lines. */
    edited(id: FaceId) {
      const face = state.value[id];
      if (face) update(id, { ...face.live.value, layout: committed(face).layout });
    },

    resetLines: () =>
      updateShown((face) => ({
        lines: face.meta.detectedLines,
        flags: clearEdited(face.live.value.flags),
        layout: face.meta.detectedLayout,
      })),

    confirmAll() {
      const face = shownFace(state.value);
      if (!face) return;
      const flags = confirmAmber(committed(face).flags);
      if (flags !== committed(face).flags) update(face.meta.face, { ...committed(face), flags });
    },

    undo() {
      const face = shownFace(state.value);
      const step = face && undoStep(face.history);
      if (!step) return;
      face.live.set(step.restored);
      change({ [face.meta.face]: { ...face, history: step.history } });
      autoSave();
    },

    chooseLayout: (layout: CardLayout) => {
      const face = shownFace(state.value);
      if (face) setLayout(face.meta.face, layout);
    },

    choose,

    async chooseCard(id: string) {
      const own = turn;
      const { defaultVariant } = getScannerSettings();
      if (!peekItem(id)) await ensureItems([id]).catch(recordErrorOnce);
      const match = buildMatchFromCard(id, peekItem, defaultVariant);
      if (match && own === turn) choose(match);
    },

    /** While a card is being stored, nothing may take it away. */
    rescan(id: FaceId) {
      const { isSaving, front, open } = state.value;
      if (isSaving) return;
      track({ k: 'cc_rescan' });
      // An open result keeps what it has until something better comes.
      const saved = savedFace(open?.[id] ?? null);
      if (id === 'front') turn++;
      const match = id === 'front' ? { recognised: undefined, chosen: undefined } : {};
      returnToLive(id === 'back' && front ? 1 : 0, { [id]: saved, ...match });
    },

    scan(slot: TargetSlot) {
      if (!state.value.isSaving) returnToLive(slot);
    },

    /** Back to a face that waits for its other one. */
    review: (selected: FaceId) => change({ selected, isLive: false }),

    /** Turns the measured back into the front, for a card that was scanned the wrong way round. */
    swapToFront() {
      const { back, front, open, isSaving } = state.value;
      if (back?.source.kind !== 'lock' || front || open || isSaving) return;
      const lock: CenteringLock = { ...back.source.payload, face: 'front' };
      const source: FaceSource = { kind: 'lock', payload: lock };
      change({ front: { ...back, source, meta: faceMeta(source) }, back: null, selected: 'front' });
      void recognise(lock);
    },

    dropBack() {
      const { open, isSaving } = state.value;
      if (isSaving) return;
      change({ back: null, selected: 'front', open: open && dropFace(open, 'back') });
      autoSave();
    },

    /** Stores a new card; returns whether that worked. */
    async save(): Promise<boolean> {
      const { front, back, isSaving } = state.value;
      if (isSaving || (!front && !back)) return false;
      change({ isSaving: true });
      const id = newEntryId();
      const match = shownMatch(state.value);
      const entry: CenteringEntry = {
        id,
        createdAt: Date.now(),
        front: resultOf(front, id),
        back: resultOf(back, id),
        ...(match && { match }),
      };
      const images: NewImages = { front: imagesOf(front), back: imagesOf(back) };
      try {
        await sweep().catch(() => {});
        await saveEntry(entry, images);
        noteSaved(entry);
        reset();
        notify({ messageKey: 'toasts:collection.saved' }, 'success');
        return true;
      } catch (error) {
        recordErrorOnce(error);
        notify({ messageKey: 'screens:centering.saveFailed' }, 'error');
        return false;
      } finally {
        change({ isSaving: false });
      }
    },

    discard() {
      if (state.value.isSaving) return;
      track({ k: 'cc_discard' });
      reset();
    },

    /** Leaves an open result, once all of it is stored. */
    async done(): Promise<boolean> {
      if (state.value.isSaving) return false;
      if (queue.status === 'failed') {
        change({ isSaving: true });
        const isStored = await queue.retry();
        change({ isSaving: false });
        if (!isStored) {
          notify({ messageKey: 'screens:centering.saveFailed' }, 'error');
          return false;
        }
      }
      reset();
      return true;
    },

    openEntry,

    /** Results were deleted. */
    forget(ids: readonly string[]) {
      for (const id of ids) queue.cancelPending(id);
      if (state.value.open && ids.includes(state.value.open.id)) reset();
    },

    forgetAll() {
      queue.cancelAll();
      if (state.value.open) reset();
    },

    reportFacts: () => facts.report(queue.hasWork),
  };
}
