/** The straight lines in a picture. A card's outline is rarely whole, but its sides stay straight. */
import type { Edges } from './scene';

/** A direction, one pixel long. */
export interface Way {
  readonly dx: number;
  readonly dy: number;
}

/** A line through a point, in the small copy's pixels. */
export interface Line extends Way {
  readonly x: number;
  readonly y: number;
  /** The edge pixels on the line, as indices of the small copy. */
  readonly pixels: number[];
  /** How far these stray from the line, squared. */
  readonly spread: number;
}

const SHORTEST_RUN = 12;
const MOST_SPREAD = 1.2;
/** The smallest squared cosine between the gradients of neighbouring pixels on one line. */
const ONE_DIRECTION = 0.92;

/** The sine of the angle between them. */
export const slant = (a: Way, b: Way): number => a.dx * b.dy - a.dy * b.dx;

/** Longest first. Runs of edge pixels with one direction, joined across fingers and glare. */
export function findLines(edges: Edges): Line[] {
  const longestFirst = (a: Line, b: Line) => b.pixels.length - a.pixels.length;
  const lines: Line[] = [];
  for (const run of findRuns(edges).sort(longestFirst)) {
    const at = lines.findIndex((line) => isOnOneLine(line, run));
    if (at < 0) lines.push(run);
    else lines[at] = fitLine(lines[at]!.pixels.concat(run.pixels), edges.width);
  }
  return lines.sort(longestFirst);
}

function isOnOneLine(line: Line, run: Line): boolean {
  const off = (run.x - line.x) * line.dy - (run.y - line.y) * line.dx;
  return Math.abs(slant(line, run)) < 0.06 && Math.abs(off) < 1.5;
}

function findRuns({ width, across, down, marks }: Edges): Line[] {
  const around = [-width - 1, -width, -width + 1, -1, 1, width - 1, width, width + 1];
  const left = marks.slice();
  const runs: Line[] = [];
  for (let seed = left.indexOf(255); seed >= 0; seed = left.indexOf(255, seed)) {
    const run = [seed];
    left[seed] = 0;
    // The run's own direction settles as it grows.
    let nx = across[seed]!;
    let ny = down[seed]!;
    for (const at of run) {
      for (const step of around) {
        const to = at + step;
        if (!left[to]) continue;
        const [gx, gy] = [across[to]!, down[to]!];
        const dot = gx * nx + gy * ny;
        if (dot === 0 || dot * dot < ONE_DIRECTION * (gx * gx + gy * gy) * (nx * nx + ny * ny)) continue;
        left[to] = 0;
        run.push(to);
        nx += Math.sign(dot) * gx;
        ny += Math.sign(dot) * gy;
      }
    }
    if (run.length < SHORTEST_RUN) continue;
    const line = fitLine(run, width);
    if (line.spread < MOST_SPREAD) runs.push(line);
  }
  return runs;
}

/** Least squares, which is finer than a pixel. */
function fitLine(pixels: number[], width: number): Line {
  let [x, y, xx, yy, xy] = [0, 0, 0, 0, 0];
  for (const at of pixels) {
    const u = at % width;
    const v = (at / width) | 0;
    x += u;
    y += v;
    xx += u * u;
    yy += v * v;
    xy += u * v;
  }
  const count = pixels.length;
  [x, y] = [x / count, y / count];
  [xx, yy, xy] = [xx / count - x * x, yy / count - y * y, xy / count - x * y];
  const angle = Math.atan2(2 * xy, xx - yy) / 2;
  const spread = (xx + yy - Math.hypot(xx - yy, 2 * xy)) / 2;
  return { pixels, x: x + 0.5, y: y + 0.5, dx: Math.cos(angle), dy: Math.sin(angle), spread };
}
