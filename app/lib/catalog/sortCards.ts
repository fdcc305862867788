/** The orders of a card list. What an order compares is worked out once an item, never inside the comparison. */
import { dexPlace, type DexId } from '@app/lib/pokedex/dexIds';
import { raritiesOrder } from './rarity';

export * from './sortOrders';

export interface SortRecord {
  name: string;
  number: string | null;
  productType: number;
  dexIds: readonly DexId[];
  /** The price in US dollars. */
  headline: number | null;
  rarity: string | null;
  setReleaseDate: string | null;
}

/** A price or a score of an item, or null where it has none. */
export type ValueOf = (id: string) => number | null;

const SEALED = 2;

interface Item {
  id: string;
  record: SortRecord;
}

type Compare<Key> = (a: Key, b: Key) => number;
type Sorter = (items: readonly Item[], price?: ValueOf, score?: ValueOf) => string[];

/**
 * Sorts by a key, and by id where keys are the same; the last argument turns the ids round. Most keys are those of many
 * items, so that sorting keys, and then the ids of each, compares far less than sorting items.
 */
function by<Key>(
  items: readonly Item[],
  keyOf: (item: Item, index: number) => Key,
  compare: Compare<Key>,
  idSign: 1 | -1 = 1,
): string[] {
  const groups = new Map<Key, string[]>();
  items.forEach((item, index) => {
    const key = keyOf(item, index);
    const group = groups.get(key);
    if (group) group.push(item.id);
    else groups.set(key, [item.id]);
  });
  const sorted: string[] = [];
  for (const key of [...groups.keys()].sort(compare)) {
    const ids = groups.get(key)!;
    if (ids.length > 1) ids.sort();
    for (const id of idSign === 1 ? ids : ids.reverse()) sorted.push(id);
  }
  return sorted;
}

const ascending: Compare<number> = (a, b) => a - b;
const descending: Compare<number> = (a, b) => b - a;

/** Those without a key come last, whatever the direction. */
const missingLast =
  <Key>(compare: Compare<Key>): Compare<Key | null> =>
  (a, b) =>
    a === null || b === null ? Number(a === null) - Number(b === null) : compare(a, b);

let collator: Intl.Collator | undefined;
/** Letter case and accents don't count. */
const byName: Compare<string> = (a, b) =>
  (collator ??= new Intl.Collator(undefined, { sensitivity: 'base' })).compare(a, b);

/**
 * Each item's place among all names. Comparing texts the way people read them is slow, and most names occur on many
 * cards: each is compared once.
 */
function placesOfNames(items: readonly Item[]): (item: Item) => number {
  const names = [...new Set(items.map(({ record }) => record.name))].sort(byName);
  const places = new Map<string, number>();
  let place = 0;
  for (const [index, name] of names.entries()) {
    if (index > 0 && byName(names[index - 1]!, name) !== 0) place++;
    places.set(name, place);
  }
  return ({ record }) => places.get(record.name)!;
}

/**
 * A printed number as a text that sorts like people read it: by runs of digits, which count by value and stand before
 * other runs.
 */
const sortableNumber = (number: string): string => number.replace(/[0-9]+|[^0-9]+/g, sortableRun);

function sortableRun(run: string): string {
  if (!/^[0-9]/.test(run)) return `\u0002${run.toLowerCase()}\0`;
  // More digits make a larger number, once the leading zeros are gone.
  const digits = run.replace(/^0+/, '');
  return `\u0001${String.fromCharCode(digits.length)}${digits}`;
}

const hasNumber = ({ record }: Item): boolean => record.productType !== SEALED && Boolean(record.number);

const isDigit = (code: number) => code >= 0x30 && code <= 0x39;

function endOfFirstRun(number: string): number {
  const ofDigits = isDigit(number.charCodeAt(0));
  let end = 1;
  while (end < number.length && isDigit(number.charCodeAt(end)) === ofDigits) end++;
  return end;
}

/** The place of each of these parts of numbers among them all. */
function placesOfParts(parts: readonly string[]): number[] {
  const sortable = [...new Set(parts)].map((part) => [part, sortableNumber(part)] as const);
  const ordered = new Map(
    [...new Set(sortable.map(([, text]) => text))].sort().map((text, at) => [text, at]),
  );
  const places = new Map(sortable.map(([part, text]) => [part, ordered.get(text)!]));
  return parts.map((part) => places.get(part)!);
}

