/** Which card the screen shows, and where that stands in the list it was opened from. */
import type { CatalogItem } from '@app/lib/catalog/queries';
import { toItemId } from '@app/lib/catalog/regions';
import type { CardParams } from '@app/navigation/routes';

type Ids = NonNullable<CardParams['ids']>;

export interface Place {
  /** Null where the route gave no valid id. */
  id: string | null;
  ids?: Ids;
  position: number;
  /** The former card, which stays on the screen until the new one is loaded. */
  held?: CatalogItem;
}

export function toRouteItemId(value: unknown): string | null {
  const id = toItemId(value);
  return id === null ? null : String(id);
}

export const resolveCardRouteItemId = (params: CardParams | undefined): string | null =>
  toRouteItemId(params?.itemId ?? params?.cardId);

// Addresses and kept histories can hold anything.
const routeIdList = (params: CardParams | undefined): Ids | undefined =>
  Array.isArray(params?.ids) ? params.ids : undefined;

export const openedWith = (params: CardParams | undefined): Place => ({
  id: resolveCardRouteItemId(params),
  ids: routeIdList(params),
  position: Number(params?.index) || 0,
});

/** The screen was asked for another card. One of the same list keeps its neighbours. */
export function reopenedWith(place: Place, params: CardParams): Place {
  const next = openedWith(params);
  if (next.ids || !place.ids) return next;
  if (next.id === null) return { ...next, ids: place.ids, position: place.position };
  const position = place.ids.findIndex((id) => toRouteItemId(id) === next.id);
  return position < 0 ? { id: next.id, position: 0 } : { ...next, ids: place.ids, position };
}

export const hasPrevious = ({ ids, position }: Place): boolean => Boolean(ids?.length) && position !== 0;
export const hasNext = ({ ids, position }: Place): boolean =>
  ids !== undefined && ids.length > 0 && position !== ids.length - 1;

export function stepped(place: Place, by: 1 | -1, held: CatalogItem | undefined): Place {
  const position = place.position + by;
  const target = place.ids?.[position];
  return target == null ? place : { id: toRouteItemId(target), ids: place.ids, position, held };
}

export const neighbourIds = (ids: Ids, position: number, radius = 3): Ids =>
  ids.slice(Math.max(0, position - radius), position + radius + 1);
