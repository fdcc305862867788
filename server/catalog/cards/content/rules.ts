/** The special kinds of cards that the series know, and how many of them a set has. */
import type { RarityName } from './rarities.ts';
import type { Rules } from './series.ts';

/**
 * `pokemon` in `drafts.ts` turns a species and a form into a card. The form's health is added
 * before the sum is rounded to tens: a heavy Stage 1 species as `ex` in 2024 has 40 + 35 + 40 + 90
 * + 10 = 215, which becomes 220.
 */
export interface Form {
  /** The card's English, Japanese and Chinese name; `{}` stands for the species. */
  names: [string, string, string];
  /**
   * Follows the stage in the card's subtypes; null adds nothing. With stage `none` it stands
   * alone, so a `V` card has "Basic" and "V", but a `VMAX` card just "VMAX".
   */
  subtype: string | null;
  /** Whether it is played like its species; else it is a basic card, or a stage of its own. */
  stage: 'own' | 'basic' | 'none';
  /** How much health this form adds to the card. */
  hp: number;
}

/**
 * Splits the names at " | " with its spaces, so a name may hold single spaces, as "Gleaming {}"
 * does. The cast hides a wrong count from the compiler: each string needs exactly three parts, in
 * the order English, Japanese, Chinese.
 */
const form = (names: string, subtype: string | null, hp: number, stage: Form['stage'] = 'own'): Form => ({
  names: names.split(' | ') as [string, string, string],
  subtype,
  hp,
  stage,
});

/**
 * `satisfies` checks the entries but keeps their keys, from which `Guests` takes its form names.
 * Each name holds `{}` once, since `pokemon` replaces the first one only. Keys are case-sensitive:
 * `ex` and `EX` are two forms, and `EX` makes any species a basic card while `ex` keeps its stage.
 */
export const FORMS = {
  plain: form('{} | {} | {}', null, 0),
  gleaming: form('Gleaming {} | ひかる{} | 闪光{}', null, 20),
  ex: form('{} ex | {}ex | {}ex', 'ex', 90),
  delta: form('{} δ | {} δ-デルタ種 | {} δ', 'Delta Species', 10),
  star: form('{} ★ | {}☆ | {}☆', 'Star', 20, 'basic'),
  level: form('{} LV.X | {} LV.X | {} LV.X', 'Level-Up', 40, 'none'),
  prime: form('{} | {} | {}', 'Prime', 30),
  EX: form('{}-EX | {}EX | {}EX', 'EX', 90, 'basic'),
  mega: form('M {}-EX | M{}EX | M{}EX', 'MEGA', 120, 'none'),
  break: form('{} BREAK | {}BREAK | {}BREAK', 'BREAK', 50, 'none'),
  GX: form('{}-GX | {}GX | {}GX', 'GX', 100),
  prism: form('{} ◇ | {} ◇ | {} ◇', 'Prism Star', 30, 'basic'),
  V: form('{} V | {}V | {}V', 'V', 110, 'basic'),
  VMAX: form('{} VMAX | {}VMAX | {}VMAX', 'VMAX', 210, 'none'),
  VSTAR: form('{} VSTAR | {}VSTAR | {}VSTAR', 'VSTAR', 160, 'none'),
  radiant: form('Radiant {} | かがやく{} | 光辉{}', 'Radiant', 30, 'basic'),
  megaEx: form('Mega {} ex | メガ{}ex | 超级{}ex', 'Mega Evolution ex', 200),
} satisfies Record<string, Form>;

/**
 * One group of special cards in a set: what they look like, how rare they are and how many there
 * are. `pair`, `Supporter`, `Item`, `ace` and `energy` have no entry in `FORMS`, so code that
 * looks a form up there has to handle these first.
 */
export interface Guests {
  /** `pair` shows two species on one card. `Supporter` and everything after it are no Pokémon. */
  form: keyof typeof FORMS | 'pair' | 'Supporter' | 'Item' | 'ace' | 'energy';
  /**
   * Sets the base price through `RARITIES`, apart from the form: `ex` is an Ultra Rare at 3
   * dollars in `shore` and a Double Rare at 1.1 in `modern`.
   */
  rarity: RarityName;
  /** How many there are, as a share of the set's printed total. */
  share: number;
}

const guests = (form: Guests['form'], rarity: RarityName, share: number): Guests => ({ form, rarity, share });

/**
 * Both lists measure their shares against the printed total, so the cards beyond it come on top.
 * In a `modern` set of 218, the shares beyond add up to 0.35, or about 76 further cards.
 */
