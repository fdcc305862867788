import type { Point } from '../cards';

export type Corners = readonly [Point, Point, Point, Point];

/** A card's width, as a share of its height. */
export const CARD_SHAPE = 63 / 88;

export const apart = ([ax, ay]: Point, [bx, by]: Point): number => Math.hypot(ax - bx, ay - by);

/** Leads from the card's own fractions, across and down, to the place in the picture, as a slanting card shows it. */
export type PlaceOnCard = (across: number, down: number) => Point;

export function placesOn([[x0, y0], [x1, y1], [x2, y2], [x3, y3]]: Corners): PlaceOnCard {
  const sx = x0 - x1 + x2 - x3;
  const sy = y0 - y1 + y2 - y3;
  const whole = (x1 - x2) * (y3 - y2) - (x3 - x2) * (y1 - y2);
  const g = (sx * (y3 - y2) - sy * (x3 - x2)) / whole;
  const h = (sy * (x1 - x2) - sx * (y1 - y2)) / whole;
  return (across, down) => {
    const depth = g * across + h * down + 1;
    return [
      (x0 + (x1 - x0 + g * x1) * across + (x3 - x0 + h * x3) * down) / depth,
      (y0 + (y1 - y0 + g * y1) * across + (y3 - y0 + h * y3) * down) / depth,
    ];
  };
}

/** The outline with another border all round, in shares of the card's width; negative ones make it smaller. */
export function widened(corners: Corners, border: number): Corners {
  if (border === 0) return corners;
  const place = placesOn(corners);
  const [across, down] = [border, border * CARD_SHAPE];
  return [
    place(-across, -down),
    place(1 + across, -down),
    place(1 + across, 1 + down),
    place(-across, 1 + down),
  ];
}

/** The same card upside down. */
export const turned = ([a, b, c, d]: Corners): Corners => [c, d, a, b];
