/** The order of saved results, and what a row says of its faces. */
import type { Translate } from '@app/lib/i18n';
import {
  axisLabel,
  axisRatio,
  faceLayout,
  flagsAreUncertain,
  layoutAxes,
  missingMap,
} from '@app/lib/centering/geometry';
import { EM_DASH, formatAxis } from '@app/lib/centering/readout';
import { spokenAxis } from '@app/lib/centering/spoken';
import type { CenteringEntry, CenteringFace, CenteringMatch } from '@app/lib/centering/storage';
import { sortByKey } from '@app/utils/sortByKey';

export const CENTERING_SORTS = ['recent', 'value', 'centered', 'name'] as const;
export type CenteringSort = (typeof CENTERING_SORTS)[number];

/**
 * Pairs each axis of the face's layout with its ratio. The ratio can be empty for an axis that
 * could not be measured, so callers have to handle that.
 */
const ratiosOf = (face: CenteringFace) =>
  layoutAxes(faceLayout(face)).map((axis) => ({
    axis,
    ratio: axisRatio(face.lines, axis, missingMap(face.flags)),
  }));

export const faceRatioText = (face: CenteringFace | null): string =>
  face
    ? ratiosOf(face)
        .map(({ axis, ratio }) => `${axisLabel(axis)} ${formatAxis(ratio)}`)
        .join(' · ')
    : EM_DASH;

export const spokenFaceRatios = (t: Translate, face: CenteringFace | null): string =>
  face
    ? ratiosOf(face)
        .map(({ axis, ratio }) => spokenAxis(t, axis, formatAxis(ratio)))
        .join('. ')
    : t('screens:centering.a11y.notMeasured');

export const entryIsUncertain = ({ front, back }: CenteringEntry): boolean =>
  [front, back].some((face) => face !== null && flagsAreUncertain(face.flags));

/** The worse axis of the first measured face: 50 is perfect. Null where none could be measured. */
export function centeringScore({ front, back }: CenteringEntry): number | null {
  // The back counts only when there is no front at all; a front without a single ratio still
  // scores null.
  const face = front ?? back;
  // Axes without a ratio drop out, so one measured axis is enough. First shares of 55 and 62 give
  // a score of 62.
  const shares = face ? ratiosOf(face).flatMap(({ ratio }) => (ratio ? [ratio[0]] : [])) : [];
  // Math.max of an empty list is -Infinity, which would sort as a real score, hence null.
  return shares.length > 0 ? Math.max(...shares) : null;
}

export function sortCenteringRows(
  rows: readonly CenteringEntry[],
  sort: CenteringSort,
  valueOf: (match: CenteringMatch) => number | null,
): CenteringEntry[] {
  switch (sort) {
    case 'value':
      return sortByKey(rows, ({ match }) => (match ? valueOf(match) : null), 'desc');
    case 'centered':
      // Ascending, because a lower score is better centered: 52 comes before 60.
      return sortByKey(rows, centeringScore, 'asc');
    case 'name':
      return sortByKey(rows, ({ match }) => match?.name, 'asc');
    default:
      // 'recent' keeps the order in which the rows arrive, as a new array.
      return [...rows];
  }
}
