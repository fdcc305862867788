let collator: Intl.Collator | undefined;

type Key = string | number | null | undefined;

const isEmpty = (key: Key) => key === null || key === undefined || key === '';

/**
 * Sorts texts as the device's language orders them, with the numbers in them by their size. Items without a key come
 * last.
 */
export function sortByKey<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  direction: 'asc' | 'desc' = 'asc',
): Item[] {
  collator ??= new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });
  const { compare } = collator;
  const sign = direction === 'asc' ? 1 : -1;
  return items
    .map((item) => ({ item, key: keyOf(item) }))
    .sort(({ key: a }, { key: b }) => {
      if (isEmpty(a) || isEmpty(b)) return Number(isEmpty(a)) - Number(isEmpty(b));
      return sign * (typeof a === 'string' && typeof b === 'string' ? compare(a, b) : Number(a) - Number(b));
    })
    .map(({ item }) => item);
}
