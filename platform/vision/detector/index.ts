/**
 * Finds trading cards in a picture and names them.
 *
 * Their outlines are rarely whole: fingers, glare, a stand or a table of the same colour break them. So this looks for
 * straight lines, builds card-shaped outlines from them, and lets the picture hash choose among the likeliest. Geometry
 * alone can't tell a card's cut edge from its inner frame or its sleeve.
 */
import { hashField, type PictureHash } from '@formats/pictureHash';
import type { MatchLimits } from '../cards';
import type { HashIndex, Neighbour } from '../hashIndex';
import { fieldOf } from './field';
import { apart, turned, widened, type Corners } from './geometry';
import { findLines } from './lines';
import { findOutlines, type Outline, type Search } from './outlines';
import type { Scene } from './scene';

export { readScene, type Pixels, type Scene } from './scene';

export interface FoundCard extends Outline {
  /** What the card was named by. */
  readonly hash: PictureHash;
  /** Undefined: an outline and no more. Clutter gives such outlines too. */
  readonly nearest?: Neighbour;
}

interface Mode extends Search {
  /** So many outlines are hashed at most. */
  readonly tries: number;
}

const ONE_CARD: Mode = { lines: 50, tries: 12, seen: 0.3, widths: [0.2, 1.1], largeFirst: 0.5 };
const MANY_CARDS: Mode = { lines: 80, tries: 60, seen: 0.5, widths: [0.12, 0.6], largeFirst: 0 };

/** Card widths to add all round: the outline as found, if it was an inner frame, if it was a sleeve. */
const BORDERS = [0, 0.042, -0.03];

/** A long hash as near as this ends the search at its place. */
const CERTAIN = 50;

const overlap = (a: Outline, b: Outline) => apart(a.middle, b.middle) < 0.7 * Math.max(a.size, b.size);

export function findCards(
  scene: Scene,
  index: HashIndex,
  limits: MatchLimits,
  maxCards: number,
): FoundCard[] {
  const mode = maxCards > 1 ? MANY_CARDS : ONE_CARD;
  const tried: FoundCard[] = [];
  let named: (FoundCard & { nearest: Neighbour })[] = [];
  // The cards on a page are about equally large, which rules out their art boxes and blocks of four.
  const isOdd = ({ size }: Outline) =>
    maxCards > 1 && named[0] !== undefined && Math.abs(Math.log(size / named[0].size)) > 0.3;

  for (const outline of findOutlines(scene, findLines(scene.edges).slice(0, mode.lines), mode)) {
    const settled = named.filter(({ nearest }) => nearest.distance256 <= CERTAIN);
    if (tried.length >= mode.tries || settled.length >= maxCards) break;
    if (isOdd(outline) || settled.some((card) => overlap(card, outline))) continue;
    const near = tried.filter((other) => apart(other.middle, outline.middle) < 0.25 * outline.size);
    if (near.some((other) => isSame(other, outline)) || (maxCards > 1 && near.length >= 6)) continue;

    const card = name(scene, outline, index, limits);
    tried.push(card);
    const rivals = named.filter((other) => overlap(other, card));
    const { nearest } = card;
    if (!nearest || rivals.some((other) => other.nearest.distance256 <= nearest.distance256)) continue;
    named = [...named.filter((other) => !rivals.includes(other)), { ...card, nearest }];
    named.sort((a, b) => a.nearest.distance256 - b.nearest.distance256);
  }

  const cards: FoundCard[] = [...named];
  for (const outline of tried)
    if (!isOdd(outline) && !cards.some((card) => overlap(card, outline))) cards.push(outline);
  return cards.slice(0, maxCards);
}

/** Where a single card may lie, likeliest first; `most` of them, all different. */
export function likelyOutlines(scene: Scene, most: number): Corners[] {
  const found: Outline[] = [];
  for (const outline of findOutlines(scene, findLines(scene.edges).slice(0, ONE_CARD.lines), ONE_CARD)) {
    if (!found.some((other) => isAlike(other, outline, 0.1))) found.push(outline);
    if (found.length === most) break;
  }
  return found.map(({ corners }) => corners);
}

const isAlike = (a: Outline, b: Outline, within: number) =>
  a.corners.every((corner, at) => apart(corner, b.corners[at]!) < within * b.size);
const isSame = (a: Outline, b: Outline) => isAlike(a, b, 0.03);

/** The card by whichever border and way up it is known best. */
function name(scene: Scene, outline: Outline, index: HashIndex, limits: MatchLimits): FoundCard {
  let best: FoundCard | undefined;
  for (const corners of [outline.corners, turned(outline.corners)]) {
    for (const border of BORDERS) {
      const fitted: Corners = widened(corners, border);
      const hash = hashField(fieldOf(scene, fitted));
      const nearest = index.nearest(hash, {
        ...limits,
        maxDistance256: best?.nearest ? best.nearest.distance256 - 1 : limits.maxDistance256,
      });
      if (nearest || !best) best = { ...outline, corners: fitted, hash, nearest };
    }
  }
  return best!;
}
