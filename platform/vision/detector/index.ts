/**
 * Finds trading cards in a picture and names them.
 *
 * Their outlines are rarely whole: fingers, glare, a stand or a table of the same colour break them. So this looks for
 * straight lines, builds card-shaped outlines from them, and lets the picture hash choose among the likeliest. Geometry
 * alone can't tell a card's cut edge from its inner frame or its sleeve.
 */
import { hashField } from '@formats/pictureHash';
import type { DetectionWish, HashPair, Match } from '../cards';
import { likelyPrints, totalDistance, type Distance, type HashIndex, type Neighbour } from '../hashIndex';
import { apart, type Quad } from '../plane';
import { fieldOf } from './field';
import { fitTo } from './fit';
import { turned, widened } from './geometry';
import { findLines } from './lines';
import { findOutlines, type Outline, type Search } from './outlines';
import type { Scene } from './scene';
import { findThreeSides } from './threeSides';

export { CardTracker } from './tracker';
export { readScene, type Pixels, type Scene } from './scene';

export interface FoundCard extends Outline {
  /** The hash by which the card was named. */
  readonly hash: HashPair;
  /** Undefined for an outline that matches no card. Clutter produces such outlines too. */
  readonly nearest?: Neighbour;
  /** All that it may be, best first. */
  readonly prints?: readonly Match[];
}

export type NamedCard = FoundCard & { readonly nearest: Neighbour };

/**
 * All that the card may be, best first. The outline was moved until it suited one print best, so each of the others gets
 * its own.
 */
export const printsOf = (scene: Scene, { corners, nearest }: NamedCard, index: HashIndex): Match[] =>
  likelyPrints(
    index
      .reprints(nearest.entry)
      .map((print) =>
        print.entry === nearest.entry ? nearest : { ...print, ...fitTo(scene, corners, index, print.entry) },
      ),
  );

/** The results of earlier frames, from which a search goes on. */
interface Before {
  /** Cards that are tracked already and needn't be found again. */
  readonly known?: readonly NamedCard[];
  /** When to stop naming. The other outlines are told without a name, and have their turn in the next picture. */
  readonly until?: number;
  /** How many outlines were tried in the frames before. */
  readonly after?: number;
}

interface Found {
  readonly cards: FoundCard[];
  /** How many outlines have been tried by now; 0 after the last one. */
  readonly after: number;
}

type Limits = Omit<DetectionWish, 'maxCards' | 'minConfidence'>;

interface Mode extends Search {
  /** The most outlines that are hashed. */
  readonly tries: number;
  /** The most of them that overlap each other. */
  readonly triesNear: number;
}

const ONE_CARD: Mode = {
  lines: 50,
  tries: 12,
  triesNear: 12,
  seen: 0.3,
  widths: [0.2, 1.1],
  largeFirst: 0.5,
};
const MANY_CARDS: Mode = {
  lines: 80,
  tries: 60,
  triesNear: 6,
  seen: 0.5,
  widths: [0.12, 0.6],
  largeFirst: 0,
};

/** Limits for outlines with three visible sides, which are only tried beside a known card. */
const THREE_SIDES = { tries: 30, triesNear: 8 };

/**
 * Borders to try for each outline, in card widths: none, one that the outline left out because it follows an inner
 * frame, and one that it included because it follows a sleeve.
 */
const BORDERS = [0, 0.042, -0.03];

/** The greatest distance that fitting can still repair. This limit and the next one count the bits of both hashes. */
const WORTH_FITTING = 96;
/**
 * The greatest distance at which a fitted card is named. Known cards are hardly ever further away, and unknown ones
 * hardly ever nearer. Each outline that is tried may match by chance, and generous limits would name half of all
 * unknown cards. A video has many frames, so its limit is stricter.
 */
const MOST_DISTANCE = { video: 75, still: 79 };

/** At this distance of the long hash, no other outline at the same place is tried. */
const CERTAIN = 50;

export const overlap = (a: Outline, b: Outline) => apart(a.middle, b.middle) < 0.7 * Math.max(a.size, b.size);

export const findCards = (scene: Scene, index: HashIndex, limits: Limits, maxCards: number): FoundCard[] =>
  search(scene, index, limits, maxCards).cards;

