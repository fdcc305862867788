/**
 * Tracks cards from frame to frame. A named card is followed, which is far faster than detecting it again, and keeps
 * its name. A doubtful name needs a second frame that agrees, and an outline without a name has to stay for some
 * frames, since clutter produces both now and then.
 */
import type { DetectionWish } from '../cards';
import { totalDistance, type HashIndex } from '../hashIndex';
import { apart, type Quad } from '../plane';
import { fitTo, RIGID_MOVES, type Fit } from './fit';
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

/** After this many frames, the followed outlines are aligned to the cards' edges again. */
const ALIGN_EVERY = 5;
/** The hash of a card that lies still differs by at most this many bits from frame to frame. */
const STILL = 4;

interface Followed extends NamedCard {
  /** The outline after it was aligned to the card's edges. It keeps that shape while the card moves on. */
  readonly aligned?: Quad;
}

interface Guess {
  readonly card: FoundCard;
  readonly pictures: number;
}

export class CardTracker {
  readonly #index: HashIndex;
  #followed: readonly Followed[] = [];
  /**
   * Cards that were lost in the last picture. That may have been a bad one, so the next one is searched for them too.
   */
  #missed: readonly Followed[] = [];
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
    this.#followed = this.#missed = this.#doubtful = [];
    this.#guesses = [];
    this.#after = 0;
  }

  look(scene: Scene, wish: DetectionWish): FoundCard[] {
    // The possible prints are only computed once, since they stay the same while the card is visible.
    const withPrints = (card: NamedCard) => ({ ...card, prints: printsOf(scene, card, this.#index) });
    const found: Followed[] = [];
    const missed: Followed[] = [];
    for (const card of this.#followed) {
      const now = follow(scene, card, this.#index, wish);
      if (now) found.push(now);
      else missed.push(card);
    }
    for (const card of [...this.#missed, ...this.#doubtful]) {
      if (found.some((other) => overlap(other, card))) continue;
      const now = follow(scene, card, this.#index, wish);
      if (now) found.push(now.prints ? now : withPrints(now));
    }
    const known = this.#aligned(scene, found.slice(0, wish.maxCards), wish);
    this.#followed = known;
    this.#missed = this.#doubtful = [];
    if (known.length === wish.maxCards) return [...known];

    const until = known.length > 0 ? performance.now() + SEARCH_MS : undefined;
    const after = known.length > 0 ? this.#after : 0;
    const { cards, ...next } = search(scene, this.#index, wish, wish.maxCards, { known, until, after });
    this.#after = next.after;
    const others = cards.filter((card) => !known.includes(card as NamedCard));
    const isCertain = ({ nearest }: NamedCard) => totalDistance(nearest) <= BEYOND_DOUBT;
    const named = others.filter(isNamedCard);
    const certain = named.filter(isCertain);
    this.#followed = [...known, ...certain.map(withPrints)];
    this.#missed = missed.filter((card) => !this.#followed.some((other) => overlap(other, card)));
    this.#doubtful = named.filter((card) => !isCertain(card) && card.sure >= CLEAR_OUTLINE);
    return [
      ...this.#followed,
      ...this.#staying(others.filter((card) => !certain.includes(card as NamedCard))),
    ];
  }

  #aligned(scene: Scene, cards: readonly Followed[], wish: DetectionWish): readonly Followed[] {
    const isLeft = ({ aligned, corners }: Followed) => aligned !== corners;
    if (++this.#pictures % ALIGN_EVERY > 0 || !cards.some(isLeft)) return cards;
    const lines = findLines(scene.edges);
    return cards.map((card) => {
      if (!isLeft(card)) return card;
      const { entry } = card.nearest;
      const fit = alignToEdges(scene, lines, card.corners, this.#index, entry, (distance) =>
        isNamed(distance, wish),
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
        return {
          card: { ...card, nearest: undefined, prints: undefined },
          pictures: 1 + (before?.pictures ?? 0),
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

const isAsLarge = (a: FoundCard, b: FoundCard) => Math.abs(Math.log(a.size / b.size)) < 0.15;
