import { fromRectangle, project, type Point, type Quad } from '../plane';

/** A card's width, as a share of its height. */
export const CARD_SHAPE = 63 / 88;

/** Leads from the card's own fractions, across and down, to the place in the picture, as a slanting card shows it. */
type PlaceOnCard = (across: number, down: number) => Point;

export function placesOn(corners: Quad): PlaceOnCard {
  const toPicture = fromRectangle(1, 1, corners);
  return (across, down) => project(toPicture, across, down);
}

/** The outline with another border all round, in shares of the card's width; negative ones make it smaller. */
export function widened(corners: Quad, border: number): Quad {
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
export const turned = ([a, b, c, d]: Quad): Quad => [c, d, a, b];