export function search(
  scene: Scene,
  index: HashIndex,
  limits: Limits,
  maxCards: number,
  { known = [], until = Infinity, after = 0 }: Before = {},
): Found {
  const mode = maxCards > 1 ? MANY_CARDS : ONE_CARD;
  let named: NamedCard[] = [...known];
  let turn = 0;
  let compared = 0;
  // At least one outline is compared in each frame, so that the search goes on even on a slow phone.
  const isLate = () => compared > 0 && performance.now() > until;
  // The cards on a page are about equally large, which rules out their art boxes and blocks of four.
  const isOdd = ({ size }: Outline) =>
    maxCards > 1 && named[0] !== undefined && Math.abs(Math.log(size / named[0].size)) > 0.3;

  /** Returns all outlines worth naming, whether this picture is their turn or not. */
  const compare = (
    outlines: Iterable<Outline>,
    { tries, triesNear }: Pick<Mode, 'tries' | 'triesNear'>,
    ways: (corners: Quad) => Quad[],
  ) => {
    const tried: Outline[] = [];
    for (const outline of outlines) {
      const settled = named.filter((card) => card.nearest.distance256 <= CERTAIN || known.includes(card));
      if (tried.length >= tries || settled.length >= maxCards) break;
      if (isOdd(outline) || settled.some((card) => overlap(card, outline))) continue;
      const near = tried.filter((other) => apart(other.middle, outline.middle) < 0.25 * outline.size);
      if (near.length >= triesNear || near.some((other) => isSame(other, outline))) continue;
      tried.push(outline);
      if (turn >= after && isLate()) continue;
      if (turn++ < after) continue;

      compared++;
      const card = name(scene, outline, ways(outline.corners), index, limits);
      if (!card) continue;
      const rivals = named.filter((other) => overlap(other, card));
      if (rivals.some(({ nearest }) => nearest.distance256 <= card.nearest.distance256)) continue;
      named = [...named.filter((other) => !rivals.includes(other)), card];
      named.sort((a, b) => a.nearest.distance256 - b.nearest.distance256);
    }
    return tried;
  };

  const lines = findLines(scene.edges).slice(0, mode.lines);
  const tried = compare(findOutlines(scene, lines, mode), mode, (corners) => [corners, turned(corners)]);
  if (maxCards > 1 && named.length > 0 && named.length < maxCards && !isLate())
    compare(findThreeSides(scene, lines, named), THREE_SIDES, (corners) => [corners]);

  const cards: FoundCard[] = [...named];
  for (const outline of tried) {
    if (!isOdd(outline) && !cards.some((card) => overlap(card, outline)))
      cards.push({ ...outline, hash: hashField(fieldOf(scene, outline.corners)) });
  }
  return { cards: cards.slice(0, maxCards), after: isLate() ? turn : 0 };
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

/** Compares the outline with all borders and both ways up, and returns the best match. */
function name(
  scene: Scene,
  outline: Outline,
  ways: readonly Quad[],
  index: HashIndex,
  limits: Limits,
): NamedCard | undefined {
  let best: { corners: Quad; nearest: Neighbour } | undefined;
  for (const way of ways) {
    for (const border of BORDERS) {
      const corners = widened(way, border);
      const seen = hashField(fieldOf(scene, corners));
      const nearest = index.nearest(seen, best ? totalDistance(best.nearest) - 1 : WORTH_FITTING);
      if (nearest) best = { corners, nearest };
    }
  }
  const fit = best && fitTo(scene, best.corners, index, best.nearest.entry);
  if (!fit || !isNamed(fit, limits)) return undefined;
  const { corners, hash, distance64, distance256 } = fit;
  return { ...outline, corners, hash, nearest: { ...best!.nearest, distance64, distance256 } };
}

export const isNamed = (distance: Distance, { maxDistance64, maxDistance256, isLive }: Limits): boolean =>
  distance.distance64 <= maxDistance64 &&
  distance.distance256 <= maxDistance256 &&
  totalDistance(distance) <= (isLive ? MOST_DISTANCE.video : MOST_DISTANCE.still);
