/** Every illustrator once, with how many cards each region has of theirs, and who of them a typed query finds. */
import type { ArtistCount } from '../queries';
import { CATEGORY_REGION, type Region } from '../regions';

export interface ArtistEntry {
  /** As the catalogue has it, which is how cards are found by it. */
  name: string;
  counts: Readonly<Partial<Record<Region, number>>>;
  words: readonly string[];
}

/** Accents, voicing marks, width and case make no difference to what is typed. */
export const fold = (text: string): string => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase();

export const wordsOf = (text: string): string[] =>
  fold(text)
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);

/** Names are in many languages, but in one order for everybody. */
const collator = new Intl.Collator('en', { sensitivity: 'base', numeric: true });

const sortKey = (name: string) =>
  name
    .replace(/[^\p{L}\p{N}\s]+/gu, '')
    .replace(/\s+/g, ' ')
    .trim();

export function buildArtistIndex(rows: readonly ArtistCount[]): ArtistEntry[] {
  const counts = new Map<string, Partial<Record<Region, number>>>();
  for (const { artist, categoryId, n } of rows)
    counts.set(artist, { ...counts.get(artist), [CATEGORY_REGION[categoryId]]: n });
  return [...counts]
    .map(([name, counts]) => ({ key: sortKey(name), entry: { name, counts, words: wordsOf(name) } }))
    .sort(
      (one, other) => collator.compare(one.key, other.key) || (one.entry.name < other.entry.name ? -1 : 1),
    )
    .map(({ entry }) => entry);
}

/** Each typed word begins a word of the name. */
export function filterArtists(entries: readonly ArtistEntry[], query: string): readonly ArtistEntry[] {
  const wanted = wordsOf(query);
  if (wanted.length === 0) return entries;
  return entries.filter(({ words }) => wanted.every((start) => words.some((word) => word.startsWith(start))));
}
