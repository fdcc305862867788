import type { OwnedMap } from '@app/lib/userData/changes';

/** What a filter has to know of the user's own data, by the items' ids. */
export interface FilterMembership {
  owned: ReadonlySet<string>;
  wishlist: ReadonlySet<string>;
  ownsVariant?: (id: string, variant: string) => boolean;
  /** Of the collection list that is filtered; elsewhere a filter by grading has no effect. */
  graded?: ReadonlySet<string>;
  raw?: ReadonlySet<string>;
}

export const EMPTY_MEMBERSHIP: FilterMembership = { owned: new Set(), wishlist: new Set() };

/** From all lists and all watchlists. */
export function buildMembership(
  owned: OwnedMap | null,
  watchlistItems: ReadonlyMap<string, ReadonlyMap<string, unknown>> | null,
): FilterMembership {
  return {
    owned: new Set(owned?.keys()),
    wishlist: new Set([...(watchlistItems?.values() ?? [])].flatMap((items) => [...items.keys()])),
    ownsVariant: (id, variant) => (owned?.get(id)?.variants[variant] ?? 0) > 0,
  };
}

/** Laid over the other, it judges printings by the rows of one list. */
export const listVariantMembership = (
  printings: ReadonlyMap<string, ReadonlySet<string>>,
): Pick<FilterMembership, 'ownsVariant'> => ({
  ownsVariant: (id, variant) => printings.get(id)?.has(variant) === true,
});
