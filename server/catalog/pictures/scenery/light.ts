/** The colours of an hour and a place: everything in a scene takes its own from these. */
import { mix, tone, type Colour } from '../colour';
import type { Dice } from '../../dice';

export interface Light {
  /** The sky overhead and at the horizon, which far things fade into. */
  high: Colour;
  low: Colour;
  /** The sun or moon, and what it shines on. */
  sun: Colour;
  ground: Colour;
  plant: Colour;
  rock: Colour;
  bloom: Colour;
  dark: boolean;
}

const HOURS = ['morning', 'noon', 'evening', 'dusk', 'night', 'mist'] as const;

export function lightOf(dice: Dice, hue: number, hours: readonly (typeof HOURS)[number][] = HOURS): Light {
  const hour = dice.pick(hours);
  const turn = dice.between(-18, 18);
  const earth = (light: number, strength: number, landHue: number) => tone(light, strength, landHue + turn);
  const bloom = tone(dice.between(0.7, 0.85), 0.15, dice.between(0, 360));
  const sky = (
    {
      morning: [
        [0.72, 0.1, 250],
        [0.93, 0.06, 70],
        [0.98, 0.06, 95],
      ],
      noon: [
        [0.66, 0.13, 245],
        [0.92, 0.045, 215],
        [0.99, 0.04, 100],
      ],
      evening: [
        [0.55, 0.12, 310],
        [0.84, 0.13, 62],
        [0.94, 0.12, 85],
      ],
      dusk: [
        [0.36, 0.11, 290],
        [0.7, 0.14, 20],
        [0.9, 0.1, 60],
      ],
      night: [
        [0.2, 0.07, 275],
        [0.42, 0.09, 255],
        [0.95, 0.04, 100],
      ],
      mist: [
        [0.78, 0.03, 220],
        [0.92, 0.02, 120],
        [0.98, 0.03, 100],
      ],
    } as const
  )[hour].map(([light, strength, skyHue]) => tone(light, strength, skyHue + turn * 1.5)) as [
    Colour,
    Colour,
    Colour,
  ];
  const dark = hour === 'night' || hour === 'dusk';
  const [high, low, sun] = sky;
  const lit = (colour: Colour) => mix(colour, high, dark ? 0.45 : 0.1);
  const type = tone(dark ? 0.4 : 0.7, 0.12, hue);
  return {
    high: mix(high, type, 0.16),
    low: mix(low, type, 0.1),
    sun,
    ground: lit(earth(dice.between(0.5, 0.74), 0.11, dice.pick([125, 138, 110, 85, 60]))),
    plant: lit(earth(dice.between(0.4, 0.62), 0.12, dice.pick([145, 130, 160, 115, 20]))),
    rock: lit(earth(dice.between(0.42, 0.66), 0.05, dice.pick([50, 280, 230, 30]))),
    bloom,
    dark,
  };
}

/** A colour as it looks from far away: 0 is near, 1 lost in the haze. */
export const hazed = (light: Light, colour: Colour, distance: number): Colour =>
  mix(colour, light.low, distance);
