/** The small print: attacks, rules and notes, made up for each drawing. */
import type { Dice } from '../../dice';
import type { Token } from '../elements';

/**
 * Both skillsOf and kinOf draw from this table, so a word changed here alters the names of skills
 * as well as the kinds of creatures. The Record type demands an entry for each Token.
 */
const FIRST: Record<Token, readonly string[]> = {
  leaf: ['Moss', 'Bramble', 'Pollen', 'Thorn', 'Canopy', 'Dew'],
  flame: ['Cinder', 'Ember', 'Kiln', 'Soot', 'Furnace', 'Spark'],
  drop: ['Tide', 'Spray', 'Undertow', 'Foam', 'Drizzle', 'Reef'],
  bolt: ['Static', 'Arc', 'Filament', 'Thunder', 'Relay', 'Neon'],
  eye: ['Riddle', 'Lucid', 'Echo', 'Mirage', 'Omen', 'Trance'],
  rock: ['Gravel', 'Quarry', 'Knuckle', 'Ridge', 'Boulder', 'Dust'],
  moon: ['Dusk', 'Hollow', 'Umbra', 'Whisper', 'Raven', 'Eclipse'],
  gear: ['Rivet', 'Anvil', 'Cog', 'Alloy', 'Piston', 'Chrome'],
  blossom: ['Petal', 'Lullaby', 'Ribbon', 'Sugar', 'Confetti', 'Charm'],
  scale: ['Wyrm', 'Jade', 'Zenith', 'Talon', 'Relic', 'Storm'],
  star: ['Gentle', 'Stray', 'Feather', 'Meadow', 'Lucky', 'Steady'],
};
const SECOND = [
  'Dash',
  'Veil',
  'Chorus',
  'Spiral',
  'Lance',
  'Tumble',
  'Waltz',
  'Surge',
  'Snap',
  'Cascade',
  'Ring',
  'Drop',
];

/**
 * skillsOf reads this list by position and steps through it by 3. Its length must not be 3 or 1,
 * or both attacks of a creature could bear the same text.
 */
const EFFECTS = [
  'Look at the top three cards of your deck and put them back in any order.',
  'Toss a coin. On heads, your rival misses the next turn.',
  'Draw a card for each friend on your side.',
  'This attack cannot be weakened.',
  'Move one energy from this card to another of yours.',
  'Mend 20 points on each of your resting creatures.',
  'Your rival shows their hand. Choose one card to be shuffled away.',
  'If this creature arrived this turn, the attack strikes twice as hard.',
];
const RULES = [
  'Search your deck for up to two creatures, show them and take them into your hand. Then shuffle.',
  'Mend 60 points on one of your creatures and free it from whatever ails it.',
  'Each player shuffles their hand into their deck and draws five cards.',
  'Until your next turn, creatures of yours that rest cannot be harmed.',
  'Take two energies from your pile of spent cards and give them to one creature.',
  'Choose one: draw three cards, or swap your leading creature with a resting one.',
];
const NOTES = [
  'It hums when rain is near. Old sailors plan their journeys by it.',
  'Found where two paths cross, it never takes the same one twice.',
  'It collects small shiny things and gives them to those it trusts.',
  'At dawn it can be heard practising a song that nobody taught it.',
  'Its footprints glow for an hour. Children follow them for luck.',
  'It naps eleven times a day and is proud of every single one.',
  'Villagers leave a lamp burning so that it finds its way back.',
  'It is shy of strangers, yet curious about their lunch.',
];

const GIFTS = [
  'As long as this creature rests, your other creatures flee for one energy less.',
  'Once in each of your turns you may look at the top card of your deck.',
  'Whoever harms this creature takes 20 points of harm in return.',
  'Creatures with the same type as this one shrug off 10 points of harm.',
  'When this creature arrives, you may draw until you hold four cards.',
];

/**
 * As skillsOf fills it, the cost runs from 1 to 3, the damage is a multiple of ten, and a null
 * effect stands for an attack without text.
 */
export interface Attack {
  name: string;
  cost: number;
  damage: number;
  effect: string | null;
}

/** An ability, which costs no energy. */
export interface Gift {
  name: string;
  effect: string;
}

/** Two things a creature can do: two attacks, or a gift and an attack. */
export function skillsOf(dice: Dice, token: Token, hp: number): { gift: Gift | null; attacks: Attack[] } {
  // Each call rolls anew, so the moment at which a name is made is part of the order of rolls.
  // Moving a call changes what later rolls yield for the same dice.
  const nameOf = () => `${dice.pick(FIRST[token])} ${dice.pick(SECOND)}`;
  const gift = dice.chance(0.3) ? { name: nameOf(), effect: dice.pick(GIFTS) } : null;
  // Rolled once for the whole creature, even if no attack ends up with an effect.
  const effect = dice.below(EFFECTS.length);
  // With a gift there is one attack, costing 2 or 3. Without one, the first costs 1 or 2 and the
  // second 2 or 3, so the second is never the cheaper.
  const attacks = (gift ? [2] : [1, 2]).map((least, at) => {
    const cost = least + dice.below(2);
    // Damage grows with hp and cost and is rounded to tens: 90 hp, cost 2 and a roll of 20 give
    // 40. For 30 hp, cost 1 and a roll of 12, the 4 would round to 0, so the floor makes it 10.
    // Starting from effect 6, a second attack takes (6 + 3) % 8 = 1.
    return {
      name: nameOf(),
      cost,
      damage: Math.max(10, Math.round(((hp / 90) * cost * dice.between(12, 30)) / 10) * 10),
      effect: dice.chance(0.65) ? EFFECTS[(effect + 3 * at) % EFFECTS.length]! : null,
    };
  });
  return { gift, attacks };
}

const KINS = [
  'singer',
  'wanderer',
  'guardian',
  'dreamer',
  'forager',
  'mimic',
  'dancer',
  'watcher',
  'burrower',
  'messenger',
];

/** A made-up name for the kind of creature that a species is. */
export const kinOf = (dice: Dice, token: Token): string => `${dice.pick(FIRST[token])} ${dice.pick(KINS)}`;

export function rulesOf(dice: Dice, count: number): string[] {
  // One roll sets the start and the rest follow in list order, wrapping at the end: from 5, three
  // rules are 5, 0 and 1. No rule repeats until count exceeds the list's length.
  const first = dice.below(RULES.length);
  return Array.from({ length: count }, (_, at) => RULES[(first + at) % RULES.length]!);
}
export const noteOf = (dice: Dice): string => dice.pick(NOTES);
