/*
 * Draws a frame over the camera picture as two SVG paths, the second a smaller copy inside the
 * first. The controller's live values drive both: a new shape rewrites the path data, a new colour
 * or inner edge the styles. These go straight to the elements, so a moving frame needs no React
 * render.
 */
import { useLayoutEffect, useRef, type ReactNode } from 'react';
import type { Point, Quad } from '@platform/vision';
import { centroid, mapCorners } from '../corners';
import { VIEWFINDER_STROKE, type ViewfinderController } from './controller';
import styles from './Viewfinder.module.css';

export * from './controller';
export * from './homes';

/** The frame within the frame lies this share of the card's width further in. */
const INNER_EDGE = 0.06;

interface Props {
  controller: ViewfinderController;
  /** Drawn in the same coordinates: the camera view's pixels. */
  children?: ReactNode;
}

export function Viewfinder({ controller, children }: Props) {
  const outline = useRef<SVGPathElement>(null);
  const inner = useRef<SVGPathElement>(null);
  // The JSX gives the paths no outline, so the first drawing must come before the browser paints.
  useLayoutEffect(() => {
    const { shape, strokeColor, innerEdge } = controller;
    const draw = () => {
      const { corners, radius } = shape.value;
      outline.current!.setAttribute('d', roundedPath(corners, radius));
      inner.current!.setAttribute('d', roundedPath(shrunk(corners), radius / 2));
    };
    const colour = () => {
      outline.current!.style.stroke = inner.current!.style.stroke = strokeColor.value;
      inner.current!.style.opacity = String(innerEdge.value * 0.5);
    };
    draw();
    colour();
    const stops = [shape.watch(draw), strokeColor.watch(colour), innerEdge.watch(colour)];
    return () => stops.forEach((stop) => stop());
  }, [controller]);
  return (
    <svg className={styles.viewfinder} aria-hidden data-over-camera="">
      <path ref={outline} className={styles.outline} strokeWidth={VIEWFINDER_STROKE} />
      <path ref={inner} className={styles.outline} strokeWidth={1.5} />
      {children}
    </svg>
  );
}

/** A quadrilateral's path with rounded corners, as cards have them. */
export function roundedPath(corners: Quad, radius: number): string {
  const parts = corners.map((corner, at) => {
    // The curve begins on the edge to the previous corner, (0 + 3) % 4 = 3 for the first one, and
    // ends on the edge to the next, with the corner itself as its control point.
    const from = towards(corner, corners[(at + 3) % 4]!, radius);
    const to = towards(corner, corners[(at + 1) % 4]!, radius);
    return `${at === 0 ? 'M' : 'L'}${from.join()} Q${corner.join()} ${to.join()}`;
  });
  return `${parts.join('')}Z`;
}

function towards([x, y]: Point, [toX, toY]: Point, distance: number): Point {
  // At most half an edge, so that the curves at its two ends can't overlap: radius 20 on an edge
  // of 30 gives 0.5, not 0.67. Where two corners coincide, the 1 avoids dividing by zero.
  const share = Math.min(0.5, distance / (Math.hypot(toX - x, toY - y) || 1));
  return [x + (toX - x) * share, y + (toY - y) * share];
}

function shrunk(corners: Quad): Quad {
  const [x, y] = centroid(corners);
  // Doubled because a corner is only half the width from the centre: 50 in a card 100 wide, of
  // which 0.12 is 6.
  return mapCorners(corners, ([u, v]) => [u + (x - u) * 2 * INNER_EDGE, v + (y - v) * 2 * INNER_EDGE]);
}
