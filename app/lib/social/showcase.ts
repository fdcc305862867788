/** The cards that the user shows on their profile: at most six of what they have in public lists. */
import { useCallback, useMemo } from 'react';
import { withoutMarks } from '@app/lib/catalog/search/text';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { useItemsRows, useListIndex, type IndexedList } from '@app/lib/userData/hooks';
import type { CardCounts } from '@app/lib/userData/records';
import type { ShowcaseItem } from '@app/services/social';
import { getOwnSocial, setOwnShowcase } from './ownSocial';

export const SHOWCASE_MAX = 6;

export const isSameCard = (a: ShowcaseItem, b: ShowcaseItem): boolean =>
  a.itemId === b.itemId && a.variant === b.variant;

/** Whether others can see the list. One that the backend hasn't confirmed yet has a negative id and can't be seen. */
export const isPublicList = (list: IndexedList | undefined): boolean =>
  list !== undefined && Number(list.id) > 0 && !list.isPrivate;

/** Which of the cards are still in a public list. */
export function useHeldShowcase(items: readonly ShowcaseItem[]): {
  held: readonly ShowcaseItem[];
  isHeld: (item: ShowcaseItem) => boolean;
} {
  const { byId } = useListIndex();
  const rows = useItemsRows(useMemo(() => [...new Set(items.map(({ itemId }) => String(itemId)))], [items]));
  const isHeld = useCallback(
    ({ itemId, variant }: ShowcaseItem) =>
      (rows.get(String(itemId)) ?? []).some(
        (row) => isPublicList(byId.get(row.listId)) && row.quantity > 0 && row.variant === (variant ?? ''),
      ),
    [byId, rows],
  );
  return { held: useMemo(() => items.filter(isHeld), [items, isHeld]), isHeld };
}

/** Saves the showcase optimistically, and rolls back to what the backend has when it refuses. Never fails. */
export async function saveShowcase(showcase: readonly ShowcaseItem[]): Promise<void> {
  const stored = getOwnSocial()?.showcase;
  const isSame =
    stored?.length === showcase.length && stored.every((item, place) => isSameCard(item, showcase[place]!));
  if (stored && !isSame) await setOwnShowcase(showcase);
}

/** A printing of a card that could be shown. */
export interface ShowcaseCell {
  itemId: number;
  /** As the user's copies have it: perhaps none. */
  variant: VariantCode;
  /** The card is there in several printings. */
  showVariant: boolean;
}

export function showcaseCells(cards: CardCounts): ShowcaseCell[] {
  const ids = [...cards.keys()].sort((a, b) => Number(a) - Number(b));
  return ids.flatMap((itemId) => {
    const printings = Object.entries(cards.get(itemId)!).filter(([, quantity]) => quantity > 0);
    return printings.map(([variant]) => ({
      itemId: Number(itemId),
      variant,
      showVariant: printings.length > 1 && variant !== '',
    }));
  });
}

/**
 * Finds cells by a part of the card's name or the beginning of its number. Cards that the catalogue doesn't know can't
 * be chosen.
 */
export function filterShowcaseCells(
  cells: readonly ShowcaseCell[],
  items: ReadonlyMap<string, CatalogItem>,
  query: string,
): ShowcaseCell[] {
  const wanted = withoutMarks(query.trim());
  return cells.filter(({ itemId }) => {
    const item = items.get(String(itemId));
    if (!item) return false;
    const { name, nameLocal, number } = item;
    return (
      withoutMarks(name).includes(wanted) ||
      withoutMarks(nameLocal ?? '').includes(wanted) ||
      withoutMarks(number ?? '').startsWith(wanted)
    );
  });
}
