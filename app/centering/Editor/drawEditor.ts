/** Draws the lines and handles of a face into the editor's elements. Only their attributes change. */
import {
  AMBER,
  HANDLE_RIM,
  INNER_HANDLE,
  INNER_LINE,
  OUTER_HANDLE,
  OUTER_HANDLE_DARK,
  OUTER_HANDLE_DARK_RIM,
  OUTER_LINE,
  OUTER_LINE_DARK,
} from '@app/lib/centering/colors';
import {
  buildLinesPath,
  lineGroup,
  type EditorTransform,
  type LineGroup,
  type LineTone,
} from '@app/lib/centering/drawnLines';
import { LINE_IDS, type FaceFlags, type LineSet } from '@app/lib/centering/geometry';
import { circlePath, HANDLE_DOT_R, HANDLE_PIVOT_R, handlePoint, pillPaths, type Handle } from './editorMath';

export const GROUPS: readonly LineGroup[] = ['outer', 'inner', 'amber'];

/**
 * Only the outer lines depend on the tone; the inner and amber groups look the same in both.
 */
export const coloursOf = (
  tone: LineTone,
): Record<LineGroup, { line: string; handle: string; rim: string }> => ({
  outer:
    tone === 'dark'
      ? { line: OUTER_LINE_DARK, handle: OUTER_HANDLE_DARK, rim: OUTER_HANDLE_DARK_RIM }
      : { line: OUTER_LINE, handle: OUTER_HANDLE, rim: HANDLE_RIM },
  inner: { line: INNER_LINE, handle: INNER_HANDLE, rim: HANDLE_RIM },
  amber: { line: AMBER, handle: AMBER, rim: HANDLE_RIM },
});

/**
 * Writes to every matching element below the root, so a part may be present more than once.
 * Without a match nothing happens.
 */
const write = (root: Element, part: string, group: LineGroup, path: string) => {
  for (const element of root.querySelectorAll(`[data-part="${part}"][data-group="${group}"]`))
    element.setAttribute('d', path);
};

/**
 * Each group is written on every call, so the path from an earlier draw is always replaced.
 */
export function drawLines(root: Element, lines: LineSet, flags: FaceFlags, to: EditorTransform) {
  for (const group of GROUPS) write(root, 'line', group, buildLinesPath(group, lines, flags, to));
}

export function drawHandles(
  root: Element,
  lines: LineSet,
  flags: FaceFlags,
  to: EditorTransform,
  held: Handle | null,
) {
  // Groups that end up with no lines are written too, as empty paths. Otherwise a line whose flags
  // move it to another group would leave its old handles behind.
  for (const group of GROUPS) {
    let [rings, pills, marks] = ['', '', ''];
    for (const line of LINE_IDS) {
      if (lineGroup(line, flags) !== group) continue;
      for (const kind of ['start', 'end'] as const) {
        // While one end is held, the opposite end of that line is its pivot and is drawn larger:
        // with the start held, the end gets a radius of 10 and not 6 at handle scale 1. Holding
        // the centre moves the whole line, so neither end is a pivot.
        const isPivot = held?.line === line && held.kind !== 'centre' && held.kind !== kind;
        rings += circlePath(handlePoint({ line, kind }, lines, to), isPivot ? HANDLE_PIVOT_R : HANDLE_DOT_R);
      }
      const paths = pillPaths(line, handlePoint({ line, kind: 'centre' }, lines, to));
      pills += paths.pill;
      marks += paths.marks;
    }
    write(root, 'ring', group, rings);
    write(root, 'pill', group, pills);
    write(root, 'mark', group, marks);
  }
}
