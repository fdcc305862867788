/** Parses the route's parameters. Links come from anywhere, so nothing is taken for granted. */
import type { CatalogSet, ProductType } from '@app/lib/catalog/queries';

export const CARDS = 1;
export const SEALED = 2;

export function resolveSetRouteParam(value: unknown): number | null {
  const id = typeof value === 'string' && /^[0-9]+$/.test(value) ? Number(value) : value;
  return Number.isSafeInteger(id) && (id as number) > 0 ? (id as number) : null;
}

export const toProductType = (value: unknown): ProductType | undefined =>
  value === CARDS || value === SEALED ? value : undefined;

export const hasBothTypes = ({ itemCountCards, itemCountSealed }: CatalogSet): boolean =>
  itemCountCards > 0 && itemCountSealed > 0;

/** The chosen kind of items if the set has any; otherwise its cards, unless it has only sealed products. */
export function shownType(set: CatalogSet | null, chosen: ProductType | undefined): ProductType {
  if (!set) return chosen ?? CARDS;
  if (set.itemCountSealed === 0) return CARDS;
  return chosen ?? (set.itemCountCards > 0 ? CARDS : SEALED);
}
