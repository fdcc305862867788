/**
 * Reads Pokédex ids. An id is the national number, followed for a regional form by its region's letter: "26a". Cards
 * list one id for each Pokémon on them.
 */
export type DexId = string;

export const isRegionalForm = (id: DexId): boolean => /[a-z]$/.test(id);

/** The national number, or null for an id without one. */
export function speciesOfDexId(id: DexId): number | null {
  const number = parseInt(id, 10);
  return number > 0 ? number : null;
}

/** Each species once, in the order of the ids. */
export function speciesNumbers(ids: readonly DexId[]): number[] {
  const numbers = ids.map(speciesOfDexId).filter((number) => number !== null);
  return [...new Set(numbers)];
}

/** A regional form stands behind its species, in this order; a letter of no known region after these. */
const FORMS = ['', 'a', 'g', 'h', 'p'];

/** A card's place in the Pokédex, told by the first of its ids; null without a usable one. */
export function dexPlace([first = '']: readonly DexId[]): number | null {
  const [, digits, letter] = /^(\d+)([a-z]?)$/.exec(first) ?? [];
  if (digits === undefined || letter === undefined) return null;
  const form = FORMS.indexOf(letter);
  return Number(digits) * (FORMS.length + 1) + (form < 0 ? FORMS.length : form);
}

/** Orders two cards by their places in the Pokédex. A card without one comes last. */
export function compareDexIds(a: readonly DexId[], b: readonly DexId[]): number {
  const placeA = dexPlace(a);
  const placeB = dexPlace(b);
  if (placeA === null || placeB === null) return Number(placeA === null) - Number(placeB === null);
  return placeA - placeB;
}
