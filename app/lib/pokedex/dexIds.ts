/**
 * What a Pokédex id tells by itself. An id is the national number, followed for a regional form by its region's
 * letter: "26a". Cards list one id for each Pokémon on them.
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

const FORMS = ['', 'a', 'g', 'h', 'p'];

function keyOf(id: DexId | undefined): [number: number, form: number] | null {
  const [, digits, letter] = /^(\d+)([a-z]?)$/.exec(id ?? '') ?? [];
  if (digits === undefined || letter === undefined) return null;
  const form = FORMS.indexOf(letter);
  return [Number(digits), form < 0 ? FORMS.length : form];
}

/** Orders two cards by their first ids. A card without a usable one comes last. */
export function compareDexIds(a: readonly DexId[], b: readonly DexId[]): number {
  const keyA = keyOf(a[0]);
  const keyB = keyOf(b[0]);
  if (!keyA || !keyB) return Number(!keyA) - Number(!keyB);
  return keyA[0] - keyB[0] || keyA[1] - keyB[1];
}
