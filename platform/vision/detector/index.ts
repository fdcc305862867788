/**
 * Finds trading cards in a picture and names them.
 *
 * Their outlines are rarely whole: fingers, glare, a stand or a table of the same colour break them. So this looks for
 * straight lines, builds card-shaped outlines from them, and lets the picture hash choose among the likeliest. Geometry
 * alone can't tell a card's cut edge from its inner frame or its sleeve.
 */
import { hashField } from '@formats/pictureHash';
import type { DetectionWish, HashPair, Match } from '../cards';
import { samePicture, together, type Distance, type HashIndex, type Neighbour } from '../hashIndex';
import { apart, type Quad } from '../plane';
import { fieldOf } from './field';
import { fitTo } from './fit';
import { turned, widened } from './geometry';
import { findLines } from './lines';
import { findOutlines, type Outline, type Search } from './outlines';
import type { Scene } from './scene';

export { Film } from './film';
export { readScene, type Pixels, type Scene } from './scene';

export interface FoundCard extends Outline {
  /** What the card was named by. */
  readonly hash: HashPair;
  /** Undefined: an outline and no more. Clutter gives such outlines too. */
  readonly nearest?: Neighbour;
  /** All that it may be, best first. */
  readonly prints?: readonly Match[];
}

export type NamedCard = FoundCard & { readonly nearest: Neighbour };

/** Reprints of a drawing lie so near to each other. */
const REPRINTS = 44;

/**
 * All prints that the card may be, best first. The outline was moved until it suited one of them best, so each of the
 * others gets its own.
 */
export const printsOf = (scene: Scene, { corners, hash, nearest }: NamedCard, index: HashIndex): Match[] =>
  samePicture(
    index
      .near(hash, together(nearest) + REPRINTS)
      .map((print) =>
        print.entry === nearest.entry ? print : { ...print, ...fitTo(scene, corners, index, print.entry) },
      ),
  );

/** What is known before the search: cards that are not looked for any more, and when it is to end. */
export interface Before {
  readonly known?: readonly NamedCard[];
  readonly until?: number;
}

type Limits = Omit<DetectionWish, 'maxCards' | 'minConfidence'>;

interface Mode extends Search {
  /** So many outlines are hashed at most. */
  readonly tries: number;
}

const ONE_CARD: Mode = { lines: 50, tries: 12, seen: 0.3, widths: [0.2, 1.1], largeFirst: 0.5 };
const MANY_CARDS: Mode = { lines: 80, tries: 60, seen: 0.5, widths: [0.12, 0.6], largeFirst: 0 };

/** Card widths to add all round: the outline as found, if it was an inner frame, if it was a sleeve. */
const BORDERS = [0, 0.042, -0.03];

/** What lies further away is no card that fitting would bring near. Both are bits of the two hashes together. */
const WORTH_FITTING = 96;
/**
 * Every outline tried is one more chance of a stray likeness, and generous limits would give half of all unknown cards a
 * name. Once fitted, hardly a known card lies further away than this, and hardly an unknown one nearer. A film has many
 * pictures, each of them a chance.
 */
const MOST_TOGETHER = { film: 75, still: 79 };

/** A long hash as near as this ends the search at its place. */
const CERTAIN = 50;

export const overlap = (a: Outline, b: Outline) => apart(a.middle, b.middle) < 0.7 * Math.max(a.size, b.size);

export function findCards(
  scene: Scene,
  index: HashIndex,
  limits: Limits,
  maxCards: number,
  { known = [], until = Infinity }: Before = {},
): FoundCard[] {
  const mode = maxCards > 1 ? MANY_CARDS : ONE_CARD;
  const tried: FoundCard[] = [];
  let named: NamedCard[] = [...known];
  // The cards on a page are about equally large, which rules out their art boxes and blocks of four.
  const isOdd = ({ size }: Outline) =>
    maxCards > 1 && named[0] !== undefined && Math.abs(Math.log(size / named[0].size)) > 0.3;

  for (const outline of findOutlines(scene, findLines(scene.edges).slice(0, mode.lines), mode)) {
    const settled = named.filter((card) => card.nearest.distance256 <= CERTAIN || known.includes(card));
    if (tried.length >= mode.tries || settled.length >= maxCards || performance.now() > until) break;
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

/** The cards of a picture that has none before or after it, with all that they may be. */
export const nameCards = (scene: Scene, index: HashIndex, wish: DetectionWish): FoundCard[] =>
  findCards(scene, index, wish, wish.maxCards).map((card) =>
    isNamedCard(card) ? { ...card, prints: printsOf(scene, card, index) } : card,
  );

export const isNamedCard = (card: FoundCard): card is NamedCard => card.nearest !== undefined;

/** Where a single card may lie, likeliest first; `most` of them, all different. */
export function likelyOutlines(scene: Scene, most: number): Quad[] {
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
function name(scene: Scene, outline: Outline, index: HashIndex, limits: Limits): FoundCard {
  let best: { corners: Quad; nearest: Neighbour } | undefined;
  let hash: HashPair | undefined;
  for (const turn of [outline.corners, turned(outline.corners)]) {
    for (const border of BORDERS) {
      const corners = widened(turn, border);
      const seen = hashField(fieldOf(scene, corners));
      hash ??= seen;
      const nearest = index.nearest(seen, best ? together(best.nearest) - 1 : WORTH_FITTING);
      if (nearest) best = { corners, nearest };
    }
  }
  const fit = best && fitTo(scene, best.corners, index, best.nearest.entry);
  if (!fit || !isNamed(fit, limits)) return { ...outline, hash: hash! };
  const { corners, distance64, distance256 } = fit;
  return { ...outline, corners, hash: fit.hash, nearest: { ...best!.nearest, distance64, distance256 } };
}

export const isNamed = (distance: Distance, { maxDistance64, maxDistance256, isLive }: Limits): boolean =>
  distance.distance64 <= maxDistance64 &&
  distance.distance256 <= maxDistance256 &&
  together(distance) <= (isLive ? MOST_TOGETHER.film : MOST_TOGETHER.still);
