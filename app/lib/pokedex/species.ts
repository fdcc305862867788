/**
 * Every species with its regional forms. The table is large: what the first screen needs asks `dexIds` instead, which
 * knows ids alone.
 */
import { readSpecies, type Species } from '@formats/species';
import { isRegionalForm, type DexId } from './dexIds';

export {
  compareDexIds,
  dexPlace,
  isRegionalForm,
  speciesNumbers,
  speciesOfDexId,
  type DexId,
} from './dexIds';

export interface PokedexEntry extends Species {
  /** The national number as text, also for a regional form. */
  dexNumber: string;
}

interface PokedexGeneration {
  generationId: number;
  pokemon: readonly PokedexEntry[];
}

/** The words that the names of regional forms begin with. */
export const KNOWN_REGIONS = ['Alolan', 'Galarian', 'Hisuian', 'Paldean'] as const;

/** Computes a value lazily and only once. */
function once<Value>(make: () => Value): () => Value {
  let made: { value: Value } | undefined;
  return () => (made ??= { value: make() }).value;
}

/** By national number, each species followed by its regional forms. */
export const getAllPokedex = once((): readonly PokedexEntry[] =>
  readSpecies().map((species) => ({ ...species, dexNumber: String(species.speciesId) })),
);

export const getPokedexById = once(
  (): ReadonlyMap<DexId, PokedexEntry> => new Map(getAllPokedex().map((entry) => [entry.id, entry])),
);

/** The species alone, without regional forms. */
export const getPokedexByGeneration = once((): readonly PokedexGeneration[] => {
  const species = getAllPokedex().filter(({ id }) => !isRegionalForm(id));
  const generations = [...new Set(species.map(({ generationId }) => generationId))].sort((a, b) => a - b);
  return generations.map((generationId) => ({
    generationId,
    pokemon: species.filter((entry) => entry.generationId === generationId),
  }));
});

const idsBySpecies = once(() => {
  const ids = new Map<number, DexId[]>();
  for (const { speciesId, id } of getAllPokedex()) ids.set(speciesId, [...(ids.get(speciesId) ?? []), id]);
  return ids;
});

/** Every form of a species, in a list of the caller's own. */
export const dexIdsForSpecies = (species: number): DexId[] => [...(idsBySpecies().get(species) ?? [])];

/** The whole family from its first member on; species and the forms of a region have families of their own. */
export function getEvolutionChain(entry: PokedexEntry): PokedexEntry[] {
  const byId = getPokedexById();
  const kind = isRegionalForm(entry.id);

  let root = entry;
  const climbed = new Set([entry.id]);
  for (;;) {
    const parent = root.evolvesFromId === null ? undefined : byId.get(root.evolvesFromId);
    if (!parent || climbed.has(parent.id)) break;
    climbed.add(parent.id);
    root = parent;
  }

  const family = new Set<PokedexEntry>([root]);
  // A set hands out what is added while it is walked.
  for (const { evolvesToIds } of family) {
    for (const id of evolvesToIds ?? []) {
      const next = byId.get(id);
      if (next && isRegionalForm(id) === kind) family.add(next);
    }
  }
  return [...family];
}

interface Evolutions {
  from: PokedexEntry | null;
  to: PokedexEntry[];
}

/**
 * The species that a card's Pokémon evolves from and into; null for a card that shows several, or none that is known.
 */
export function getEvolutions(ids: readonly DexId[]): Evolutions | null {
  const byId = getPokedexById();
  const entry = ids.length === 1 ? byId.get(ids[0]!) : undefined;
  if (!entry) return null;
  return {
    from: (entry.evolvesFromId === null ? undefined : byId.get(entry.evolvesFromId)) ?? null,
    to: (entry.evolvesToIds ?? []).flatMap((id) => byId.get(id) ?? []),
  };
}
