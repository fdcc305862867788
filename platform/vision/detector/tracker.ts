/**
 * Tracks cards from frame to frame. A named card is followed, which is far faster than detecting it again, and keeps
 * its name. A doubtful name needs a second frame that agrees, and an outline without a name has to stay for some
 * frames, since clutter produces both now and then.
 */
import type { DetectionWish } from '../cards';
import { totalDistance, type HashIndex } from '../hashIndex';
import { apart, type Quad } from '../plane';
import { fitTo, RIGID_MOVES, type Fit } from './fit';
import { turned } from './geometry';
import { isNamed, isNamedCard, overlap, printsOf, search, type FoundCard, type NamedCard } from './index';
import { findLines } from './lines';
import type { Scene } from './scene';
import { alignToEdges } from './alignToEdges';

/** How far a card may move between two frames, in card widths: a coarse search first, then finer ones. */
const STEPS = [0.06, 0.03, 0.015];

/** A distance of hashes that clutter never reaches. Cards that are less similar need a clearly visible outline. */
const BEYOND_DOUBT = 58;
const CLEAR_OUTLINE = 0.85;

/**
 * How long the search may go on while cards are followed, so that none of them is lost meanwhile. The next picture goes on
 * where it ended.
 */
const SEARCH_MS = 40;

/** An outline without a name is shown after it was visible in this many frames, and clearly enough. */
const STAYING = { pictures: 5, sure: 0.85 };

/** For this many frames an outline in the place of a lost card is compared with that card first. */
const LOST_FRAMES = 10;

/** After this many frames, the followed outlines are aligned to the cards' edges again. */
const ALIGN_EVERY = 5;
/** An aligned outline that differs from the card's hash by so many more bits than before follows other edges. */
const OTHER_EDGES = 20;
/** The hash of a card that lies still differs by at most this many bits from frame to frame. */
const STILL = 4;

interface Followed extends NamedCard {
  /** The outline after it was aligned to the card's edges. It keeps that shape while the card moves on. */
  readonly aligned?: Quad;
}

interface Lost {
  readonly card: Followed;
  readonly frames: number;
}

interface Guess {
  readonly card: FoundCard;
  readonly pictures: number;
}

export class CardTracker {
  readonly #index: HashIndex;
  #followed: readonly Followed[] = [];
  /** Cards that are no longer followed, perhaps only because of a bad frame. */
  #lost: readonly Lost[] = [];
  #pictures = 0;
  /** Named once, and not beyond doubt. */
  #doubtful: readonly NamedCard[] = [];
  #guesses: readonly Guess[] = [];
  /** How many outlines in the present view have been hashed already. */
  #after = 0;

  constructor(index: HashIndex) {
    this.#index = index;
  }

  forget(): void {
    this.#followed = this.#doubtful = [];
    this.#lost = [];
    this.#guesses = [];
    this.#after = 0;
  }

