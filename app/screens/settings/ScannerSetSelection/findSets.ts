import type { SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import type { CatalogSet } from '@app/lib/catalog/queries';

interface FoundSeries {
  readonly series: SeriesGroup;
  /** The search matches the series' own name, so the whole series can be chosen. */
  readonly isNamed: boolean;
  readonly sets: readonly CatalogSet[];
}

/** Series and sets whose names have a word beginning with each word of the text, or whose code begins with all of it. */
export function findSets(groups: readonly SeriesGroup[], text: string): FoundSeries[] {
  const wanted = text.toLowerCase().trim();
  const words = wanted.split(/\s+/);
  const hasWords = (name: string) => {
    const own = name.toLowerCase().split(/[\s:–—-]+/);
    return words.every((word) => own.some((other) => other.startsWith(word)));
  };
  const isFound = ({ code, abbreviation, name }: CatalogSet) =>
    [code, abbreviation].some((short) => short?.toLowerCase().startsWith(wanted)) || hasWords(name);
  return groups
    .map((series) => ({ series, isNamed: hasWords(series.name), sets: series.sets.filter(isFound) }))
    .filter(({ isNamed, sets }) => isNamed || sets.length > 0);
}
