import type { OwnedMap } from '@app/lib/userData/changes';

/** The user's own items, by their ids, as far as a filter needs them. */
export interface FilterMembership {
  owned: ReadonlySet<string>;
  wishlist: ReadonlySet<string>;
  ownsVariant?: (id: string, variant: string) => boolean;
  /** The graded and the raw items of the list that is filtered. Elsewhere a filter by grading has no effect. */
  graded?: ReadonlySet<string>;
  raw?: ReadonlySet<string>;
}

export const EMPTY_MEMBERSHIP: FilterMembership = { owned: new Set(), wishlist: new Set() };

/** The membership in any list and any watchlist. */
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

/** Merged over the general membership, it judges printings by the rows of one list. */
export const listVariantMembership = (
  printings: ReadonlyMap<string, ReadonlySet<string>>,
): Pick<FilterMembership, 'ownsVariant'> => ({
  ownsVariant: (id, variant) => printings.get(id)?.has(variant) === true,
});
