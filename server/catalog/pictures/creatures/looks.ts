/** The looks of a species. They follow from its name, so that all drawings of a species show the same one. */
import { mix, tone, WHITE, type Colour } from '../colour';
import { Dice, seedOf } from '../../dice';
import { elementColour, elementOf, type Token } from '../elements';

const PLANS = [
  'imp',
  'beast',
  'serpent',
  'bird',
  'fish',
  'moth',
  'golem',
  'wisp',
  'sprout',
  'jelly',
  'shellback',
  'drake',
] as const;
export type Plan = (typeof PLANS)[number];

const EARS = ['pointed', 'long', 'round', 'fins', 'horns', 'antlers', 'feelers', 'leaves', 'tuft'] as const;
const EYES = ['round', 'tall', 'keen', 'calm', 'bead'] as const;
const MARKS = ['none', 'stripes', 'spots', 'mask', 'socks'] as const;

export interface Looks {
  plan: Plan;
  body: Colour;
  belly: Colour;
  second: Colour;
  accent: Colour;
  iris: Colour;
  ears: (typeof EARS)[number];
  eyes: (typeof EYES)[number];
  marks: (typeof MARKS)[number];
  mouth: 'smile' | 'open' | 'cat' | 'fang';
  cheeks: boolean;
  token: Token;
  /** The body's width relative to its height: above 1 it is stout, below 1 slim. */
  build: number;
  headSize: number;
  winged: boolean;
}

/** Bodies that suit a type; species of other bodies occur too, only less often. */
const SUITED: Record<Token, readonly Plan[]> = {
  leaf: ['sprout', 'moth', 'beast', 'imp'],
  flame: ['beast', 'moth', 'bird', 'wisp'],
  drop: ['fish', 'jelly', 'shellback', 'serpent'],
  bolt: ['imp', 'beast', 'bird', 'moth'],
  eye: ['wisp', 'imp', 'jelly', 'moth'],
  rock: ['golem', 'imp', 'shellback', 'beast'],
  moon: ['wisp', 'beast', 'bird', 'serpent'],
  gear: ['golem', 'shellback', 'serpent', 'bird'],
  blossom: ['sprout', 'moth', 'imp', 'wisp'],
  scale: ['drake', 'serpent', 'drake', 'beast'],
  star: ['beast', 'bird', 'imp', 'sprout'],
};

export function looksOf(species: string, type: string | undefined): Looks {
  const dice = new Dice(seedOf(species), 11);
  const element = elementOf(type);
  const hue = element.hue + dice.between(-24, 24);
  const pale = dice.chance(0.25);
  const light = pale ? 0.88 : Math.min(0.86, element.light + dice.between(-0.08, 0.12));
  const body = tone(light, pale ? 0.04 : element.strength * dice.between(0.7, 1.05), hue);
  // There are plenty of fire-breathing dragons already.
  const others = PLANS.filter((plan) => element.token !== 'flame' || plan !== 'drake');
  const otherHue = hue + dice.pick([150, 180, 210, 60, -60, 35, -35]);
  return {
    plan: dice.pick(dice.chance(0.65) ? SUITED[element.token] : others),
    body,
    belly: mix(body, tone(0.94, 0.04, hue + 30), 0.72),
    second: dice.chance(0.5) ? tone(light - 0.2, element.strength, hue - 15) : tone(0.72, 0.11, otherHue),
    accent: pale ? elementColour(element) : tone(dice.between(0.7, 0.85), 0.15, otherHue),
    iris: dice.chance(0.3) ? mix(elementColour(element), WHITE, 0.1) : tone(0.5, 0.13, otherHue),
    ears: dice.pick(
      element.token === 'bolt' ? EARS.filter((ears) => ears !== 'long' && ears !== 'pointed') : EARS,
    ),
    eyes: dice.pick(EYES),
    marks: dice.pick(MARKS),
    mouth: dice.pick(['smile', 'open', 'cat', 'fang'] as const),
    cheeks: element.token !== 'bolt' && dice.chance(0.45),
    token: element.token,
    build: dice.between(0.85, 1.2),
    headSize: dice.between(0.85, 1.15),
    winged: dice.chance(element.token === 'scale' ? 0.6 : 0.14),
  };
}

/**
 * Reduces a card's name to its species, without the owner's name, the print and the power-up, and without accents and
 * apostrophes, which differ between sets. All cards of a species then share its looks.
 */
export function speciesOf(name: string): string {
  return name
    .replace(/\s*\([^()]*\)/g, '')
    .replace(/\s+-\s.*$/, '')
    .replace(/^.*['’]s\s+/, '')
    .replace(/^(Gleaming|Radiant|Shining|Mega|M)\s+/, '')
    .replace(/[\s-]+(V|VMAX|VSTAR|V-UNION|EX|GX|BREAK|LV\.?X|Prism Star|Star|δ|★|◇)$/i, '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .trim()
    .toLowerCase();
}
