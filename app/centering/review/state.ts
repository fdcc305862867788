/** What is under review, as the screen shows it and the modules beside this one change it. */
import type { FaceId, TargetSlot } from '@app/lib/centering/slotRule';
import type { CenteringEntry, CenteringMatch } from '@app/lib/centering/storage';
import { liveValue } from '@app/utils/liveValue';
import type { ReviewedFace } from './face';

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
  readonly recognised: CenteringMatch | undefined;
  readonly chosen: CenteringMatch | null | undefined;
  /** Cards that look alike, until the user has chosen. */
  readonly candidates: readonly string[];
  readonly isSaving: boolean;
}

export const NO_CARDS: readonly string[] = [];

/** The camera looks for a new card. */
export const START: Review = {
  isLive: true,
  targetSlot: 0,
  selected: 'front',
  front: null,
  back: null,
  open: null,
  recognised: undefined,
  chosen: undefined,
  candidates: NO_CARDS,
  isSaving: false,
};

export type ReviewState = ReturnType<typeof createReviewState>;

export function createReviewState() {
  const review = liveValue(START);
  return {
    get value() {
      return review.value;
    },
    watch: review.watch,
    change: (changes: Partial<Review>) => review.set({ ...review.value, ...changes }),
  };
}

export const shownMatch = ({ open, recognised, chosen }: Review): CenteringMatch | undefined =>
  chosen === undefined ? (open ? open.match : recognised) : (chosen ?? undefined);

export const shownFace = (review: Review): ReviewedFace | null =>
  review[review.selected] ?? review.front ?? review.back;

/** Whether a new card with at least one measured face is still to be saved. */
export const hasUnsaved = ({ open, front, back }: Review): boolean =>
  open === null && (front !== null || back !== null);
