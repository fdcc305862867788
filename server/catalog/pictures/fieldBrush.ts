/**
 * Paints a drawing's greys on the coarse grid that the picture hash is computed from. That takes a hundredth of the
 * work for a whole picture.
 */
import { CROP_TOP_RATIO, FIELD_COLUMNS, FIELD_ROWS } from '@formats/pictureHash';
import { boundsOf, type Brush, type Outline, type Paint } from './brush';
import { CARD_HEIGHT } from './canvas';
import { greyness, mix, WHITE, type Colour } from './colour';
import { INK, INK_WIDTH, inkOf } from './ink';

/**
 * Brush coordinates count in card widths, and these two factors turn them into cells. The rows
 * span only the top CROP_TOP_RATIO of the card's height, so whatever lies lower falls outside the
 * field and is clipped.
 */
const CELLS_ACROSS = FIELD_COLUMNS;
const CELLS_DOWN = FIELD_ROWS / (CARD_HEIGHT * CROP_TOP_RATIO);
/** An outline's edge can end one cell beyond the field. */
const STRIDE = FIELD_COLUMNS + 2;

/**
 * Outlines pass through two stages: `#trace` notes signed changes of coverage in `#steps`, then
 * `#blend` sums them along each row, mixes the grey into `field` and sets them back to zero. The
 * scratch array is shared by all fills, so a fill relies on finding it empty.
 */
export class FieldBrush implements Brush {
  readonly fine = false;
  /**
   * Greys row by row, starting at 0. Later shapes mix over earlier ones, so the order of drawing
   * counts.
   */
  readonly field = new Float32Array(FIELD_COLUMNS * FIELD_ROWS);
  /**
   * How much the covered part of each cell differs from that of the cell to its left. Adding these up along a row gives
   * the coverage.
   */
  readonly #steps = new Float32Array(STRIDE * FIELD_ROWS);

  fill(outline: Outline, paint: Paint): void {
    const [left, top, right, bottom] = boundsOf(outline);
    const firstRow = Math.max(0, Math.floor(top * CELLS_DOWN));
    const endRow = Math.min(FIELD_ROWS, Math.ceil(bottom * CELLS_DOWN));
    const first = Math.max(0, Math.floor(left * CELLS_ACROSS));
    const end = Math.min(FIELD_COLUMNS, Math.ceil(right * CELLS_ACROSS));
    // This has to come before `#trace`: changes noted for an outline that is never blended would
    // stay in `#steps` and show up in the next fill.
    if (firstRow >= endRow || first >= end) return;
    this.#trace(corners(outline));
    const shade = shadeOf(paint, top, bottom);
    const alpha = paint.alpha ?? 1;
    for (let row = firstRow; row < endRow; row++) this.#blend(row, first, end, shade, alpha);
  }

  /**
   * The enlarged ink shape goes down first and the outline itself over it, which leaves ink only
   * as a rim. The gradient runs from lighter at the top left to darker at the bottom, 60% of the
   * way across.
   */
  solid(outline: Outline, colour: Colour): void {
    const [left, top, right, bottom] = boundsOf(outline);
    this.fill(inked(outline, left, top, right, bottom), { colour: inkOf(colour) });
    this.fill(outline, {
      colour: mix(colour, WHITE, 0.15),
      to: mix(colour, INK, 0.15),
      along: [left, top, left + (right - left) * 0.6, bottom],
    });
  }

  glow(x: number, y: number, radius: number, colour: Colour, alpha: number): void {
    const grey = greyness(colour);
    const firstRow = Math.max(0, Math.floor((y - radius) * CELLS_DOWN));
    const lastRow = Math.min(FIELD_ROWS - 1, Math.floor((y + radius) * CELLS_DOWN));
    const first = Math.max(0, Math.floor((x - radius) * CELLS_ACROSS));
    const last = Math.min(FIELD_COLUMNS - 1, Math.floor((x + radius) * CELLS_ACROSS));
    for (let row = firstRow; row <= lastRow; row++) {
      const dy = ((row + 0.5) / CELLS_DOWN - y) / radius;
      for (let column = first; column <= last; column++) {
        const dx = ((column + 0.5) / CELLS_ACROSS - x) / radius;
        // Falls from 1 at the centre to 0 at the radius, and its square weights the colour.
        // Halfway out this is 1 - 0.25 = 0.75, so the cell moves 0.5625 of `alpha` towards the
        // glow's grey.
        const near = 1 - dx * dx - dy * dy;
        if (near <= 0) continue;
        const at = row * FIELD_COLUMNS + column;
        this.field[at]! += (grey - this.field[at]!) * alpha * near * near;
      }
    }
  }

