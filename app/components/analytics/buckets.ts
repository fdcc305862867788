/** The labels of an allocation's buckets, and the screens that they lead to. */
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import {
  byValue,
  GRADED_KEY,
  NONE_KEY,
  OTHER_KEY,
  SEALED_KEY,
  UNGRADED_KEY,
  UNKNOWN_KEY,
  type AllocationBucket,
  type AnalyticsDimension,
  type BreakdownContext,
  type Measure,
  type SharedBucket,
} from '@app/lib/analytics/allocation';
import type { AnalyticsLink } from '@app/lib/analytics/types';
import { OTHER_SERIES_ID, OTHER_SERIES_ROW_ID } from '@app/lib/catalog/categories';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { bucketLabel as rarityLabel } from '@app/lib/catalog/rarity';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { CATEGORY_REGION, isCategoryId, REGION_CATEGORY, type Region } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, type Translate } from '@app/lib/i18n';
import { getPokedexById } from '@app/lib/pokedex/species';
import { isCondition, type WatchGrade } from '@app/lib/userData/fields';
import type { RankedBarRow } from './sections';

/**
 * The maps are keyed by number while bucket keys are strings, so each lookup converts the key
 * first.
 */
export interface BucketNames {
  setNames: ReadonlyMap<number, string>;
  seriesNames: ReadonlyMap<number, string>;
  /** The regions of series that share their name with another one. */
  seriesRegions?: ReadonlyMap<number, Region>;
  /** The version of the printings' names: labels computed with an older one are stale. */
  printingsVersion?: number;
}

export interface BucketLabelContext extends BucketNames {
  /** The names of the lists, or of the watchlists where those are analysed. */
  listNames: ReadonlyMap<string, string>;
  /** How many buckets are folded into the last one. */
  otherCount: number;
  /** The region whose names the rarities have. Without a region they have the English ones. */
  region: Region | null;
}

/**
 * Keys that name no single set, species or list. shownBucketKey leaves them as they are and
 * bucketLink gives them no target.
 */
const SPECIAL: ReadonlySet<string> = new Set([UNKNOWN_KEY, SEALED_KEY, NONE_KEY, OTHER_KEY]);

/**
 * The ids that the catalogue's own "other" series have as rows. Folding, labelling and the
 * breakdown context treat them like a missing series.
 */
const OTHER_SERIES: ReadonlySet<number> = new Set(Object.values(OTHER_SERIES_ROW_ID));

/** The key under which a bucket is shown: those that have no name of their own come together. */
export function shownBucketKey(
  dimension: AnalyticsDimension,
  key: string,
  { setNames, seriesNames }: BucketNames,
): string {
  // Has to come before the switch: Number('__unknown__') is NaN, which no map holds, so in the
  // series dimension the unknown bucket would otherwise turn into the one for other series.
  if (SPECIAL.has(key)) return key;
  switch (dimension) {
    case 'set':
      return setNames.has(Number(key)) ? key : UNKNOWN_KEY;
    case 'series':
      // Two cases meet here: a series that the catalogue itself files as "other", and an id
      // without a known name.
      return OTHER_SERIES.has(Number(key)) || !seriesNames.has(Number(key)) ? String(OTHER_SERIES_ID) : key;
    case 'printing':
      // A label equal to the key is taken to mean that the printing has no name.
      return getVariantLabel(key) === key ? UNKNOWN_KEY : key;
    default:
      return key;
  }
}

type NamedSet = Pick<CatalogSet, 'id' | 'name' | 'categoryId' | 'seriesId' | 'seriesName'>;

