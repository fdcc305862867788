/** A measured face: from the lock that took it to what is stored of it. */
import type { FlatCard } from '@platform/vision';
import {
  WARP_IMAGE_H,
  WARP_IMAGE_W,
  WARP_MARGIN_MM,
  WARP_PX_PER_MM,
  type BackDesign,
} from '@platform/vision/centering';
import { peekItem } from '@app/lib/catalog/itemCache';
import type { CaptureResult } from './capture';
import { layoutForMatch, offersEreader } from './ereader';
import {
  faceDetectedLayout,
  flagsAreUncertain,
  isAmber,
  linesFromEdges,
  perSide,
  type CardLayout,
  type FaceFlags,
  type LineSet,
} from './geometry';
import type { FaceState } from './history';
import { readoutSegments, type ReadoutSegments } from './readout';
import type { FaceId } from './slotRule';
import type { CenteringFace, FaceFileNames } from './storage/entries';

/** One face of a card, taken from the camera or a photo. */
export interface CenteringLock {
  readonly face: FaceId;
  /** Null for a front, and for a back that isn't known. */
  readonly design: BackDesign | null;
  readonly layout: CardLayout;
  readonly result: CaptureResult;
  readonly source: 'live' | 'photo';
  readonly card: FlatCard;
}

export type FaceSource =
  | { readonly kind: 'lock'; readonly payload: CenteringLock }
  | { readonly kind: 'saved'; readonly result: CenteringFace };

/** The fields that stay the same however the lines are moved. */
export type FaceMeta = Pick<
  CenteringFace,
  | 'face'
  | 'design'
  | 'detectedLayout'
  | 'detectedLines'
  | 'imageW'
  | 'imageH'
  | 'pxPerMm'
  | 'marginMm'
  | 'lockKind'
>;

export const linesFromResult = ({ edges }: CaptureResult): LineSet => linesFromEdges(edges);

export const flagsFromLock = ({ result }: CenteringLock): FaceFlags =>
  perSide((_, index) => {
    const edge = result.edges[index];
    return {
      doubt: !result.clean || (edge?.firstDoubt ?? 0) > 0,
      unstable: edge?.unstable ?? false,
      missing: !Number.isFinite(edge?.width),
      edited: false,
    };
  });

export const EMPTY_LINES: LineSet = linesFromEdges([]);

export const stateFromLock = (lock: CenteringLock): FaceState => ({
  lines: linesFromResult(lock.result),
  flags: flagsFromLock(lock),
  layout: lock.layout,
});

export const faceMeta = (source: FaceSource): FaceMeta =>
  source.kind === 'saved'
    ? { ...source.result, detectedLayout: faceDetectedLayout(source.result) }
    : {
        face: source.payload.face,
        design: source.payload.design,
        detectedLayout: source.payload.layout,
        detectedLines: linesFromResult(source.payload.result),
        imageW: WARP_IMAGE_W,
        imageH: WARP_IMAGE_H,
        pxPerMm: WARP_PX_PER_MM,
        marginMm: WARP_MARGIN_MM,
        lockKind: source.payload.result.clean ? 'clean' : 'bestGuess',
      };

export interface ReadoutValues {
  readonly layout: CardLayout;
  readonly segments: ReadoutSegments;
  /** A side waits for the user's eye. */
  readonly uncertain: boolean;
  /** The borders look like those of the cards with the other layout. */
  readonly ereaderShaped: boolean;
}

export const formatFace = ({ lines, flags, layout }: FaceState): ReadoutValues => ({
  layout,
  segments: readoutSegments(lines, flags, layout),
  uncertain: flagsAreUncertain(flags),
  ereaderShaped: layout === 'standard' && offersEreader(lines, flags),
});

/** The same object where there is nothing to confirm. */
export const confirmAmber = (flags: FaceFlags): FaceFlags =>
  flagsAreUncertain(flags)
    ? perSide((side) => (isAmber(flags[side]) ? { ...flags[side], edited: true } : flags[side]))
    : flags;

export const clearEdited = (flags: FaceFlags): FaceFlags =>
  perSide((side) => ({ ...flags[side], edited: false }));

export const newFaceResult = (
  meta: FaceMeta,
  names: FaceFileNames,
  { lines, flags, layout }: FaceState,
): CenteringFace => ({
  face: meta.face,
  design: meta.design,
  layout,
  detectedLayout: meta.detectedLayout,
  ...names,
  pxPerMm: meta.pxPerMm,
  marginMm: meta.marginMm,
  imageW: meta.imageW,
  imageH: meta.imageH,
  lines,
  detectedLines: meta.detectedLines,
  flags,
  lockKind: meta.lockKind,
});

export const storedFaceResult = (
  stored: CenteringFace,
  { lines, flags, layout }: FaceState,
): CenteringFace => ({ ...stored, lines, flags, layout, detectedLayout: faceDetectedLayout(stored) });

/** The card that was recognised may tell the layout. The same object where it doesn't. */
export function withMatchLayout(
  lock: CenteringLock,
  matchId: string | undefined,
  candidates: readonly string[],
): CenteringLock {
  const layout = layoutForMatch(lock.layout, matchId, peekItem, candidates);
  return layout === lock.layout ? lock : { ...lock, layout };
}
