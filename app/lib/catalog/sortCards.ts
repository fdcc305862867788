/** The orders of a card list. What an order compares is worked out once an item, never inside the comparison. */
import { dexPlace, type DexId } from '@app/lib/pokedex/dexIds';
import { raritiesOrder } from './rarity';
import { isSealed } from './regions';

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
type ValueOf = (id: string) => number | null;

interface Item {
  id: string;
  record: SortRecord;
}

type Records = ReadonlyMap<string, SortRecord>;
type Sorter = (items: readonly Item[], records: Records, price?: ValueOf, score?: ValueOf) => string[];
/** Rising or falling. */
type Sign = 1 | -1;

/**
 * Sorts by a number, and by id where numbers are the same. Items without one come last, whatever the direction. Most numbers
 * are those of a whole run of items, so that sorting them, and then the ids of each run, compares far less.
 */
function by(items: readonly Item[], keyOf: (item: Item) => number | null, sign: Sign): string[] {
  const runs = new Map<number, { length: number; end: number }>();
  const ofItems = items.map((item) => {
    const key = sign * (keyOf(item) ?? sign * Infinity);
    let run = runs.get(key);
    if (!run) runs.set(key, (run = { length: 0, end: 0 }));
    run.length++;
    return run;
  });
  let start = 0;
  for (const key of new Float64Array([...runs.keys()]).sort()) {
    const run = runs.get(key)!;
    run.end = start;
    start += run.length;
  }
  const sorted = items.map(({ id }) => id);
  items.forEach(({ id }, index) => (sorted[ofItems[index]!.end++] = id));
  for (const { length, end } of runs.values()) sortRun(sorted, end - length, end, sign);
  return sorted;
}

/** Most runs are so short that beginning a real sort would take longer than moving each id to its place. */
const SHORT_RUN = 12;

function sortRun(ids: string[], start: number, end: number, sign: Sign): void {
  if (end - start > SHORT_RUN) {
    const run = ids.slice(start, end).sort();
    run.forEach((id, place) => (ids[sign === 1 ? start + place : end - 1 - place] = id));
    return;
  }
  for (let next = start + 1; next < end; next++) {
    const id = ids[next]!;
    let place = next;
    for (; place > start && ids[place - 1]! > id === (sign === 1); place--) ids[place] = ids[place - 1]!;
    ids[place] = id;
  }
}

type Compare = (a: string, b: string) => number;

type Places = ReadonlyMap<string, number>;

/** Each text's place among them all. Comparing texts the way people read them is slow, and most occur on many cards. */
function placesOf(texts: Iterable<string>, compare: Compare): Places {
  // The plain order is nearly right, and leaves few comparisons to be made.
  const ordered = [...new Set(texts)].sort().sort(compare);
  const places = new Map<string, number>();
  let place = 0;
  ordered.forEach((text, index) => {
    if (index > 0 && compare(ordered[index - 1]!, text) !== 0) place++;
    places.set(text, place);
  });
  return places;
}

/**
 * Caches a result by the list's records: a list is sorted anew with every change of its filter, while its records stay
 * the same.
 */
function oncePerList(work: (records: SortRecord[]) => Places): (records: Records) => Places {
  const known = new WeakMap<Records, Places>();
  return (records) => {
    let places = known.get(records);
    if (!places) known.set(records, (places = work([...records.values()])));
    return places;
  };
}

let collator: Intl.Collator | undefined;
/** Letter case and accents don't count. */
const compareNames: Compare = (a, b) =>
  (collator ??= new Intl.Collator(undefined, { sensitivity: 'base' })).compare(a, b);

const placesOfNames = oncePerList((records) =>
  placesOf(
    records.map(({ name }) => name),
    compareNames,
  ),
);

