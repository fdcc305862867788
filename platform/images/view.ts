/** How the picture lies under the frame that cuts it out. */
import type { Pinch, Point } from '@platform/gestures';

interface Size {
  width: number;
  height: number;
}

export interface View {
  /** The spot of the picture, seen from its middle, that lies under the middle of the frame. */
  spot: Point;
  /** Pixels of the frame for one of the picture. */
  scale: number;
  /** Clockwise, in radians. */
  turn: number;
}

/** How much closer than the whole picture the user gets. */
export const CLOSEST = 6;

const QUARTER = Math.PI / 2;

/**
 * Rotations smaller than this (in radians) snap to the nearest quarter turn, since fingers never rotate by exactly
 * nothing.
 */
const NEARLY_STRAIGHT = 0.12;

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

const rotate = ({ x, y }: Point, angle: number): Point => ({
  x: x * Math.cos(angle) - y * Math.sin(angle),
  y: x * Math.sin(angle) + y * Math.cos(angle),
});

/** The frame's extent along the picture's own sides. */
function extent(turn: number, { width, height }: Size): Size {
  const cos = Math.abs(Math.cos(turn));
  const sin = Math.abs(Math.sin(turn));
  return { width: width * cos + height * sin, height: width * sin + height * cos };
}

/** The scale at which the picture just fills the frame. */
export function smallestScale(turn: number, picture: Size, frame: Size): number {
  const { width, height } = extent(turn, frame);
  return Math.max(width / picture.width, height / picture.height);
}

/** The nearest view that leaves no part of the frame empty. */
export function covering({ spot, scale, turn }: View, picture: Size, frame: Size): View {
  const smallest = smallestScale(turn, picture, frame);
  const close = clamp(scale, smallest, smallest * CLOSEST);
  const { width, height } = extent(turn, frame);
  const aside = Math.max(0, (picture.width - width / close) / 2);
  const above = Math.max(0, (picture.height - height / close) / 2);
  return { spot: { x: clamp(spot.x, -aside, aside), y: clamp(spot.y, -above, above) }, scale: close, turn };
}

export function follow(view: View, { from, to, zoom, turn }: Pinch): View {
  const scale = view.scale * zoom;
  const turned = view.turn + turn;
  const straight = Math.round(turned / QUARTER) * QUARTER;
  const angle = Math.abs(turned - straight) < NEARLY_STRAIGHT ? straight : turned;
  const held = rotate(from, -view.turn);
  const now = rotate(to, -angle);
  const spot = {
    x: view.spot.x + held.x / view.scale - now.x / scale,
    y: view.spot.y + held.y / view.scale - now.y / scale,
  };
  return { spot, scale, turn: angle };
}
