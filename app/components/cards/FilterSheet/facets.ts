/** Counts the items of a list by each of their values, for the options of the filter sheet. */
import { NOT_SET, type FilterMembership, type ListKeys } from '@app/lib/cardFilter';
import { isEnergyType, TCG_ENERGY_TYPES } from '@app/lib/cardFilter/selection';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { raritiesOrder } from '@app/lib/catalog/rarity';
import { CATEGORY_REGION, isSealed, REGIONS, type Region } from '@app/lib/catalog/regions';
import { sortVariantCodes } from '@app/lib/catalog/variantTypes';

/** A value and how many items have it. */
export type Pair<Value extends string = string> = readonly [value: Value, count: number];

/**
 * For one printing, owned and missing add up to printed.
 */
interface PrintingCount {
  code: string;
  printed: number;
  owned: number;
  missing: number;
}

/**
 * A side that no item is on is absent, not 0.
 */
type Sides<Side extends string> = Partial<Record<Side, number>>;

/** A facet that is left out couldn't narrow the list. */
export interface FilterFacets {
  types?: readonly Pair[];
  supertype?: readonly Pair[];
  subtypes?: readonly Pair[];
  rarity?: readonly Pair[];
  sealedType?: readonly Pair[];
  productType?: readonly Pair<'card' | 'sealed'>[];
  region?: readonly Pair<Region>[];
  collection?: Sides<'in' | 'out'>;
  wishlist?: Sides<'in' | 'out'>;
  variants?: readonly PrintingCount[];
  /**
   * Both numbers are present, 0 included, whenever the facet is. A sealed item can count as graded
   * but not as raw, because raw is looked up in countCard.
   */
  grading?: Record<'graded' | 'raw', number>;
}

/**
 * Counts values in a Map, which keeps them in the order of their first add. The getters rely on
 * that order for ties and for values.
 */
class Tally<Value extends string = string> {
  readonly #counts = new Map<Value, number>();

  add(value: Value) {
    this.#counts.set(value, this.of(value) + 1);
  }

  of(value: Value): number {
    return this.#counts.get(value) ?? 0;
  }

  get size() {
    return this.#counts.size;
  }

  get values(): Value[] {
    return [...this.#counts.keys()];
  }

  /** The most frequent first; equal ones as they came. */
  get pairs(): Pair<Value>[] {
    // The spread makes a new array, so a caller may sort the result again without touching the
    // tally.
    return [...this.#counts].sort(([, one], [, other]) => other - one);
  }

  in(order: readonly Value[]): Pair<Value>[] {
    // Follows the given order instead of the counts. Values with no count are left out, and so are
    // counted values that the order lacks.
    return order.filter((value) => this.#counts.has(value)).map((value) => [value, this.of(value)]);
  }

  get sides(): Sides<Value> {
    return Object.fromEntries(this.#counts) as Sides<Value>;
  }
}

const rankOf = new Map(raritiesOrder.map((name, rank) => [name, rank]));
/**
 * Names without a rank share the one after the last, so a stable sort leaves them behind the
 * ranked ones in the order they had.
 */
const rarityRank = ([name]: Pair) => rankOf.get(name) ?? raritiesOrder.length;

/**
 * Goes over the ids once to fill the tallies, then turns them into facets. An id that is listed
 * twice counts twice.
 */
export function getFilterItems(
  ids: readonly string[],
  keys: ListKeys,
  { owned, wishlist, ownsVariant, graded, raw }: FilterMembership,
): FilterFacets {
  const regions = new Tally<Region>();
  const products = new Tally<'card' | 'sealed'>();
  const sealedTypes = new Tally();
  const types = new Tally();
  const subtypes = new Tally();
  const supertypes = new Tally();
  const rarities = new Tally();
  const collection = new Tally<'in' | 'out'>();
  const watched = new Tally<'in' | 'out'>();
  const grading = new Tally<'graded' | 'raw'>();
  const printed = new Tally();
  const ownedPrintings = new Tally();

  // The part that sealed items skip: their types, subtypes, supertype, rarity and printings are
  // not counted.
  function countCard(id: string, key: CatalogListKey) {
    products.add('card');
    for (const type of key.types) if (isEnergyType(type.trim())) types.add(type.trim());
    // A card adds to each of its subtypes, so these counts can sum to more than the number of
    // cards. One without subtypes counts once as not set.
    for (const subtype of key.subtypes.length ? key.subtypes : [NOT_SET]) subtypes.add(subtype.trim());
    for (const code of key.variants) {
      printed.add(code);
      if (ownsVariant?.(id, code)) ownedPrintings.add(code);
    }
    // Here and for the rarity an empty string counts as not set too, which ?? would let through.
    supertypes.add(key.supertype || NOT_SET);
    rarities.add(key.rarity || NOT_SET);
    if (raw?.has(id)) grading.add('raw');
  }

  for (const id of ids) {
    const key = keys.get(id);
    // Ids without a key count nowhere, not even as outside the collection.
    if (!key) continue;
    regions.add(CATEGORY_REGION[key.categoryId]);
    if (isSealed(key)) {
      products.add('sealed');
      sealedTypes.add(key.sealedType ?? NOT_SET);
    } else countCard(id, key);
    collection.add(owned.has(id) ? 'in' : 'out');
    watched.add(wishlist.has(id) ? 'in' : 'out');
    if (graded?.has(id)) grading.add('graded');
  }

  const facets: FilterFacets = {};
  if (types.size) facets.types = types.in(TCG_ENERGY_TYPES);
  if (supertypes.size) facets.supertype = supertypes.pairs;
  if (subtypes.size) facets.subtypes = subtypes.pairs;
  // Sorted by count first and then by rank. The second sort is stable, so names of equal rank stay
  // with the most frequent first: two unranked ones with 2 and 5 items come as 5, 2.
  if (rarities.size) facets.rarity = rarities.pairs.sort((a, b) => rarityRank(a) - rarityRank(b));
  if (sealedTypes.size) facets.sealedType = sealedTypes.pairs;
  // With a single kind the choice would keep the whole list, so it takes two. The same goes for
  // regions and printings.
  if (products.size > 1) facets.productType = products.in(['card', 'sealed']);
  if (regions.size > 1) facets.region = regions.in(REGIONS);
  if (collection.size) facets.collection = collection.sides;
  if (watched.size) facets.wishlist = watched.sides;
  if (printed.size > 1)
    facets.variants = sortVariantCodes(printed.values).map((code) => ({
      code,
      printed: printed.of(code),
      owned: ownedPrintings.of(code),
      missing: printed.of(code) - ownedPrintings.of(code),
    }));
  // Needs both sets. With one of them absent its 0 would look like a real count.
  if (graded && raw) facets.grading = { graded: grading.of('graded'), raw: grading.of('raw') };
  return facets;
}
