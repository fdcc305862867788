/** How a filter changes when the user picks something in it. Every function gives a new filter. */
import { rarityBucketIdOf } from '@app/lib/catalog/rarity';
import type { CardFilter } from '@app/store/slices/list';
import { UNKNOWN_RARITY, VARIANT_ATTRIBUTES } from '.';

export { TCG_TYPE_COLORS as ENERGY_TYPE_COLORS } from '@app/lib/pokedex/typeColors';

export type Selection = Readonly<Record<string, boolean>>;

/** In the order in which they are offered. */
export const TCG_ENERGY_TYPES = [
  'Grass',
  'Fire',
  'Water',
  'Lightning',
  'Psychic',
  'Fighting',
  'Darkness',
  'Metal',
  'Fairy',
  'Dragon',
  'Colorless',
] as const;

export const isEnergyType = (text: string): boolean => (TCG_ENERGY_TYPES as readonly string[]).includes(text);

/** The attributes of cards alone, and those of sealed products alone. */
export const CARD_ONLY_ATTRIBUTES = [
  'supertype',
  'rarity',
  'types',
  'subtypes',
  'grading',
  'variant',
  'variantOwned',
  'variantMissing',
] as const;
export const SEALED_ONLY_ATTRIBUTES = ['sealedType'] as const;

const SINGLE_CHOICE = new Set(['productType', 'region', 'collection', 'wishlist', 'grading']);

export const isPicked = (selection: Selection | undefined, value: string): boolean =>
  selection !== undefined && Object.hasOwn(selection, value) && selection[value] === true;

export const pickedValues = (selection: Selection | undefined): string[] =>
  Object.keys(selection ?? {}).filter((value) => selection![value]);

function withoutAttributes(filter: CardFilter, attributes: readonly string[]): CardFilter {
  return Object.fromEntries(Object.entries(filter).filter(([attribute]) => !attributes.includes(attribute)));
}

/** An attribute of which nothing is picked isn't there at all. */
function withPicked(filter: CardFilter, attribute: string, values: readonly string[]): CardFilter {
  if (!values.length) return withoutAttributes(filter, [attribute]);
  return { ...filter, [attribute]: Object.fromEntries(values.map((value) => [value, true])) };
}

/** Picks the value, or takes it back. */
export function setFilterSelection(attribute: string, value: string, filter: CardFilter = {}): CardFilter {
  const picked = pickedValues(filter[attribute]);
  const isOn = picked.includes(value);
  if (!SINGLE_CHOICE.has(attribute)) {
    const others = picked.filter((other) => other !== value);
    return withPicked(filter, attribute, isOn ? others : [...picked, value]);
  }
  const next = withPicked(filter, attribute, isOn || !value ? [] : [value]);
  if (attribute !== 'productType' || !(attribute in next)) return next;
  return withoutAttributes(next, value === 'sealed' ? CARD_ONLY_ATTRIBUTES : SEALED_ONLY_ATTRIBUTES);
}

/** A filter for unknown rarities covers every name that belongs to no bucket. */
export const rarityChipOn = (name: string, selection: Selection | undefined): boolean =>
  isPicked(selection, name) || (isPicked(selection, UNKNOWN_RARITY) && rarityBucketIdOf(name) === null);

/**
 * Other screens pick all names of a rarity at once, also those that this list doesn't show. They go with the last name
 * that could be seen, or nobody could ever take them back.
 */
export function toggleRarityChip(filter: CardFilter, name: string, present: ReadonlySet<string>): CardFilter {
  const picked = pickedValues(filter.rarity);
  if (!rarityChipOn(name, filter.rarity)) return withPicked(filter, 'rarity', [...picked, name]);
  const bucket = rarityBucketIdOf(name);
  const goesAlong = (other: string) =>
    other === UNKNOWN_RARITY ? bucket === null : !present.has(other) && rarityBucketIdOf(other) === bucket;
  return withPicked(
    filter,
    'rarity',
    picked.filter((other) => other !== name && !goesAlong(other)),
  );
}

export type PrintingMode = keyof typeof VARIANT_ATTRIBUTES;

const PRINTING_MODES: readonly PrintingMode[] = ['owned', 'missing', 'printed'];

/** The mode in which the filter's printings are meant; undefined without any. */
export const variantModeOf = (filter: CardFilter): PrintingMode | undefined =>
  PRINTING_MODES.find((mode) => VARIANT_ATTRIBUTES[mode] in filter);

/** Asks the same printings for something else. */
export function withPrintingMode(filter: CardFilter, mode: PrintingMode): CardFilter {
  const before = variantModeOf(filter);
  const picked = before ? pickedValues(filter[VARIANT_ATTRIBUTES[before]]) : [];
  const others = withoutAttributes(filter, Object.values(VARIANT_ATTRIBUTES));
  return withPicked(others, VARIANT_ATTRIBUTES[mode], picked);
}

/** Selects only this value of the attribute, or none. */
export function chooseOnly(filter: CardFilter, attribute: string, value: string | undefined): CardFilter {
  const others = withoutAttributes(filter, [attribute]);
  return value === undefined ? others : setFilterSelection(attribute, value, others);
}
