/**
 * Paints a drawing's greys on the coarse field that the picture hash looks at. A whole drawing takes a tenth
 * of a millisecond or so, a hundredth of what its picture takes.
 */
import { CROP_TOP_RATIO, FIELD_COLUMNS, FIELD_ROWS } from '@formats/pictureHash';
import type { Brush, Outline, Paint } from './brush';
import { CARD_HEIGHT } from './canvas';
import { greyness } from './colour';

const CELL_WIDTH = 1 / FIELD_COLUMNS;
const CELL_HEIGHT = (CARD_HEIGHT * CROP_TOP_RATIO) / FIELD_ROWS;
/** Lines on which an outline is looked at within each row of cells. */
const LINES = 2;

export class FieldBrush implements Brush {
  readonly fine = false;
  readonly field = new Float32Array(FIELD_COLUMNS * FIELD_ROWS);
  readonly #cover = new Float32Array(FIELD_COLUMNS);

  fill(outline: Outline, paint: Paint): void {
    const points = corners(outline);
    let top = Infinity;
    let bottom = -Infinity;
    for (let at = 1; at < points.length; at += 2) {
      const y = points[at]!;
      if (y < top) top = y;
      if (y > bottom) bottom = y;
    }
    const grey = shade(paint, top, bottom);
    const last = Math.min(FIELD_ROWS - 1, Math.floor(bottom / CELL_HEIGHT));
    for (let row = Math.max(0, Math.floor(top / CELL_HEIGHT)); row <= last; row++) {
      this.#cover.fill(0);
      for (let line = 0; line < LINES; line++) {
        this.#coverLine(points, (row + (line + 0.5) / LINES) * CELL_HEIGHT);
      }
      this.#blend(row, grey, paint.alpha ?? 1);
    }
  }

  solid(outline: Outline, colour: Paint['colour']): void {
    this.fill(outline, { colour });
  }

  glow(x: number, y: number, radius: number, colour: Paint['colour'], alpha: number): void {
    const grey = greyness(colour);
    const firstRow = Math.max(0, Math.floor((y - radius) / CELL_HEIGHT));
    const lastRow = Math.min(FIELD_ROWS - 1, Math.floor((y + radius) / CELL_HEIGHT));
    const first = Math.max(0, Math.floor((x - radius) / CELL_WIDTH));
    const last = Math.min(FIELD_COLUMNS - 1, Math.floor((x + radius) / CELL_WIDTH));
    for (let row = firstRow; row <= lastRow; row++) {
      const dy = ((row + 0.5) * CELL_HEIGHT - y) / radius;
      for (let column = first; column <= last; column++) {
        const dx = ((column + 0.5) * CELL_WIDTH - x) / radius;
        const near = 1 - dx * dx - dy * dy;
        if (near <= 0) continue;
        const at = row * FIELD_COLUMNS + column;
        this.field[at]! += (grey - this.field[at]!) * alpha * near * near;
      }
    }
  }

  line(): void {}

  /** Adds what lies inside the outline on one line, in cells, to the row's cover. */
  #coverLine(points: readonly number[], y: number): void {
    const crossings: { x: number; way: number }[] = [];
    let px = points[points.length - 2]!;
    let py = points[points.length - 1]!;
    for (let at = 0; at < points.length; at += 2) {
      const qx = points[at]!;
      const qy = points[at + 1]!;
      if (py <= y !== qy <= y) {
        const x = px + ((y - py) / (qy - py)) * (qx - px);
        let place = crossings.length;
        while (place > 0 && crossings[place - 1]!.x > x) place--;
        crossings.splice(place, 0, { x, way: qy > py ? 1 : -1 });
      }
      px = qx;
      py = qy;
    }
    let winding = 0;
    for (let at = 0; at < crossings.length - 1; at++) {
      winding += crossings[at]!.way;
      if (winding !== 0) this.#coverSpan(crossings[at]!.x / CELL_WIDTH, crossings[at + 1]!.x / CELL_WIDTH);
    }
  }

  #coverSpan(from: number, to: number): void {
    from = Math.max(0, from);
    to = Math.min(FIELD_COLUMNS, to);
    for (let cell = Math.floor(from); cell < to; cell++) {
      this.#cover[cell]! += (Math.min(to, cell + 1) - Math.max(from, cell)) / LINES;
    }
  }

  #blend(row: number, grey: Shade, alpha: number): void {
    const start = row * FIELD_COLUMNS;
    const rowShare = grey.start + (row + 0.5) * CELL_HEIGHT * grey.down;
    for (let column = 0; column < FIELD_COLUMNS; column++) {
      const cover = this.#cover[column]!;
      if (cover === 0) continue;
      const share = Math.min(1, Math.max(0, rowShare + (column + 0.5) * CELL_WIDTH * grey.across));
      const value = grey.from + (grey.to - grey.from) * share;
      this.field[start + column]! += (value - this.field[start + column]!) * cover * alpha;
    }
  }
}

/** A grey that changes evenly along a line, written as a share of the way at 0, 0 and per unit from there. */
interface Shade {
  from: number;
  to: number;
  start: number;
  across: number;
  down: number;
}

function shade({ colour, to, along }: Paint, top: number, bottom: number): Shade {
  const from = greyness(colour);
  if (!to) return { from, to: from, start: 0, across: 0, down: 0 };
  const [x0, y0, x1, y1] = along ?? [0, top, 0, bottom];
  const dx = x1 - x0;
  const dy = y1 - y0;
  const length = dx * dx + dy * dy || 1;
  return {
    from,
    to: greyness(to),
    start: -(x0 * dx + y0 * dy) / length,
    across: dx / length,
    down: dy / length,
  };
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
  if (!outline.round) return points;
  const bent = new Array<number>(points.length * 2);
  const end = points.length;
  for (let at = 0; at < end; at++) {
    const before = points[(at - 2 + end) % end]!;
    const here = points[at]!;
    const after = points[(at + 2) % end]!;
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
