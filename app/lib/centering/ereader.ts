/**
 * Some cards are printed with wide left and bottom borders and narrow top and right ones. They are judged by what
 * belongs together: left against bottom, and top against right.
 */
import type { CatalogItem } from '@app/lib/catalog/queries';
import { midWidth, missingMap, SIDES, type CardLayout, type FaceFlags, type LineSet } from './geometry';

const CARDS = new Set(['714386', '716979']);
const SETS = new Set([
  1375, 1372, 1397, 23730, 23731, 23732, 23733, 23734, 24141, 24143, 24150, 24156, 24167, 24180,
]);

export type Lookup = (id: string) => CatalogItem | undefined;

export function isEreaderCard(id: string | null | undefined, lookup: Lookup): boolean {
  if (!id) return false;
  const item = CARDS.has(id) ? undefined : lookup(id);
  return CARDS.has(id) || (item !== undefined && SETS.has(Number(item.setId)));
}

/** Every card that it may be must be of that kind. Nothing turns a face back to the standard layout. */
export const layoutForMatch = (
  layout: CardLayout,
  matchId: string | null | undefined,
  lookup: Lookup,
  candidates: readonly string[] = [],
): CardLayout =>
  isEreaderCard(matchId, lookup) && candidates.every((id) => isEreaderCard(id, lookup)) ? 'ereader' : layout;

const share = (one: number, other: number) => (100 * one) / (one + other);
const isEven = (one: number, other: number) => Math.max(share(one, other), share(other, one)) <= 60;

/** Whether the measured borders have that shape, so that the other layout is offered for any card. */
export function offersEreader(lines: LineSet, flags: FaceFlags): boolean {
  const missing = missingMap(flags);
  if (SIDES.some((side) => missing[side])) return false;
  const [top, right, bottom, left] = SIDES.map((side) => midWidth(lines, side)) as [
    number,
    number,
    number,
    number,
  ];
  if (!(Math.min(top, right, bottom, left) > 0)) return false;
  if (left + right < 6.5 || top + bottom < 6) return false;
  return share(left, right) >= 65 && share(bottom, top) >= 65 && isEven(left, bottom) && isEven(top, right);
}
