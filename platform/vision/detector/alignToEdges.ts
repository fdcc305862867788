/**
 * Aligns the outline of a named card to the card's edges. The hash alone leads only roughly there: it covers only the
 * upper part of the card, and tolerates a corner that is slightly off.
 */
import { hashField } from '@formats/pictureHash';
import { totalDistance, type Distance, type HashIndex } from '../hashIndex';
import { apart, type Quad } from '../plane';
import { fieldOf } from './field';
import type { Fit } from './fit';
import { turned } from './geometry';
import { slant, type Line } from './lines';
import { findOutlines } from './outlines';
import type { Scene } from './scene';

/** How far off a corner may be, in card widths. */
const REACH = 0.22;
/** The card's edge lies this near to each side, in card widths, and at most so much turned, as a sine. */
const BESIDE = 0.2;
const MOST_TURNED = 0.25;
const MOST_TRIES = 40;
/**
 * The area inside the printed frame matches the hash better than the whole card does. This many bits for each hundredth
 * of the area make up for it.
 */
const BITS_OF_AREA = 2;

/** Undefined when no edges are to be seen there. */
export function alignToEdges(
  scene: Scene,
  lines: readonly Line[],
  corners: Quad,
  index: HashIndex,
  entry: number,
  isNamed: (distance: Distance) => boolean,
): Fit | undefined {
  const { scale, width, height } = scene.edges;
  const size = (apart(corners[0], corners[1]) + apart(corners[2], corners[3])) / 2;
  const share = (size * scale) / Math.min(width, height);
  const near = lines.filter((line) => isBeside(line, corners, size, scale));
  const widths = [share * 0.85, share * 1.15] as const;

  let best: Fit | undefined;
  let least = Infinity;
  let tries = 0;
  for (const outline of findOutlines(scene, near, { lines: near.length, seen: 0.3, widths, largeFirst: 0 })) {
    const way = [outline.corners, turned(outline.corners)].find((other) =>
      other.every((corner, at) => apart(corner, corners[at]!) < REACH * size),
    );
    if (!way) continue;
    const hash = hashField(fieldOf(scene, way));
    const distance = index.distance(hash, entry);
    const bits = totalDistance(distance) - (BITS_OF_AREA * 100 * areaOf(way)) / size ** 2;
    if (bits < least && isNamed(distance)) {
      best = { corners: way, hash, ...distance };
      least = bits;
    }
    if (++tries === MOST_TRIES) break;
  }
  return best;
}

/** Half of what its diagonals span. */
const areaOf = ([a, b, c, d]: Quad): number =>
  Math.abs((c[0] - a[0]) * (d[1] - b[1]) - (c[1] - a[1]) * (d[0] - b[0])) / 2;

function isBeside(line: Line, corners: Quad, size: number, scale: number): boolean {
  return corners.some((from, at) => {
    const to = corners[(at + 1) % 4]!;
    const length = apart(from, to);
    const side = { dx: (to[0] - from[0]) / length, dy: (to[1] - from[1]) / length };
    const [x, y] = [line.x / scale - from[0], line.y / scale - from[1]];
    const along = x * side.dx + y * side.dy;
    return (
      Math.abs(slant(side, line)) < MOST_TURNED &&
      Math.abs(x * side.dy - y * side.dx) < BESIDE * size &&
      along > 0 &&
      along < length
    );
  });
}
