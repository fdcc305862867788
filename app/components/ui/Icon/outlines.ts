import { retrying } from '@app/utils/retrying';
import { FIRST_GLYPHS } from './firstGlyphs';

export type GlyphName = keyof typeof FIRST_GLYPHS | keyof (typeof import('./glyphs'))['GLYPHS'];

/** The paths of the loaded glyphs. Those of the first screens are always there, the others are loaded later. */
export const outlines: Partial<Record<GlyphName, string>> = { ...FIRST_GLYPHS };

let loading: Promise<unknown> | undefined;

export const loadGlyphs = (): Promise<unknown> =>
  (loading ??= retrying(() => import('./glyphs')).then(({ GLYPHS }) => Object.assign(outlines, GLYPHS)));