/** The catalogue's names of these sets and their series. */
export function bucketNamesOf(sets: readonly NamedSet[]): BucketNames {
  // One entry for each series id, however many sets share it; the last set read decides its name
  // and region. A set without a series id or name adds nothing, so a series that no set names
  // folds into the other series.
  const series = new Map<number, { name: string; region: Region }>();
  for (const { seriesId, seriesName, categoryId } of sets)
    if (seriesId !== null && seriesName)
      series.set(seriesId, { name: seriesName, region: CATEGORY_REGION[categoryId] });
  // Counts series, not sets, and the count includes the series itself, hence more than 1. Two sets
  // of one series don't make its name a shared one.
  const isShared = (name: string) => [...series.values()].filter((other) => other.name === name).length > 1;
  return {
    setNames: new Map(sets.map(({ id, name }) => [id, name])),
    seriesNames: new Map([...series].map(([id, { name }]) => [id, name])),
    seriesRegions: new Map(
      [...series].flatMap(([id, { name, region }]) => (isShared(name) ? [[id, region] as const] : [])),
    ),
  };
}

export function foldBuckets(
  buckets: readonly AllocationBucket[],
  dimension: AnalyticsDimension,
  names: BucketNames,
): AllocationBucket[] {
  // A Map keeps the place of a key's first insertion, even when its value is replaced, so the
  // buckets stay in the caller's order until the sort below.
  const folded = new Map<string, AllocationBucket>();
  for (const bucket of buckets) {
    const { valueUsd, qty } = bucket;
    const key = shownBucketKey(dimension, bucket.key, names);
    const known = folded.get(key);
    // A bucket that keeps its key is passed on as the same object. A renamed one carries just key,
    // value and quantity, since its other details would describe the old key. A merge builds a new
    // object, so the caller's buckets aren't changed.
    folded.set(
      key,
      known
        ? { ...known, valueUsd: known.valueUsd + valueUsd, qty: known.qty + qty }
        : key === bucket.key
          ? bucket
          : { key, valueUsd, qty },
    );
  }
  const shown = [...folded.values()];
  // Sums can only upset the order if buckets were merged, which shows in a shorter list. Otherwise
  // the caller's order stands, even if a key was renamed. The sort works on the new array, not on
  // the input.
  return shown.length < buckets.length ? shown.sort(byValue) : shown;
}

/**
 * What a bucket under NONE_KEY is called in each dimension. A dimension without an entry falls
 * back to 'unknown' in bucketLabel.
 */
const NONE_TEXTS: Readonly<Partial<Record<AnalyticsDimension, string>>> = {
  type: 'notSet',
  printing: 'notSet',
  pokemon: 'otherCards',
  artist: 'noArtist',
  condition: 'noCondition',
};

/**
 * The order of the checks matters: the folded rest first, then lists, then the empty and special
 * keys, and the dimensions last. The later cases can thus take the key for an ordinary one.
 */
export function bucketLabel(
  t: Translate,
  dimension: AnalyticsDimension,
  key: string,
  { setNames, seriesNames, seriesRegions, listNames, otherCount, region }: BucketLabelContext,
): string {
  const text = (word: string) => t(`screens:portfolioAnalytics.allocation.bucket.${word}`);
  // Stands before the list lookup, so that the folded rest of the lists gets its count and isn't
  // looked up as a list's id.
  if (key === OTHER_KEY) return t('screens:portfolioAnalytics.allocation.other', { count: otherCount });
  // With || an empty name also reads as unknown, in step with bucketLink, which gives such a list
  // no target.
  if (dimension === 'list') return listNames.get(key) || text('unknown');
  if (key === '') return text(dimension === 'artist' ? 'noArtist' : 'unknown');
  if (key === UNKNOWN_KEY) return text('unknown');
  if (key === SEALED_KEY) return text('sealed');
  if (key === NONE_KEY) return text(NONE_TEXTS[dimension] ?? 'unknown');
  switch (dimension) {
    case 'set':
      return setNames.get(Number(key)) ?? text('unknown');
    case 'series': {
      const id = Number(key);
      // False for the catalogue's own other series and undefined for an id without a name; both
      // end in the text for other series.
      const name = !OTHER_SERIES.has(id) && seriesNames.get(id);
      const seriesRegion = seriesRegions?.get(id);
      if (!name) return text('otherSeries');
      // Two series called "New Wave", one English and one Japanese, are told apart by the region
      // after the dot. A series whose name is unique has no entry in seriesRegions and stays as it
      // is.
      return seriesRegion ? `${name} · ${t(regionLabelKey(seriesRegion))}` : name;
    }
    case 'rarity':
      return key === 'NA' ? text('notSet') : rarityLabel(REGION_CATEGORY[region ?? 'en'], key);
    case 'type':
      return key === 'super:Trainer' ? text('trainer') : key === 'super:Energy' ? text('energy') : key;
    case 'pokemon':
      // A number that the species map lacks is still shown, so 9999 reads "#9999".
      return getPokedexById().get(key)?.name ?? `#${key}`;
    case 'region': {
      const category = Number(key);
      // The key is a category id here. The guard keeps an unknown number from indexing
      // CATEGORY_REGION; such a key is shown as it is.
      return isCategoryId(category) ? t(regionLabelKey(CATEGORY_REGION[category])) : key;
    }
    case 'product':
      return text(key === 'sealed' ? 'sealed' : 'singles');
    case 'printing': {
      const name = getVariantLabel(key);
      return name === key ? text('unknown') : name;
    }
    case 'grading':
      return key === UNGRADED_KEY ? text('ungraded') : key.toUpperCase();
    case 'grade':
      return key === UNGRADED_KEY ? text('ungraded') : key;
    case 'condition':
      return key === GRADED_KEY ? text('graded') : key;
    case 'year':
    case 'artist':
      return key;
  }
}

