/** Sealed products of a set, such as packs and boxes. */
import { Dice } from '../dice.ts';
import { changeMoment, yearOf, type Card, type CardSet } from './model.ts';

interface Product {
  kind: string;
  name: string;
  /** The price in US dollars while shops sell it. */
  price: number;
  /** The first year in which such products existed. */
  since: number;
  /** Whether small sets have this product too. */
  small?: boolean;
}

/**
 * The position in this list is part of a product's identity: it seeds the dice, makes the id, and
 * exempts the first three from being left out. New products belong at the end, or the existing
 * ones change.
 */
const PRODUCTS: Product[] = [
  { kind: 'booster_pack', name: 'Booster Pack', price: 4.2, since: 1999, small: true },
  { kind: 'booster_box', name: 'Booster Box', price: 118, since: 1999 },
  { kind: 'case', name: 'Booster Box Case', price: 690, since: 2012 },
  { kind: 'booster_bundle', name: 'Booster Bundle', price: 27, since: 2021, small: true },
  { kind: 'elite_trainer_box', name: 'Elite Trainer Box', price: 47, since: 2013, small: true },
  { kind: 'blister', name: 'Three-Pack Blister', price: 13, since: 2007 },
  { kind: 'build_and_battle', name: 'Build & Battle Box', price: 21, since: 2018 },
  { kind: 'deck', name: 'Theme Deck', price: 14, since: 1999 },
  { kind: 'tin', name: 'Collector Tin', price: 24, since: 2009, small: true },
  { kind: 'mini_tin', name: 'Mini Tin', price: 9.5, since: 2017, small: true },
  { kind: 'premium_collection', name: 'Premium Collection', price: 43, since: 2014, small: true },
  { kind: 'collection_box', name: 'Poster Collection', price: 29, since: 2016, small: true },
  { kind: 'other', name: 'Binder Gift Set', price: 33, since: 2019, small: true },
];

/** `kinds` restricts the products, for languages that only have packs and boxes. */
export function sealedProducts(set: CardSet, kinds?: string[]): Card[] {
  const year = yearOf(set.day);
  // One factor for the whole set, so its products are dear or cheap together. With the smaller
  // variation per product, a box at 118 dollars ends up between about 94 and 164.
  const demand = new Dice(set.id, 99).between(0.85, 1.3);
  return PRODUCTS.flatMap((product, index): Card[] => {
    const dice = new Dice(set.id, index);
    // Sets of any kind other than expansion get only the products marked `small`.
    const sold = year >= product.since && (set.kind === 'expansion' || product.small);
    // A quarter of the products after the first three are left out at random. Without `kinds`,
    // nothing is restricted.
    if (!sold || (kinds && !kinds.includes(product.kind)) || (index > 2 && dice.chance(0.25))) return [];
    // Starts at 900 to stay clear of the set's cards, whose ids count up from 1.
    const id = set.id * 1000 + 900 + index;
    return [
      {
        id,
        set,
        name: `${set.name} ${product.name}`,
        japanese: '',
        chinese: '',
        number: null,
        rarity: null,
        artist: null,
        dex: [],
        sealed: true,
        printings: ['n'],
        types: [],
        subtypes: [],
        supertype: product.kind,
        drawing: id,
        hasPicture: true,
        worth: product.price * demand * dice.between(0.94, 1.07),
        appears: changeMoment(set.day, id),
      },
    ];
  });
}