interface SetRules {
  /** Counted within the printed total. */
  inside: Guests[];
  /** Numbered beyond it. */
  beyond: Guests[];
}

/**
 * The record type demands an entry for each name in `Rules`. These names are not those of `FORMS`,
 * even where they look alike: the rules `mega` use the form `megaEx`, while the form `mega`
 * appears under `break`. A form may be listed more than once with different rarities, and each
 * entry is a group of its own.
 */
export const RULES: Record<Rules, SetRules> = {
  plain: { inside: [], beyond: [guests('gleaming', 'Secret Rare', 0.03)] },
  shore: {
    inside: [guests('ex', 'Ultra Rare', 0.08), guests('delta', 'Holo Rare', 0.06)],
    beyond: [guests('star', 'Secret Rare', 0.03)],
  },
  level: {
    inside: [guests('level', 'Ultra Rare', 0.05)],
    beyond: [guests('gleaming', 'Secret Rare', 0.04)],
  },
  prime: {
    inside: [guests('prime', 'Ultra Rare', 0.07)],
    beyond: [guests('gleaming', 'Secret Rare', 0.05)],
  },
  capital: {
    inside: [guests('EX', 'Ultra Rare', 0.08), guests('ace', 'Rare Ace', 0.01)],
    beyond: [
      guests('EX', 'Ultra Rare', 0.05),
      guests('Supporter', 'Ultra Rare', 0.02),
      guests('gleaming', 'Secret Rare', 0.03),
    ],
  },
  break: {
    inside: [
      guests('EX', 'Ultra Rare', 0.07),
      guests('mega', 'Ultra Rare', 0.03),
      guests('break', 'Rare BREAK', 0.03),
    ],
    beyond: [
      guests('EX', 'Ultra Rare', 0.06),
      guests('Supporter', 'Ultra Rare', 0.03),
      guests('mega', 'Secret Rare', 0.03),
    ],
  },
  pair: {
    inside: [
      guests('GX', 'Ultra Rare', 0.06),
      guests('pair', 'Ultra Rare', 0.03),
      guests('prism', 'Prism Rare', 0.03),
    ],
    beyond: [
      guests('GX', 'Ultra Rare', 0.08),
      guests('Supporter', 'Ultra Rare', 0.03),
      guests('GX', 'Hyper Rare', 0.07),
      guests('pair', 'Hyper Rare', 0.02),
      guests('Item', 'Secret Rare', 0.05),
    ],
  },
  giant: {
    inside: [
      guests('V', 'Ultra Rare', 0.07),
      guests('VMAX', 'Ultra Rare', 0.03),
      guests('VSTAR', 'Ultra Rare', 0.02),
      guests('radiant', 'Radiant Rare', 0.015),
      guests('plain', 'Amazing Rare', 0.01),
    ],
    beyond: [
      guests('V', 'Ultra Rare', 0.09),
      guests('Supporter', 'Ultra Rare', 0.04),
      guests('VMAX', 'Hyper Rare', 0.05),
      guests('Supporter', 'Hyper Rare', 0.03),
      guests('Item', 'Secret Rare', 0.04),
    ],
  },
  modern: {
    inside: [guests('ex', 'Double Rare', 0.08), guests('ace', 'ACE SPEC Rare', 0.02)],
    beyond: [
      guests('plain', 'Illustration Rare', 0.14),
      guests('ex', 'Ultra Rare', 0.07),
      guests('Supporter', 'Ultra Rare', 0.04),
      guests('ex', 'Special Illustration Rare', 0.05),
      guests('Supporter', 'Special Illustration Rare', 0.02),
      guests('ex', 'Hyper Rare', 0.02),
      guests('energy', 'Hyper Rare', 0.01),
    ],
  },
  mega: {
    inside: [
      guests('ex', 'Double Rare', 0.05),
      guests('megaEx', 'Double Rare', 0.04),
      guests('ace', 'ACE SPEC Rare', 0.01),
    ],
    beyond: [
      guests('plain', 'Illustration Rare', 0.15),
      guests('megaEx', 'Ultra Rare', 0.06),
      guests('Supporter', 'Ultra Rare', 0.04),
      guests('megaEx', 'Mega Attack Rare', 0.02),
      guests('megaEx', 'Special Illustration Rare', 0.04),
      guests('Supporter', 'Special Illustration Rare', 0.02),
      guests('megaEx', 'Mega Hyper Rare', 0.008),
      guests('plain', 'Black White Rare', 0.005),
    ],
  },
};
