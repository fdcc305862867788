/** The energy types, with their colours and the small symbol of each. */
import { angular, ellipse, round, type Brush } from './brush';
import { mix, tone, WHITE, type Colour } from './colour';
import { Dice, seedOf } from '../dice';
import type { CardFace } from './faces';

/**
 * The Token type comes from this list, and elementOfCard picks from it by dice, so a changed order
 * or length can give special energies another symbol. A new entry also needs a case in drawToken.
 */
export const TOKENS = [
  'leaf',
  'flame',
  'drop',
  'bolt',
  'eye',
  'rock',
  'moon',
  'gear',
  'blossom',
  'scale',
  'star',
] as const;
export type Token = (typeof TOKENS)[number];

/**
 * Hue in degrees, chroma and lightness, as tone() takes them, together with the symbol that goes
 * with the colour.
 */
export interface Element {
  hue: number;
  strength: number;
  light: number;
  token: Token;
}

/**
 * Keys must be in lower case, since elementOf lowers the type before it looks here. The colorless
 * entry must stay, as it serves whatever isn't listed.
 */
const ELEMENTS: Record<string, Element> = {
  grass: { hue: 138, strength: 0.16, light: 0.68, token: 'leaf' },
  fire: { hue: 38, strength: 0.2, light: 0.66, token: 'flame' },
  water: { hue: 240, strength: 0.14, light: 0.66, token: 'drop' },
  lightning: { hue: 92, strength: 0.17, light: 0.84, token: 'bolt' },
  psychic: { hue: 318, strength: 0.17, light: 0.62, token: 'eye' },
  fighting: { hue: 52, strength: 0.12, light: 0.58, token: 'rock' },
  darkness: { hue: 280, strength: 0.07, light: 0.42, token: 'moon' },
  metal: { hue: 225, strength: 0.035, light: 0.72, token: 'gear' },
  fairy: { hue: 352, strength: 0.13, light: 0.77, token: 'blossom' },
  dragon: { hue: 190, strength: 0.11, light: 0.6, token: 'scale' },
  // Cards without an energy type have the colours of their kind.
  item: { hue: 240, strength: 0.08, light: 0.72, token: 'gear' },
  'pokémon tool': { hue: 305, strength: 0.09, light: 0.7, token: 'scale' },
  supporter: { hue: 50, strength: 0.12, light: 0.76, token: 'star' },
  stadium: { hue: 155, strength: 0.1, light: 0.7, token: 'rock' },
  colorless: { hue: 75, strength: 0.035, light: 0.82, token: 'star' },
};

/**
 * The first type decides, so a card with fire and water counts as fire. Without a type, cards
 * other than energies go by their stage, which finds entries such as supporter or stadium.
 */
export function elementOfCard({ kind, types, stage, name }: CardFace): Element {
  if (types[0] || kind !== 'energy') return elementOf(types[0] ?? stage);
  // A special energy without a type gets a colour and a symbol of its own.
  const dice = new Dice(seedOf(name), 17);
  // The dice are seeded with the name, so cards of the same name get the same colour and symbol.
  // The hue is drawn before the symbol; swapping the two would change both.
  return { hue: dice.between(0, 360), strength: 0.14, light: 0.72, token: dice.pick(TOKENS) };
}

/**
 * Ignores case, so Fire finds fire. An undefined or unlisted type gets the colorless entry instead
 * of failing.
 */
export function elementOf(type: string | undefined): Element {
  return ELEMENTS[type?.toLowerCase() ?? ''] ?? ELEMENTS['colorless']!;
}

export const elementColour = ({ light, strength, hue }: Element): Colour => tone(light, strength, hue);

