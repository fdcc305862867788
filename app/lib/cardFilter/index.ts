/**
 * Narrows a list of cards to those that a filter lets through. A card has to pass every group of the filter, and any
 * one of the values chosen in it. Group names and values are stored with the app's state: they can't be renamed.
 */
import { CATEGORY_REGION, isSealed } from '@app/lib/catalog/regions';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { rarityBucketIdOf } from '@app/lib/catalog/rarity';
import { readValueRange, VALUE_GROUP } from '@app/lib/cardFilter/valueRange';
import type { CardFilter } from '@app/store/slices/list';
import { EMPTY_MEMBERSHIP, type FilterMembership } from './membership';

export type { CardFilter };
export {
  buildMembership,
  EMPTY_MEMBERSHIP,
  listVariantMembership,
  type FilterMembership,
} from './membership';

export type ListKeys = ReadonlyMap<string, CatalogListKey>;

/** A price in US dollars in place of the catalogue's. */
export type PriceOf = (id: string, key: CatalogListKey) => number | null;

/** Chosen for cards that lack the attribute. */
export const NOT_SET = 'Not Set';
/** Chosen for rarities that belong to no known bucket. */
export const UNKNOWN_RARITY = '__unknown__';

/** The printings chosen in the sheet restrict what is printed, what the user owns, or what they still lack. */
export const VARIANT_ATTRIBUTES = {
  printed: 'variant',
  owned: 'variantOwned',
  missing: 'variantMissing',
} as const;

type Chosen = ReadonlySet<string>;
type Test = (key: CatalogListKey, id: string) => boolean;

interface Facts {
  membership: FilterMembership;
  price?: PriceOf;
  filter: CardFilter;
}

const anyOf = (chosen: Chosen, values: readonly string[]) =>
  values.length ? values.some((value) => chosen.has(value.trim())) : chosen.has(NOT_SET);

/** Filters by membership: "in" lets only members through and "out" only the others. */
const inOrOut =
  (chosen: Chosen, members: ReadonlySet<string>): Test =>
  (_, id) =>
    members.has(id) ? !chosen.has('out') : !chosen.has('in');

/** Groups that only cards can pass. */
const OF_CARDS: Readonly<Partial<Record<string, (chosen: Chosen, facts: Facts) => Test>>> = {
  supertype: (chosen) => (key) => chosen.has(key.supertype || NOT_SET),
  rarity: (chosen) => {
    const unknown = chosen.has(UNKNOWN_RARITY);
    return ({ rarity }) => chosen.has(rarity || NOT_SET) || (unknown && rarityBucketIdOf(rarity) === null);
  },
  types: (chosen) => (key) => anyOf(chosen, key.types),
  subtypes: (chosen) => (key) => anyOf(chosen, key.subtypes),
  variant: (chosen) => (key) => key.variants.some((code) => chosen.has(code)),
  variantOwned:
    (chosen, { membership }) =>
    (key, id) =>
      key.variants.some((code) => chosen.has(code) && membership.ownsVariant?.(id, code) === true),
  variantMissing:
    (chosen, { membership }) =>
    (key, id) =>
      key.variants.some((code) => chosen.has(code) && membership.ownsVariant?.(id, code) !== true),
};

const OF_ALL: Readonly<Partial<Record<string, (chosen: Chosen, facts: Facts) => Test | undefined>>> = {
  productType: (chosen) => (key) => chosen.has(isSealed(key) ? 'sealed' : 'card'),
  region: (chosen) => (key) => chosen.has(CATEGORY_REGION[key.categoryId]),
  sealedType: (chosen) => (key) => isSealed(key) && chosen.has(key.sealedType ?? NOT_SET),
  collection: (chosen, { membership }) => inOrOut(chosen, membership.owned),
  wishlist: (chosen, { membership }) => inOrOut(chosen, membership.wishlist),
  grading: (chosen, { membership: { graded, raw } }) => {
    if (!graded || !raw || chosen.has('graded') === chosen.has('raw')) return undefined;
    return chosen.has('graded') ? (_, id) => graded.has(id) : (key, id) => !isSealed(key) && raw.has(id);
  },
  [VALUE_GROUP]: (_, { filter, price }) => {
    const range = readValueRange(filter);
    if (!range) return undefined;
    const { min = -Infinity, max = Infinity } = range;
    return (key, id) => {
      const amount = price ? price(id, key) : key.headline;
      // Amounts may have gone through another currency and back.
      return Number.isFinite(amount) && amount! >= min - 1e-6 && amount! <= max + 1e-6;
    };
  },
};

function testsOf(facts: Facts): Test[] {
  const tests: Test[] = [];
  for (const [group, values] of Object.entries(facts.filter)) {
    const chosen = new Set(Object.keys(values).filter((value) => values[value]));
    const ofCards = Object.hasOwn(OF_CARDS, group) && OF_CARDS[group]!(chosen, facts);
    const ofAll = Object.hasOwn(OF_ALL, group) && OF_ALL[group]!(chosen, facts);
    if (ofCards) tests.push((key, id) => !isSealed(key) && ofCards(key, id));
    if (ofAll) tests.push(ofAll);
  }
  return tests;
}

/** The ids that pass, in their order; the very same list when the filter is empty. Ids without a key never pass. */
export function filterApply(
  ids: readonly string[],
  filter: CardFilter,
  keys: ListKeys,
  membership: FilterMembership = EMPTY_MEMBERSHIP,
  price?: PriceOf,
): readonly string[] {
  if (!Object.keys(filter).length) return ids;
  const tests = testsOf({ membership, price, filter });
  return ids.filter((id) => {
    const key = keys.get(id);
    return key !== undefined && tests.every((test) => test(key, id));
  });
}
