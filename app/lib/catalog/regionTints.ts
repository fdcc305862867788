/** A colour for each region, as a tint that its own text can be read on in either scheme. */
import { contrastRatio, luminanceOf } from '@app/lib/pokedex/typeColors';
import { REGIONS, type Region } from './regions';

export interface RegionTint {
  background: string;
  border: string;
  text: string;
}

/**
 * Has to be '#' and six digits, because `channelsOf` cuts the text at fixed places.
 */
export const REGION_ACCENT: Readonly<Record<Region, string>> = {
  en: '#009688',
  jp: '#E53935',
  zh: '#FFD600',
};

type Channels = [red: number, green: number, blue: number];

interface Scheme {
  /** What lies behind a tile, as a grey. */
  backdrop: number;
  /**
   * The share of the accent in the tile's fill, from 0 to 1; `tintText` mixes with the same share
   * that `tintOf` gives as alpha.
   */
  background: number;
  border: number;
  /** Moves a colour channel of the text one step towards more contrast. */
  step(channel: number): number;
}

const LIGHT: Scheme = {
  backdrop: 246,
  background: 0.14,
  border: 0.45,
  // Darkens, since the text stands on a light tile.
  step: (channel) => channel * 0.92,
};
const DARK: Scheme = {
  backdrop: 48,
  background: 0.24,
  border: 0.55,
  // Goes a tenth of the way to white, so a channel cannot pass 255: 0 becomes 25.5, then 48.45.
  step: (channel) => channel + (255 - channel) * 0.1,
};

const READABLE = 4.5;
/**
 * Ends the search even if the contrast is not reached; the last colour is then used.
 */
const MOST_STEPS = 40;

const channelsOf = (color: string) =>
  [1, 3, 5].map((start) => parseInt(color.slice(start, start + 2), 16)) as Channels;

export function tintText(accent: string, isDark: boolean): string {
  const { backdrop, background, step } = isDark ? DARK : LIGHT;
  const color = channelsOf(accent);
  // The colour seen once the translucent fill lies on the backdrop. For '#009688' in the light
  // scheme it is about 212, 233, 231.
  const behind = color.map((channel) => background * channel + (1 - background) * backdrop) as Channels;
  let text = color;
  for (let steps = 0; steps < MOST_STEPS; steps++) {
    if (contrastRatio(luminanceOf(...behind), luminanceOf(...text)) >= READABLE) break;
    text = text.map(step) as Channels;
  }
  // Rounded only here, so that the steps do not add up rounding errors.
  return `rgb(${text.map(Math.round).join()})`;
}

function tintOf(region: Region, isDark: boolean): RegionTint {
  const accent = REGION_ACCENT[region];
  const { background, border } = isDark ? DARK : LIGHT;
  const at = (alpha: number) => `rgba(${channelsOf(accent).join()},${alpha})`;
  return { background: at(background), border: at(border), text: tintText(accent, isDark) };
}

const tints = (isDark: boolean) =>
  Object.fromEntries(REGIONS.map((region) => [region, tintOf(region, isDark)])) as Record<Region, RegionTint>;

export const REGION_TINT = { light: tints(false), dark: tints(true) } as const;
