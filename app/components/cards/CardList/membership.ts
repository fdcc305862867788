/*
 * Gathers what a card filter may ask about the user's copies and watchlist, once as a hook and
 * once as a plain read of the current state. Both begin with the answers for everything the user
 * has and spread those of one collection list over them, so where both hold the same key, the
 * list's answer wins.
 */
import { useMemo } from 'react';
import {
  buildMembership,
  listVariantMembership,
  VARIANT_ATTRIBUTES,
  type CardFilter,
  type FilterMembership,
} from '@app/lib/cardFilter';
import { getOwnedMap } from '@app/lib/userData/changes';
import { useListGradeSets, useListVariantSets, useMembershipInputs } from '@app/lib/userData/hooks';
import { getListGradeSets, getListVariantSets, getWatchlistItems } from '@app/lib/userData/reads';

/** Answers a filter's questions about the user's data. It renders only for changes that matter to the filter. */
export function useMembership(filter: CardFilter, listId: string | undefined): FilterMembership {
  const byVariant = VARIANT_ATTRIBUTES.owned in filter || VARIANT_ATTRIBUTES.missing in filter;
  // An `owned` or `missing` filter needs the whole collection only without a list: with a `listId`
  // this stays false and `printings` is true instead, unless `collection` or `wishlist` is set
  // too.
  const ofAll = 'collection' in filter || 'wishlist' in filter || (byVariant && !listId);
  const grades = listId !== undefined && 'grading' in filter;
  const printings = listId !== undefined && byVariant;

  const { owned, watchlistItems } = useMembershipInputs(ofAll);
  const gradeSets = useListGradeSets(listId, grades);
  const variantSets = useListVariantSets(listId, printings);
  return useMemo(
    () => ({
      ...buildMembership(owned, watchlistItems),
      ...(grades && gradeSets),
      ...(printings && listVariantMembership(variantSets)),
    }),
    [owned, watchlistItems, grades, gradeSets, printings, variantSets],
  );
}

/** Everything that any filter may ask, as it is at this moment. */
export const readMembership = (listId: string | undefined): FilterMembership => ({
  ...buildMembership(getOwnedMap(), getWatchlistItems()),
  ...(listId && getListGradeSets(listId)),
  ...(listId && listVariantMembership(getListVariantSets(listId))),
});