/** There are thousands of numbers such as "25/102", but only some hundred beginnings and some hundred ends. */
function placesOfNumbers(items: readonly Item[]): (item: Item, index: number) => number {
  const numbers = items.map(({ record }) => record.number!);
  const cuts = numbers.map(endOfFirstRun);
  const beginnings = placesOfParts(numbers.map((number, index) => number.slice(0, cuts[index])));
  const ends = placesOfParts(numbers.map((number, index) => number.slice(cuts[index])));
  return (_, index) => beginnings[index]! * items.length + ends[index]!;
}

/** Cards without a number and sealed products come last, by name from A to Z in either direction. */
const byNumber =
  (sign: 1 | -1): Sorter =>
  (items) => {
    const numbered = items.filter(hasNumber);
    const others = items.filter((item) => !hasNumber(item));
    return by(numbered, placesOfNumbers(numbered), sign === 1 ? ascending : descending, sign).concat(
      by(others, placesOfNames(others), ascending),
    );
  };

const byRisingNumber = byNumber(1);

const RARITY_RANKS = new Map(raritiesOrder.map((rarity, rank) => [rarity, rank]));
const rankOf = ({ record }: Item): number | null =>
  (record.productType === SEALED ? undefined : RARITY_RANKS.get(record.rarity ?? '')) ?? null;

const dexOf = ({ record }: Item): number | null => dexPlace(record.dexIds);

const dateOf = ({ record }: Item): number => Date.parse(record.setReleaseDate ?? '') || 0;

/** A caller's own prices leave unpriced items last; the catalogue's count them as free. */
const byPrice =
  (compare: Compare<number>, idSign: 1 | -1): Sorter =>
  (items, price) => {
    if (!price) return by(items, ({ record }) => record.headline ?? 0, compare, idSign);
    const isPriced = ({ id }: Item) => price(id) !== null;
    return [
      ...by(items.filter(isPriced), ({ id }) => price(id)!, compare, idSign),
      ...by(
        items.filter((item) => !isPriced(item)),
        () => 0,
        ascending,
      ),
    ];
  };

/** Equal scores stand by card number. Items that nobody has count as the lowest. */
const byScore =
  (compare: Compare<number>): Sorter =>
  (items, _price, score) =>
    byRisingNumber(items)
      .map((id) => ({ id, score: score?.(id) ?? -Infinity }))
      .sort((a, b) => (a.score === b.score ? 0 : compare(a.score, b.score)))
      .map(({ id }) => id);

const SORTERS: Readonly<Partial<Record<string, Sorter>>> = {
  nameasc: (items) => by(items, placesOfNames(items), ascending),
  namedesc: (items) => by(items, placesOfNames(items), descending, -1),
  cardasc: byRisingNumber,
  carddesc: byNumber(-1),
  dexasc: (items) => by(items, dexOf, missingLast(ascending)),
  dexdesc: (items) => by(items, dexOf, missingLast(descending), -1),
  priceasc: byPrice(ascending, 1),
  pricedesc: byPrice(descending, -1),
  rarityasc: (items) => by(items, rankOf, missingLast(ascending)),
  raritydesc: (items) => by(items, rankOf, missingLast(descending), -1),
  dateasc: (items) => by(items, dateOf, ascending),
  datedesc: (items) => by(items, dateOf, descending, -1),
  collecteddesc: byScore(descending),
  collectedasc: byScore(ascending),
  watcheddesc: byScore(descending),
  watchedasc: byScore(ascending),
};

/**
 * The ids in the wanted order. Those without a record follow in the order they came in. Callers give prices where a
 * list has its own, and scores for the orders by what other collectors do.
 */
export function sortCards(
  ids: readonly string[] | null | undefined,
  order: string,
  records: ReadonlyMap<string, SortRecord>,
  price?: ValueOf,
  score?: ValueOf,
): string[] {
  const sorter = Object.hasOwn(SORTERS, order) ? SORTERS[order] : undefined;
  if (!ids || !sorter) return [...(ids ?? [])];
  const items: Item[] = [];
  const unknown: string[] = [];
  for (const id of ids) {
    const record = records.get(id);
    if (record) items.push({ id, record });
    else unknown.push(id);
  }
  return sorter(items, price, score).concat(unknown);
}
