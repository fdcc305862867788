import type { Translate } from '@app/lib/i18n';
import { GENERATION_LABELS, GENERATION_ROMAN } from '@app/lib/pokedex/typeColors';

export const romanOf = (generation: number): string => GENERATION_ROMAN[generation - 1] ?? String(generation);

/** Such as "Gen. I". */
export const generationName = (generation: number, t: Translate): string =>
  t('screens:pokedex.genPrefix', { roman: romanOf(generation) });

/** The region that a generation's species come from, such as "Kanto". */
export const regionOfGeneration = (generation: number): string | undefined =>
  GENERATION_LABELS[generation]?.split(' — ')[1];
