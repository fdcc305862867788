/** Points, lines and flat things seen in perspective. */
import type { Point, Quad } from './cards';

export type { Point, Quad };

export const apart = (p: Point, q: Point): number => Math.hypot(p[0] - q[0], p[1] - q[1]);
export const between = (p: Point, q: Point, share: number): Point => [
  p[0] + (q[0] - p[0]) * share,
  p[1] + (q[1] - p[1]) * share,
];

/** Where the lines through two pairs of points cross; not finite for parallel ones. */
export function crossing([a, b]: readonly [Point, Point], [c, d]: readonly [Point, Point]): Point {
  const [ux, uy, vx, vy] = [b[0] - a[0], b[1] - a[1], d[0] - c[0], d[1] - c[1]];
  return between(a, b, ((c[0] - a[0]) * vy - (c[1] - a[1]) * vx) / (ux * vy - uy * vx));
}

/** A perspective transformation as a 3 × 3 matrix, row by row. */
export type Homography = readonly number[];

export function project(h: Homography, x: number, y: number): Point {
  const depth = h[6]! * x + h[7]! * y + h[8]!;
  return [(h[0]! * x + h[1]! * y + h[2]!) / depth, (h[3]! * x + h[4]! * y + h[5]!) / depth];
}

/** The transformation from a rectangle with its first corner at 0, 0 to its four corners as they are seen. */
export function fromRectangle(width: number, height: number, corners: Quad): Homography {
  const [[x0, y0], [x1, y1], [x2, y2], [x3, y3]] = corners;
  const [sx, sy] = [x0 - x1 + x2 - x3, y0 - y1 + y2 - y3];
  const det = (x1 - x2) * (y3 - y2) - (x3 - x2) * (y1 - y2);
  const g = (sx * (y3 - y2) - sy * (x3 - x2)) / det;
  const h = (sy * (x1 - x2) - sx * (y1 - y2)) / det;
  return [
    (x1 - x0 + g * x1) / width,
    (x3 - x0 + h * x3) / height,
    x0,
    (y1 - y0 + g * y1) / width,
    (y3 - y0 + h * y3) / height,
    y0,
    g / width,
    h / height,
    1,
  ];
}

export function invert(m: Homography): Homography {
  const [a, b, c, d, e, f, g, h, i] = m as [
    number,
    number,
    number,
    number,
    number,
    number,
    number,
    number,
    number,
  ];
  const inverse = [
    e * i - f * h,
    c * h - b * i,
    b * f - c * e,
    f * g - d * i,
    a * i - c * g,
    c * d - a * f,
    d * h - e * g,
    b * g - a * h,
    a * e - b * d,
  ];
  return inverse.map((value) => value / inverse[8]!);
}

/**
 * Width over height of the real rectangle behind these corners, whose tilt shows in how its sides run together. Takes
 * the lens's focal length, in pixels, and the middle of the picture.
 */
export function shapeOf(corners: Quad, focal: number, [cx, cy]: Point): number {
  const centred = corners.map(([x, y]) => [(x - cx) / focal, (y - cy) / focal]) as unknown as Quad;
  const h = fromRectangle(1, 1, centred);
  return Math.hypot(h[0]!, h[3]!, h[6]!) / Math.hypot(h[1]!, h[4]!, h[7]!);
}