function byName(items: readonly Item[], records: Records, sign: Sign): string[] {
  if (items.length === 0) return [];
  const places = placesOfNames(records);
  return by(items, ({ record }) => places.get(record.name)!, sign);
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

const hasNumber = ({ record }: Item): boolean => !isSealed(record) && Boolean(record.number);

const isDigit = (code: number) => code >= 0x30 && code <= 0x39;

function endOfFirstRun(number: string): number {
  const ofDigits = isDigit(number.charCodeAt(0));
  let end = 1;
  while (end < number.length && isDigit(number.charCodeAt(end)) === ofDigits) end++;
  return end;
}

/** There are thousands of numbers such as "25/102", but only some hundred beginnings and some hundred ends. */
const placesOfNumbers = oncePerList((records) => {
  const known = new Map<string, string>();
  const sortable = (part: string) => known.get(part) ?? known.set(part, sortableNumber(part)).get(part)!;
  const compare: Compare = (a, b) => (sortable(a) < sortable(b) ? -1 : Number(sortable(a) > sortable(b)));

  const numbers = [...new Set(records.map(({ number }) => number ?? ''))].filter(Boolean);
  const beginnings = numbers.map((number) => number.slice(0, endOfFirstRun(number)));
  const ends = numbers.map((number, index) => number.slice(beginnings[index]!.length));
  const [first, second] = [placesOf(beginnings, compare), placesOf(ends, compare)];
  const places = new Map<string, number>();
  numbers.forEach((number, index) =>
    places.set(number, first.get(beginnings[index]!)! * second.size + second.get(ends[index]!)!),
  );
  return places;
});

/** Cards without a number and sealed products come last, by name from A to Z in either direction. */
const byNumber =
  (sign: Sign): Sorter =>
  (items, records) => {
    const places = placesOfNumbers(records);
    const numbered = items.filter(hasNumber);
    const others = items.filter((item) => !hasNumber(item));
    return by(numbered, ({ record }) => places.get(record.number!)!, sign).concat(byName(others, records, 1));
  };

const byRisingNumber = byNumber(1);

const RARITY_RANKS = new Map(raritiesOrder.map((rarity, rank) => [rarity, rank]));
const rankOf = ({ record }: Item): number | null =>
  (isSealed(record) ? undefined : RARITY_RANKS.get(record.rarity ?? '')) ?? null;

/** A cache with one entry for each species and form. */
const dexPlaces = new Map<DexId | undefined, number | null>();

function dexOf({ record: { dexIds } }: Item): number | null {
  if (!dexPlaces.has(dexIds[0])) dexPlaces.set(dexIds[0], dexPlace(dexIds));
  return dexPlaces.get(dexIds[0]) ?? null;
}

const dateOf = ({ record }: Item): number => Date.parse(record.setReleaseDate ?? '') || 0;

/** A caller's own prices leave unpriced items last; the catalogue's count them as free. */
const byPrice =
  (sign: Sign): Sorter =>
  (items, _records, price) => {
    if (!price) return by(items, ({ record }) => record.headline ?? 0, sign);
    const unpriced = items.filter(({ id }) => price(id) === null);
    const priced = items.filter(({ id }) => price(id) !== null);
    return by(priced, ({ id }) => price(id), sign).concat(by(unpriced, () => 0, 1));
  };

/** Equal scores stand by card number. Items that nobody has count as the lowest. */
const byScore =
  (sign: Sign): Sorter =>
  (items, records, _price, score) =>
    byRisingNumber(items, records)
      .map((id) => ({ id, score: score?.(id) ?? -Infinity }))
      .sort((a, b) => (a.score === b.score ? 0 : sign * (a.score - b.score)))
      .map(({ id }) => id);

const SORTERS: Readonly<Partial<Record<string, Sorter>>> = {
  nameasc: (items, records) => byName(items, records, 1),
  namedesc: (items, records) => byName(items, records, -1),
  cardasc: byRisingNumber,
  carddesc: byNumber(-1),
  dexasc: (items) => by(items, dexOf, 1),
  dexdesc: (items) => by(items, dexOf, -1),
  priceasc: byPrice(1),
  pricedesc: byPrice(-1),
  rarityasc: (items) => by(items, rankOf, 1),
  raritydesc: (items) => by(items, rankOf, -1),
  dateasc: (items) => by(items, dateOf, 1),
  datedesc: (items) => by(items, dateOf, -1),
  collecteddesc: byScore(-1),
  collectedasc: byScore(1),
  watcheddesc: byScore(-1),
  watchedasc: byScore(1),
};

/**
 * The ids in the wanted order. Those without a record follow in the order they came in. Callers give prices where a
 * list has its own, and scores for the orders by what other collectors do.
 */
export function sortCards(
  ids: readonly string[] | null | undefined,
  order: string,
  records: Records,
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
  return sorter(items, records, price, score).concat(unknown);
}