  /**
   * Lines leave the greys untouched.
   */
  line(): void {}

  /**
   * Starting from the last point closes the outline without repeating a point. Level edges are
   * skipped: they bound no coverage within a row, and `#edge` would divide by their zero height.
   */
  #trace(points: readonly number[]): void {
    let x = points[points.length - 2]! * CELLS_ACROSS;
    let y = points[points.length - 1]! * CELLS_DOWN;
    for (let at = 0; at < points.length; at += 2) {
      const nextX = points[at]! * CELLS_ACROSS;
      const nextY = points[at + 1]! * CELLS_DOWN;
      if (y < nextY) this.#edge(x, y, nextX, nextY, 1);
      else if (y > nextY) this.#edge(nextX, nextY, x, y, -1);
      x = nextX;
      y = nextY;
    }
  }

  /**
   * Adds one edge of an outline: cells to the right of a downward edge are inside, those to the right of an upward one
   * outside again.
   */
  #edge(x0: number, y0: number, x1: number, y1: number, way: number): void {
    // Callers pass the upper end first, so y1 is greater than y0 and the slope is finite; `way`
    // keeps the original direction.
    const slope = (x1 - x0) / (y1 - y0);
    const end = Math.min(FIELD_ROWS, y1);
    for (let row = Math.max(0, Math.floor(y0)); row < end; row++) {
      const from = Math.max(row, y0);
      const to = Math.min(row + 1, y1);
      const share = (to - from) * way;
      // Clamping keeps an edge left of the field at column 0, so the cells to its right still
      // count as covered. An edge to the right lands on column FIELD_COLUMNS, which the two spare
      // entries of STRIDE have room for.
      const a = inField(x0 + (from - y0) * slope);
      const b = inField(x0 + (to - y0) * slope);
      const left = Math.min(a, b);
      const right = Math.max(a, b);
      const start = row * STRIDE;
      const first = Math.floor(left);
      if (right <= first + 1) {
        // The edge stays within one column, so its mean position splits the share. A full-height
        // edge at x = 3.25 adds 0.75 to cell 3 and 0.25 to cell 4, and the running sum is 1 from
        // cell 4 on.
        const beyond = (left + right) / 2 - first;
        this.#steps[start + first]! += share * (1 - beyond);
        this.#steps[start + first + 1]! += share * beyond;
        continue;
      }
      // The edge crosses several cells: each takes what lies right of the edge's own piece in it.
      let covered = 0;
      for (let cell = first; cell < right; cell++) {
        const enter = Math.max(left, cell);
        const leave = Math.min(right, cell + 1);
        const passed = (leave - left) / (right - left);
        const before = (enter - left) / (right - left);
        // The area right of the edge within this cell, in three parts: beside the height passed
        // earlier, under the slanted piece, and beyond its exit. An edge from x = 2.5 to 4.5 over
        // a full row gives 0.0625, 0.5 and 0.9375 for cells 2, 3 and 4.
        const cover =
          before * (leave - enter) + ((passed - before) * (leave - enter)) / 2 + passed * (cell + 1 - leave);
        this.#steps[start + cell]! += share * (cover - covered);
        covered = cover;
      }
      // Brings the running sum up to the whole share for everything beyond the edge; in the
      // example above, cell 5 gets the last 0.0625.
      this.#steps[start + Math.ceil(right)]! += share * (1 - covered);
    }
  }

  #blend(row: number, first: number, end: number, shade: Shade, alpha: number): void {
    const { from, to, start, across, down } = shade;
    const steps = this.#steps;
    const field = this.field;
    let share = start + ((row + 0.5) / CELLS_DOWN) * down + ((first + 0.5) / CELLS_ACROSS) * across;
    let cover = 0;
    for (let column = first; column < end; column++) {
      const at = row * FIELD_COLUMNS + column;
      cover += steps[row * STRIDE + column]!;
      steps[row * STRIDE + column] = 0;
      // The sum is negative when the outline runs the other way round, so only its size counts.
      // Below 0.001 it is taken for rounding left over from the additions, and above 1, where an
      // outline overlaps itself, it is capped.
      const inside = cover < 0 ? -cover : cover;
      if (inside > 0.001) {
        const grey = from + (to - from) * (share < 0 ? 0 : share > 1 ? 1 : share);
        field[at]! += (grey - field[at]!) * (inside > 1 ? 1 : inside) * alpha;
      }
      share += across / CELLS_ACROSS;
    }
    // A right-hand edge can leave changes in the two entries after the last painted column, and
    // these must not reach the next fill.
    steps[row * STRIDE + end] = 0;
    steps[row * STRIDE + end + 1] = 0;
  }
}