/** Draws a type's shape around 0, 0, one unit high. */
export function drawToken(brush: Brush, token: Token, colour: Colour): void {
  // Moves 55% of the way to white for highlights: 100, 50, 200 becomes 185.25, 162.75, 230.25.
  // Bolt, moon and star do without it.
  const bright = mix(colour, WHITE, 0.55);
  switch (token) {
    case 'leaf':
      brush.solid(round('0,-.55! .4,-.1 .2,.42 0,.5 -.2,.42 -.4,-.1'), colour);
      // The vein runs on to y 0.6, past the leaf's lower edge at 0.5, and so forms the stalk as
      // well.
      return brush.line([0, -0.25, 0, 0.1, 0, 0.6], 0.06, bright);
    case 'flame':
      brush.solid(round('.05,-.62! .42,-.05 .36,.42 0,.56 -.36,.42 -.44,0 -.3,-.3! -.12,-.05'), colour);
      return brush.fill(round('0,-.16! .2,.16 .14,.44 -.14,.44 -.2,.16'), {
        colour: bright,
      });
    case 'drop':
      brush.solid(round('0,-.6! .42,.1 .32,.5 0,.56 -.32,.5 -.42,.1'), colour);
      return brush.fill(ellipse(-0.14, 0.16, 0.07, 0.14, 0.3), { colour: bright });
    case 'bolt':
      return brush.solid(angular('.16,-.58 -.34,.08 -.04,.08 -.18,.58 .36,-.12 .06,-.12'), colour);
    case 'eye':
      brush.solid(round('-.58,0! -.2,-.38 .2,-.38 .58,0! .2,.38 -.2,.38'), colour);
      brush.fill(ellipse(0, 0, 0.2), { colour: bright });
      return brush.fill(ellipse(0, 0, 0.09), { colour: mix(colour, [20, 10, 40], 0.7) });
    case 'rock':
      brush.solid(angular('-.5,.4 -.38,-.1 -.08,-.48 .2,-.3 .5,.14 .42,.4'), colour);
      // The facet uses two corners of the outline above, which keeps its edge flush with the
      // rock's.
      return brush.fill(angular('-.08,-.48 .02,-.02 -.16,.4 -.38,-.1'), {
        colour: bright,
        alpha: 0.6,
      });
    case 'moon':
      return brush.solid(round('.22,-.5! -.36,-.46 -.52,.04 -.3,.52 .34,.46! -.12,.2 -.1,-.2'), colour);
    case 'gear': {
      // Sixteen points, two outer and two inner in turn, make four teeth. The steps are 22.5
      // degrees, and the shift of 0.2 widens the tops and gaps to 31.5 degrees and leaves 13.5 for
      // the slopes between them.
      const teeth = Array.from({ length: 16 }, (_, at) => {
        const angle = ((at + (at % 2 ? 0.2 : -0.2)) * Math.PI) / 8;
        const far = at % 4 < 2 ? 0.54 : 0.38;
        return [Math.cos(angle) * far, Math.sin(angle) * far];
      }).flat();
      brush.solid(angular(teeth), colour);
      return brush.fill(ellipse(0, 0, 0.16), { colour: mix(colour, [30, 30, 60], 0.6) });
    }
    case 'blossom': {
      // Five petals 72 degrees apart, starting at the top because of the quarter turn subtracted.
      // Each is turned along its own direction, so its longer axis points outwards.
      for (let petal = 0; petal < 5; petal++) {
        const angle = (petal * 2 * Math.PI) / 5 - Math.PI / 2;
        brush.solid(ellipse(Math.cos(angle) * 0.3, Math.sin(angle) * 0.3, 0.24, 0.19, angle), colour);
      }
      // Covers the inner ends of the petals, which reach to 0.06 from the middle. Its yellow
      // doesn't depend on the colour passed in.
      return brush.fill(ellipse(0, 0, 0.14), { colour: [255, 226, 130] });
    }
    case 'scale':
      brush.solid(angular('0,-.56 .42,-.2 .3,.34 0,.56 -.3,.34 -.42,-.2'), colour);
      // The ridge shares the top and bottom corners of the scale, so it spans the full height.
      return brush.fill(angular('0,-.56 .16,-.1 0,.56 -.16,-.1'), {
        colour: bright,
        alpha: 0.6,
      });
    case 'star': {
      // Points lie 36 degrees apart, with even ones at 0.58 and odd ones at 0.26, which gives five
      // tips. The first is at the top.
      const points = Array.from({ length: 10 }, (_, at) => {
        const angle = (at * Math.PI) / 5 - Math.PI / 2;
        const far = at % 2 ? 0.26 : 0.58;
        return [Math.cos(angle) * far, Math.sin(angle) * far];
      }).flat();
      return brush.solid(angular(points), colour);
    }
  }
}