/** Where the label would read badly aloud. */
function bucketSpokenLabel(
  t: Translate,
  dimension: AnalyticsDimension,
  key: string,
  grade: WatchGrade | undefined,
): string | undefined {
  // Undefined for the remaining cases, which leaves the row without a separate spoken label.
  if (dimension === 'grade' && grade) return gradeA11yLabel(grade);
  if (dimension === 'condition' && isCondition(key))
    return t(`components.condition.names.${key.toLowerCase()}`);
}

/** A bucket among others, compared by what its copies are worth or by how many there are. */
export const bucketBar = (
  t: Translate,
  dimension: AnalyticsDimension,
  { key, valueUsd, qty, share, grade }: SharedBucket,
  context: BucketLabelContext,
  { measure, currency }: { measure: Measure; currency: DisplayCurrency },
): RankedBarRow => ({
  key,
  label: bucketLabel(t, dimension, key, context),
  spokenLabel: bucketSpokenLabel(t, dimension, key, grade),
  valueText:
    measure === 'count'
      ? formatLocaleNumber(qty)
      : (valueUsd > 0 && formatConvertedPrice(valueUsd, currency)) || undefined,
  share,
});

/**
 * Hands over the series and release date of each set. A set in one of the catalogue's other series
 * gets a null series, just like a set that has none, so both are counted alike.
 */
export const breakdownCtxOf = (sets: ReadonlyMap<number, CatalogSet>): BreakdownContext => ({
  sets: new Map(
    [...sets].map(([id, { seriesId, releaseDate }]) => [
      id,
      { seriesId: seriesId !== null && OTHER_SERIES.has(seriesId) ? null : seriesId, releaseDate },
    ]),
  ),
});

/** Null for a bucket that leads nowhere. */
export function bucketLink(
  dimension: AnalyticsDimension,
  key: string,
  listNames: ReadonlyMap<string, string>,
): AnalyticsLink | null {
  // Must precede the switch, because the artist case would otherwise turn an empty or special key
  // into a link.
  if (key === '' || SPECIAL.has(key)) return null;
  switch (dimension) {
    case 'set':
      // Number alone would accept more than ids: '1e3' would become set 1000. The pattern admits
      // digits only.
      return /^\d+$/.test(key) ? { to: 'set', setId: Number(key) } : null;
    case 'pokemon':
      return getPokedexById().has(key) ? { to: 'pokemon', dexId: key } : null;
    case 'type':
      // Keys such as 'super:Trainer' stand for a kind of card and not for a type, so there is no
      // type to open.
      return key.startsWith('super:') ? null : { to: 'type', type: key };
    case 'artist':
      return { to: 'artist', artist: key };
    case 'list':
      return listNames.get(key) ? { to: 'list', listId: key } : null;
    default:
      return null;
  }
}
