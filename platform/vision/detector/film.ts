/**
 * Cards from picture to picture. A named card is followed, which is far quicker than to look for it anew, and keeps its
 * name. A doubtful name has to come twice, and an outline without one has to stay: clutter gives both now and then.
 */
import type { DetectionWish } from '../cards';
import { together, type HashIndex } from '../hashIndex';
import { apart } from '../plane';
import { fitTo } from './fit';
import { findCards, isNamed, isNamedCard, overlap, printsOf, type FoundCard, type NamedCard } from './index';
import type { Scene } from './scene';

/** How far a hand moves a card between two pictures, in card widths, and then ever closer. */
const STEPS = [0.06, 0.03, 0.015];

/** Nearer than clutter ever comes to a card. Others need an outline of which more is to be seen. */
const BEYOND_DOUBT = 58;
const CLEAR_OUTLINE = 0.85;

/** How long the search may go on while cards are followed, so that none of them is lost meanwhile. */
const SEARCH_MS = 40;

/** An outline without a name shows when it was there for so many pictures, and so much of it was to be seen. */
const STAYING = { pictures: 5, sure: 0.85 };

interface Guess {
  readonly card: FoundCard;
  readonly pictures: number;
}

export class Film {
  readonly #index: HashIndex;
  #followed: readonly NamedCard[] = [];
  /** Named once, and not beyond doubt. */
  #doubtful: readonly NamedCard[] = [];
  #guesses: readonly Guess[] = [];

  constructor(index: HashIndex) {
    this.#index = index;
  }

  forget(): void {
    this.#followed = this.#doubtful = [];
    this.#guesses = [];
  }

  look(scene: Scene, wish: DetectionWish): FoundCard[] {
    // They stay the same while the card is in view.
    const withPrints = (card: NamedCard) => ({ ...card, prints: printsOf(scene, card, this.#index) });
    const known = [
      ...this.#followed.map((card) => follow(scene, card, this.#index, wish)),
      ...this.#doubtful.map((card) => {
        const again = follow(scene, card, this.#index, wish);
        return again && withPrints(again);
      }),
    ]
      .filter((card) => card !== undefined)
      .slice(0, wish.maxCards);
    this.#followed = known;
    this.#doubtful = [];
    if (known.length === wish.maxCards) return [...known];

    const until = known.length > 0 ? performance.now() + SEARCH_MS : undefined;
    const others = findCards(scene, this.#index, wish, wish.maxCards, { known, until }).filter(
      (card) => !known.includes(card as NamedCard),
    );
    const isCertain = ({ nearest }: NamedCard) => together(nearest) <= BEYOND_DOUBT;
    const named = others.filter(isNamedCard);
    const certain = named.filter(isCertain);
    this.#followed = [...known, ...certain.map(withPrints)];
    this.#doubtful = named.filter((card) => !isCertain(card) && card.sure >= CLEAR_OUTLINE);
    return [
      ...this.#followed,
      ...this.#staying(others.filter((card) => !certain.includes(card as NamedCard))),
    ];
  }

  /** Those that were there before, without the name that they may have had by chance. */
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
function follow<Card extends NamedCard>(
  scene: Scene,
  card: Card,
  index: HashIndex,
  wish: DetectionWish,
): Card | undefined {
  const { corners, hash, distance64, distance256 } = fitTo(
    scene,
    card.corners,
    index,
    card.nearest.entry,
    STEPS,
  );
  if (!isNamed({ distance64, distance256 }, wish)) return undefined;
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
