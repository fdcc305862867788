/** Which sets a user can browse, under which series, in which order, and which of them a typed query finds. */
import type { SetSortOrder } from '@app/store/slices/list';
import { OTHER_SERIES_ID, OTHER_SERIES_ROW_ID, SERIES_TRAILING_ORDER } from '../categories';
import { resolveStoredImageUrl } from '../images';
import type { CatalogSet } from '../queries';
import type { CategoryId } from '../regions';

/** A series as the user sees it. */
export interface SeriesGroup {
  id: number;
  name: string;
  logo: string | null;
  sets: readonly CatalogSet[];
}

/** The name of the group of sets without a series, where the catalogue has no row of its own for them. */
export const OTHER_SERIES_NAME = 'Other';

const isSeries = (set: CatalogSet) => set.setType === 'series';

export const isBrowsableSet = (set: CatalogSet): boolean =>
  set.active && !isSeries(set) && set.itemCountCards + set.itemCountSealed > 0;

export const isOrphanSet = (set: CatalogSet, seriesIds: { has(id: number): boolean }): boolean =>
  set.seriesId === null || !seriesIds.has(set.seriesId);

const isOtherSeries = ({ id, categoryId }: CatalogSet) => id === OTHER_SERIES_ROW_ID[categoryId];

export const isMiscSeries = (series: CatalogSet): boolean =>
  SERIES_TRAILING_ORDER[series.categoryId].includes(series.name) || isOtherSeries(series);

/** In milliseconds; 0 where there is no date to read. */
export const setDateValue = (releaseDate: string | null | undefined): number =>
  Date.parse(releaseDate ?? '') || 0;

type Order<Row> = (one: Row, other: Row) => number;

let collator: Intl.Collator | undefined;
const byName: Order<{ name: string }> = (one, other) =>
  (collator ??= new Intl.Collator(undefined, { sensitivity: 'base', numeric: true })).compare(
    one.name,
    other.name,
  );
const byId: Order<{ id: number }> = (one, other) => one.id - other.id;
const byDate: Order<CatalogSet> = (one, other) =>
  setDateValue(one.releaseDate) - setDateValue(other.releaseDate);
const byCards: Order<CatalogSet> = (one, other) => one.itemCountCards - other.itemCountCards;

const reversed =
  <Row>(order: Order<Row>): Order<Row> =>
  (one, other) =>
    order(other, one);

/** Combines orders: each one decides where those before it see no difference. */
const inOrder =
  <Row>(...orders: Order<Row>[]): Order<Row> =>
  (one, other) => {
    for (const order of orders) {
      const difference = order(one, other);
      if (difference !== 0) return difference;
    }
    return 0;
  };

const newestFirst = inOrder<CatalogSet>(reversed(byDate), byName, byId);

const FLAT_ORDERS: Readonly<Partial<Record<SetSortOrder, Order<CatalogSet>>>> = {
  nameasc: inOrder<CatalogSet>(byName, byId),
  namedesc: reversed(inOrder<CatalogSet>(byName, byId)),
  cardtotalasc: inOrder<CatalogSet>(byCards, byName, byId),
  cardtotaldesc: inOrder<CatalogSet>(reversed(byCards), byName, byId),
  dateasc: inOrder<CatalogSet>(byDate, byName, byId),
};

export const sortSetsFlat = (sets: readonly CatalogSet[], order: SetSortOrder): CatalogSet[] =>
  sets.filter(isBrowsableSet).sort(FLAT_ORDERS[order] ?? newestFirst);

/** The beginning of a code, or the beginnings of words of a name in any order. Nothing typed finds nothing. */
export function searchSets(sets: readonly CatalogSet[], query: string): CatalogSet[] {
  const wanted = query.toLowerCase().trim();
  if (!wanted) return [];
  const words = wanted.split(/\s+/);
  const begins = (text: string | null) => (text ?? '').toLowerCase().startsWith(wanted);
  const isNamed = ({ name }: CatalogSet) => {
    const parts = name.toLowerCase().split(/[\s:–—-]+/);
    return words.every((word) => parts.some((part) => part.startsWith(word)));
  };
  return sets
    .filter((set) => isBrowsableSet(set) && (begins(set.code) || begins(set.abbreviation) || isNamed(set)))
    .sort(newestFirst);
}

export function groupSets(sets: readonly CatalogSet[], category: CategoryId): SeriesGroup[] {
  const series = new Map(sets.filter(isSeries).map((row) => [row.id, row]));
  const otherRow = series.get(OTHER_SERIES_ROW_ID[category] ?? OTHER_SERIES_ID);
  const orphanage = otherRow?.categoryId === category ? otherRow.id : OTHER_SERIES_ID;

  const members = new Map<number, CatalogSet[]>();
  for (const set of sets.filter(isBrowsableSet)) {
    const id = isOrphanSet(set, series) ? orphanage : set.seriesId!;
    const group = members.get(id);
    if (group) group.push(set);
    else members.set(id, [set]);
  }

  return [...members]
    .map(([id, group]) => describe(id, series.get(id), group, category))
    .sort(inDisplayOrder)
    .map(({ id, name, logo, sets }) => ({ id, name, logo, sets }));
}

interface DatedGroup extends SeriesGroup {
  date: number;
  /** The series' place among those at the end of the list; null for the ordinary ones before them. */
  rank: number | null;
}

const isPromo = (set: CatalogSet) => set.setType === 'promo';
const promosLast: Order<CatalogSet> = (one, other) => Number(isPromo(one)) - Number(isPromo(other));

function describe(
  id: number,
  row: CatalogSet | undefined,
  sets: CatalogSet[],
  category: CategoryId,
): DatedGroup {
  return {
    id,
    name: row?.name ?? OTHER_SERIES_NAME,
    logo: resolveStoredImageUrl(row?.logo),
    sets: sets.sort(inOrder(promosLast, newestFirst)),
    date:
      setDateValue(row?.releaseDate) || Math.max(...sets.map(({ releaseDate }) => setDateValue(releaseDate))),
    rank: trailingRank(row, category),
  };
}

function trailingRank(row: CatalogSet | undefined, category: CategoryId): number | null {
  const trailing = SERIES_TRAILING_ORDER[category];
  const placeOf = (name: string) => (trailing.includes(name) ? trailing.indexOf(name) : trailing.length);
  // Sets without any series follow the series that is called so.
  if (!row) return trailing.includes(OTHER_SERIES_NAME) ? placeOf(OTHER_SERIES_NAME) + 0.5 : trailing.length;
  if (!isMiscSeries(row)) return null;
  return placeOf(isOtherSeries(row) ? OTHER_SERIES_NAME : row.name);
}

const inDisplayOrder: Order<DatedGroup> = (one, other) => {
  if (one.rank !== null || other.rank !== null) return (one.rank ?? -1) - (other.rank ?? -1);
  return other.date - one.date || byName(one, other) || byId(one, other);
};
