/** Which cards the scanner may recognise: all of a category, or those of the set or series that the user chose. */
import { isMiscSeries, isOrphanSet } from '../browsing/setBrowsing';
import { OTHER_SERIES_ID, OTHER_SERIES_ROW_ID } from '../categories';
import type { CatalogSet, ScannerFilter } from '../queries';
import type { CategoryId } from '../regions';

interface ParsedFilter {
  type: 'set' | 'series' | '';
  name: string;
  id: number | null;
}

const NO_FILTER: ParsedFilter = { type: '', name: '', id: null };

export const filterSetText = (type: 'set' | 'series', name: string, id: number): string =>
  `${type}:${name}:${id}`;

/** "set:" or "series:", the name, which may hold colons too, a colon and the id. */
export function parseFilterSet(text = ''): ParsedFilter {
  const [, type, rest] = /^(set|series):(.*)$/s.exec(text) ?? [];
  if (!type || rest === undefined) return NO_FILTER;
  const [, name, id] = /^(.*):(\d+)$/s.exec(rest) ?? [];
  return { type: type as 'set' | 'series', name: name ?? rest, id: id === undefined ? null : Number(id) };
}

export function resolveScannerFilter(
  text: string,
  includePromos: boolean,
  all: readonly CatalogSet[],
  categoryId: CategoryId,
): ScannerFilter {
  const everything = { categoryId, setIds: null, excludeSetIds: [], excludePromos: false };
  const own = all.filter((set) => set.categoryId === categoryId);
  const sets = own.filter(({ setType }) => setType !== 'series');
  const series = new Map(own.filter(({ setType }) => setType === 'series').map((row) => [row.id, row]));
  const otherRow = OTHER_SERIES_ROW_ID[categoryId];
  const idsOf = (chosen: CatalogSet[]) => chosen.map(({ id }) => id);

  const { type, id } = parseFilterSet(text);
  if (type === 'set') {
    return sets.some((set) => set.id === id) ? { ...everything, setIds: [id!] } : everything;
  }
  if (type === 'series') {
    const isOther = id === OTHER_SERIES_ID || id === otherRow;
    if (id === null || !(isOther || series.has(id))) return everything;
    const isMember = (set: CatalogSet) => set.seriesId === id || (isOther && isOrphanSet(set, series));
    return { ...everything, setIds: idsOf(sets.filter(isMember)) };
  }
  if (includePromos) return everything;
  const hidesOrphans = otherRow !== undefined && series.has(otherRow);
  const isMisc = (set: CatalogSet) => {
    const row = set.seriesId === null ? undefined : series.get(set.seriesId);
    return (row && isMiscSeries(row)) || (hidesOrphans && isOrphanSet(set, series));
  };
  return { ...everything, excludePromos: true, excludeSetIds: idsOf(sets.filter(isMisc)) };
}

/** A fingerprint of a set of ids, whatever their order, by which two sets are compared without keeping either. */
export function scannableSetKey(ids: Iterable<string>): string {
  let [count, a, b] = [0, 0, 0];
  for (const id of ids) {
    let hash = 2166136261;
    for (let at = 0; at < id.length; at++) hash = Math.imul(hash ^ id.charCodeAt(at), 16777619);
    a = (a + mix(hash)) >>> 0;
    b = (b + mix(hash ^ 2654435769)) >>> 0;
    count++;
  }
  return [count, a.toString(36), b.toString(36)].join(':');
}

/** Spreads each bit over all others. */
function mix(bits: number): number {
  let mixed = Math.imul(bits ^ (bits >>> 16), 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return (mixed ^ (mixed >>> 16)) >>> 0;
}
