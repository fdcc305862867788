import { contrastRatio, luminanceOf, TCG_TYPE_COLORS } from '@app/lib/pokedex/typeColors';
import { withAlpha } from '@app/theme';

const TINT = 0.13;
/** The grey of the surfaces under the tint. */
const SURFACE = 246;
/** The least contrast at which small text can be read. */
const READABLE = 4.5;

/** The colour, darkened until it can be read on a light tint of itself. */
export function readableOnTint(color: string): string {
  let channels = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16));
  const luminance = (shades: number[]) => luminanceOf(shades[0]!, shades[1]!, shades[2]!);
  const tint = luminance(channels.map((channel) => TINT * channel + (1 - TINT) * SURFACE));
  while (contrastRatio(tint, luminance(channels)) < READABLE && channels.some((channel) => channel > 0))
    channels = channels.map((channel) => Math.floor(channel * 0.92));
  return `rgb(${channels.join()})`;
}

/** The colours of each type's chip, for light and dark. */
export const TYPE_CHIP_LOOKS = Object.fromEntries(
  Object.entries(TCG_TYPE_COLORS).map(([type, color]) => [
    type,
    {
      color: `light-dark(${readableOnTint(color)}, #fff)`,
      background: `light-dark(${withAlpha(color, TINT)}, ${withAlpha(color, 0.22)})`,
      borderColor: 'transparent',
    },
  ]),
);