  look(scene: Scene, wish: DetectionWish): FoundCard[] {
    // The possible prints are only computed once, since they stay the same while the card is visible.
    const withPrints = (card: NamedCard) => ({ ...card, prints: printsOf(scene, card, this.#index) });
    const followed = this.#followed.map((card) => follow(scene, card, this.#index, wish));
    const lost = [
      ...this.#followed.filter((_, at) => !followed[at]).map((card) => ({ card, frames: 1 })),
      ...this.#lost.map(({ card, frames }) => ({ card, frames: frames + 1 })),
    ].filter(({ frames }) => frames <= LOST_FRAMES);
    const confirmed = this.#doubtful.map((card) => {
      const again = follow(scene, card, this.#index, wish);
      return again && withPrints(again);
    });
    const found = [...followed, ...confirmed].filter((card) => card !== undefined).slice(0, wish.maxCards);
    const known = this.#aligned(scene, found, wish);
    this.#followed = known;
    this.#doubtful = [];
    this.#lost = [];
    if (known.length === wish.maxCards) return [...known];

    const until = known.length > 0 ? performance.now() + SEARCH_MS : undefined;
    const after = known.length > 0 ? this.#after : 0;
    const { cards, ...next } = search(scene, this.#index, wish, wish.maxCards, { known, until, after });
    this.#after = next.after;
    const others = cards.filter((card) => !known.includes(card as NamedCard));
    const isCertain = ({ nearest }: NamedCard) => totalDistance(nearest) <= BEYOND_DOUBT;
    const named = others.filter(isNamedCard);
    const certain = named.filter(isCertain);
    const unsure = others.filter((card) => !certain.includes(card as NamedCard));
    this.#followed = [...known, ...certain.map(withPrints)];
    const isFree = (card: FoundCard) => !this.#followed.some((other) => overlap(other, card));
    for (const { card } of lost) {
      const place = unsure.find((other) => overlap(other, card) && isFree(other));
      const again = place && follow(scene, movedOnto(card, place), this.#index, wish);
      if (again) this.#followed = [...this.#followed, again];
    }
    this.#lost = lost.filter(({ card }) => isFree(card));
    this.#doubtful = named.filter((card) => !isCertain(card) && card.sure >= CLEAR_OUTLINE && isFree(card));
    return [...this.#followed, ...this.#staying(unsure.filter(isFree))];
  }

  #aligned(scene: Scene, cards: readonly Followed[], wish: DetectionWish): readonly Followed[] {
    const isLeft = ({ aligned, corners }: Followed) => aligned !== corners;
    if (++this.#pictures % ALIGN_EVERY > 0 || !cards.some(isLeft)) return cards;
    const lines = findLines(scene.edges);
    return cards.map((card) => {
      if (!isLeft(card)) return card;
      const most = totalDistance(card.nearest) + OTHER_EDGES;
      const fit = alignToEdges(
        scene,
        lines,
        card.corners,
        this.#index,
        card.nearest.entry,
        (distance) => isNamed(distance, wish) && totalDistance(distance) <= most,
      );
      return fit ? { ...movedTo(card, fit), aligned: fit.corners } : card;
    });
  }

  /** Outlines that were also there in earlier frames. Their names are dropped, since they may be due to chance. */
  #staying(cards: readonly FoundCard[]): FoundCard[] {
    this.#guesses = cards
      .filter(({ sure }) => sure >= STAYING.sure)
      .map((card) => {
        const before = this.#guesses.find(
          (guess) => overlap(guess.card, card) && isAsLarge(guess.card, card),
        );
        // A card that has just lost its name needn't prove itself again.
        const wasNamed = this.#lost.some((lost) => overlap(lost.card, card));
        return {
          card: { ...card, nearest: undefined, prints: undefined },
          pictures: 1 + (before?.pictures ?? (wasNamed ? STAYING.pictures : 0)),
        };
      });
    return this.#guesses.filter(({ pictures }) => pictures >= STAYING.pictures).map(({ card }) => card);
  }
}

/** The card where it is now; undefined when it has gone. */
function follow<Card extends Followed>(
  scene: Scene,
  card: Card,
  index: HashIndex,
  wish: DetectionWish,
): Card | undefined {
  const { corners, nearest, aligned } = card;
  if (aligned) {
    const here = fitTo(scene, corners, index, nearest.entry, []);
    if (totalDistance(here) <= totalDistance(nearest) + STILL) return card;
  }
  const fit = fitTo(scene, corners, index, nearest.entry, STEPS, aligned ? RIGID_MOVES : undefined);
  return isNamed(fit, wish) ? movedTo(card, fit) : undefined;
}

/** The card with an outline that was found in its place, the way up that the card was. */
function movedOnto(card: Followed, { corners }: FoundCard): Followed {
  const [upright, other] = [corners, turned(corners)];
  const [first] = card.corners;
  const isTurned = apart(other[0], first) < apart(upright[0], first);
  return { ...card, corners: isTurned ? other : upright, aligned: undefined };
}

function movedTo<Card extends NamedCard>(card: Card, { corners, hash, distance64, distance256 }: Fit): Card {
  const [first, second, opposite] = corners;
  return {
    ...card,
    corners,
    hash,
    middle: [(first[0] + opposite[0]) / 2, (first[1] + opposite[1]) / 2],
    size: apart(first, second),
    nearest: { ...card.nearest, distance64, distance256 },
  };
}

/** An outline may follow the card's sleeve in one frame and its printed border in the next. */
const isAsLarge = (a: FoundCard, b: FoundCard) => Math.abs(Math.log(a.size / b.size)) < 0.2;
