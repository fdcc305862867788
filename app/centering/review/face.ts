/** A face of the card under review: as it was measured or stored, and as the user has corrected it since. */
import {
  faceMeta,
  stateFromLock,
  type CenteringLock,
  type FaceMeta,
  type FaceSource,
} from '@app/lib/centering/faces';
import { faceLayout } from '@app/lib/centering/geometry';
import { seedHistory, type FaceHistory, type FaceState } from '@app/lib/centering/history';
import type { CenteringFace } from '@app/lib/centering/storage';
import { storedPicture } from '@app/lib/centering/storedPictures';
import { liveValue, type LiveValue } from '@app/utils/liveValue';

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

export const committed = ({ history }: ReviewedFace): FaceState => history.at(-1)!;

export const isNew = (face: ReviewedFace | null) => face?.source.kind === 'lock';

const reviewed = (source: FaceSource, state: FaceState, picture: Promise<Blob | null>): ReviewedFace => ({
  source,
  meta: faceMeta(source),
  picture,
  history: seedHistory(state),
  live: liveValue(state),
});

export const measuredFace = (lock: CenteringLock): ReviewedFace =>
  reviewed({ kind: 'lock', payload: lock }, stateFromLock(lock), Promise.resolve(lock.card.jpeg));

export function savedFace(result: CenteringFace | null): ReviewedFace | null {
  if (!result) return null;
  const { lines, flags } = result;
  const state = { lines, flags, layout: faceLayout(result) };
  const picture = result.imagePath ? storedPicture(result.imagePath).catch(() => null) : null;
  return reviewed({ kind: 'saved', result }, state, picture ?? Promise.resolve(null));
}
