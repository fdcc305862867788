/** Up to this many, inserting each item in its place is faster than sorting all. */
const FEW = 32;

/** The first `count` items in sorted order. Equal items keep the order they came in. */
export function firstOf<Item>(
  items: readonly Item[],
  count: number,
  compare: (a: Item, b: Item) => number,
): Item[] {
  if (count > FEW) return items.toSorted(compare).slice(0, count);
  const first: Item[] = [];
  for (const item of items) {
    let place = first.length;
    while (place > 0 && compare(item, first[place - 1]!) < 0) place--;
    if (place >= count) continue;
    first.splice(place, 0, item);
    if (first.length > count) first.pop();
  }
  return first;
}
