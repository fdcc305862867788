/** Geometry of the outlines that the camera sees. */
import type { Point, Quad } from '@platform/vision';

export const mapCorners = ([a, b, c, d]: Quad, change: (corner: Point, at: number) => Point): Quad => [
  change(a, 0),
  change(b, 1),
  change(c, 2),
  change(d, 3),
];

export const centroid = (outline: Quad): Point => [
  outline.reduce((sum, [x]) => sum + x, 0) / 4,
  outline.reduce((sum, [, y]) => sum + y, 0) / 4,
];

/**
 * Shoelace formula. The sum's sign depends on which way round the corners run, hence the absolute
 * value. A square of side 10 at the origin sums to 200, so its area is 100.
 */
export function polygonArea(outline: Quad): number {
  const doubled = outline.reduce((sum, [x, y], at) => {
    const [nextX, nextY] = outline[(at + 1) % 4]!;
    return sum + x * nextY - nextX * y;
  }, 0);
  return Math.abs(doubled) / 2;
}
