/** Pictures of species for users' profiles, in the style of their cards. */
import { energyOf, speciesOfNumber } from './cards/pokemon.ts';
import { draw } from './pictures/workerPool.ts';

const TODAYS_TYPES = 2026;

/** Draws a species; undefined for an unknown number. Different values of `drawing` give different pictures. */
export async function portrait(speciesNumber: number, drawing: number): Promise<Uint8Array | undefined> {
  const species = speciesOfNumber(speciesNumber);
  return (
    species &&
    draw([
      'portrait',
      {
        illustration: drawing,
        variation: 0,
        name: species.name,
        kind: 'pokemon',
        types: [energyOf(species, TODAYS_TYPES)],
        set: { id: 0, code: '', name: '', symbol: 0 },
      },
    ])
  );
}