const inField = (x: number) => Math.min(FIELD_COLUMNS, Math.max(0, x));

/** A linear gradient of greys, given by its value at 0, 0 and its change per unit. */
interface Shade {
  /**
   * `from` and `to` are the greys where the gradient's share is 0 and 1. The share at x, y is
   * start + x * across + y * down, and `#blend` clamps it.
   */
  from: number;
  to: number;
  start: number;
  across: number;
  down: number;
}

function shadeOf({ colour, to, along }: Paint, top: number, bottom: number): Shade {
  const from = greyness(colour);
  if (!to) return { from, to: from, start: 0, across: 0, down: 0 };
  const [x0, y0, x1, y1] = along ?? [0, top, 0, bottom];
  const dx = x1 - x0;
  const dy = y1 - y0;
  // Projects a point onto the gradient's axis. For an axis from y = 0.2 to 0.6 the squared length
  // is 0.16, `start` is -0.5 and `down` is 2.5, so the share is 0 at 0.2 and 1 at 0.6. An axis
  // without length uses 1 instead, which leaves the plain `from` grey.
  const length = dx * dx + dy * dy || 1;
  return {
    from,
    to: greyness(to),
    start: -(x0 * dx + y0 * dy) / length,
    across: dx / length,
    down: dy / length,
  };
}

/** The outline with the ink around it. */
function inked(outline: Outline, left: number, top: number, right: number, bottom: number): Outline {
  if ('ellipse' in outline) {
    const [x, y, across, down, turn] = outline.ellipse;
    return { ellipse: [x, y, across + INK_WIDTH, down + INK_WIDTH, turn] };
  }
  const x = (left + right) / 2;
  const y = (top + bottom) / 2;
  // Stretches the points about the middle of their bounds, so that the bounds grow by INK_WIDTH on
  // each side. Points nearer the middle move less.
  const wider = 1 + (2 * INK_WIDTH) / (right - left);
  const higher = 1 + (2 * INK_WIDTH) / (bottom - top);
  const points = outline.points.map((value, at) =>
    at % 2 ? y + (value - y) * higher : x + (value - x) * wider,
  );
  return { points, round: outline.round };
}

/** The outline as straight lines, bent ones cut once in the middle. */
function corners(outline: Outline): readonly number[] {
  if ('ellipse' in outline) {
    const [x, y, across, down, turn] = outline.ellipse;
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    const points = new Array<number>(CIRCLE.length);
    for (let at = 0; at < CIRCLE.length; at += 2) {
      const dx = CIRCLE[at]! * across;
      const dy = CIRCLE[at + 1]! * down;
      points[at] = x + dx * cos - dy * sin;
      points[at + 1] = y + dx * sin + dy * cos;
    }
    return points;
  }
  const { points } = outline;
  // Hands out the outline's own array, so callers may only read it.
  if (!outline.round) return points;
  const end = points.length;
  const bent = new Array<number>(end * 2);
  // Each point of a round outline is the control point of a curve between the midpoints of its two
  // sides. It yields two points: the midpoint before it, and the curve's middle, which works out
  // as 1/8, 3/4 and 1/8 of the three neighbours.
  for (let at = 0; at < end; at++) {
    const before = points[at < 2 ? at - 2 + end : at - 2]!;
    const here = points[at]!;
    const after = points[at + 2 < end ? at + 2 : at + 2 - end]!;
    const place = (at >> 1) * 4 + (at & 1);
    bent[place] = (before + here) / 2;
    bent[place + 2] = before / 8 + here * 0.75 + after / 8;
  }
  return bent;
}

/** Twelve points a little outside the unit circle, which enclose the circle's area. */
const CIRCLE = Array.from({ length: 12 }, (_, at) => (at * Math.PI) / 6).flatMap((angle) => [
  Math.cos(angle) * 1.0233,
  Math.sin(angle) * 1.0233,
]);
