/**
 * Facts about every species and its regional forms. They are in a text file, since they aren't needed before the first
 * Pokémon is looked up.
 */
import table from './species.tsv?raw';

export interface Species {
  /** The national number; a regional form adds its region's first letter, as in "19a". */
  id: string;
  speciesId: number;
  name: string;
  nameJapanese: string;
  typePrimary: string;
  typeSecondary: string | null;
  /** Metres. */
  height: number;
  /** Kilograms. */
  weight: number;
  generationId: number;
  /** Evolution stays within the species themselves, or within the forms of one region. */
  evolvesFromId: string | null;
  evolvesToIds: string[] | null;
  /** The same number for all species and forms of an evolutionary line, counted in the table's order. */
  evolutionChainId: number;
  isLegendary: boolean;
  isMythical: boolean;
  isBaby: boolean;
  regionalForms: string[] | null;
  /** One word in lower case, the same for every form of a species. */
  color: string;
  /** The category, such as "Seed Pokémon"; null where it isn't known. */
  genus: string | null;
}

/** By national number, each species followed by its regional forms. */
export function readSpecies(): Species[] {
  const all = table.trimEnd().split('\n').slice(1).map(readRow);
  const byId = new Map(all.map((species) => [species.id, species]));

  const families = new Map<string, number>();
  for (const species of all) {
    const base = byId.get(String(species.speciesId))!;
    const root = rootOf(base, byId);
    if (!families.has(root)) families.set(root, families.size + 1);
    species.evolutionChainId = families.get(root)!;
    if (species !== base) (base.regionalForms ??= []).push(species.id);
    if (species.evolvesFromId) (byId.get(species.evolvesFromId)!.evolvesToIds ??= []).push(species.id);
  }
  return all;
}

function readRow(line: string): Species {
  const [id, name, nameJapanese, types, height, weight, generation, kind, color, from, genus] =
    line.split('\t');
  const [typePrimary, typeSecondary] = types!.split('/');
  return {
    id: id!,
    speciesId: parseInt(id!, 10),
    name: name!,
    nameJapanese: nameJapanese!,
    typePrimary: typePrimary!,
    typeSecondary: typeSecondary ?? null,
    height: Number(height),
    weight: Number(weight),
    generationId: Number(generation),
    evolvesFromId: from || null,
    evolvesToIds: null,
    evolutionChainId: 0,
    isLegendary: kind === 'legendary',
    isMythical: kind === 'mythical',
    isBaby: kind === 'baby',
    regionalForms: null,
    color: color!,
    genus: genus ? `${genus} Pokémon` : null,
  };
}

function rootOf(species: Species, byId: Map<string, Species>): string {
  let root = species;
  while (root.evolvesFromId) root = byId.get(root.evolvesFromId)!;
  return root.id;
}
