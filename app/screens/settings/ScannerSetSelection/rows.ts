/** The rows of the list: series, the sets of opened series, or the results of a search. */
import type { GlyphName } from '@app/components/ui/Icon';
import type { SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { filterSetText } from '@app/lib/catalog/scanner/scannerFilter';
import type { Translate } from '@app/lib/i18n';
import { findSets } from './findSets';

/**
 * A row that can be chosen. The screen compares type and id with the parsed setting to mark the
 * current choice, while `value` is what gets stored.
 */
export interface PickRow {
  /**
   * Unique in the whole list. The prefixes keep a set and a series with the same id apart.
   */
  key: string;
  kind: 'pick';
  /**
   * The empty type, together with a null id, stands for all sets.
   */
  type: 'set' | 'series' | '';
  id: number | null;
  /** The value that the setting stores. */
  value: string;
  label: string;
  /** The icon of a row that stands for many sets. */
  icon?: GlyphName;
  /**
   * Shown in place of the icon when there is one. Without either, the space before the label stays
   * empty.
   */
  symbol?: string | null;
}

export type Row =
  | PickRow
  | { key: string; kind: 'series'; series: SeriesGroup; isOpen: boolean }
  | { key: string; kind: 'found'; name: string };

const allSets = (t: Translate): PickRow => ({
  key: 'allSets',
  kind: 'pick',
  type: '',
  id: null,
  value: '',
  label: t('components.scannerSetPicker.allSets'),
  icon: 'cards-outline',
});

const wholeSeries = (t: Translate, { id, name }: SeriesGroup): PickRow => ({
  key: `seriesAll-${id}`,
  kind: 'pick',
  type: 'series',
  id,
  value: filterSetText('series', name, id),
  label: t('components.scannerSetSelection.allSeriesSets', { series: name }),
  icon: 'layers-outline',
});

/**
 * A missing set type becomes an empty string before the label is formatted.
 */
const single = (set: CatalogSet): PickRow => ({
  key: `set-${set.id}`,
  kind: 'pick',
  type: 'set',
  id: set.id,
  value: filterSetText('set', set.name, set.id),
  label: formatSetNameWithYear({ ...set, setType: set.setType ?? '' }),
  symbol: resolveStoredImageUrl(set.symbol),
});

export const allRows = (t: Translate, groups: readonly SeriesGroup[], open: ReadonlySet<number>): Row[] => [
  allSets(t),
  ...groups.flatMap((series): Row[] => {
    const isOpen = open.has(series.id);
    // A closed series adds just its header. An open one with two sets adds four rows: header,
    // whole series and both sets.
    const sets = isOpen ? [wholeSeries(t, series), ...series.sets.map(single)] : [];
    return [{ key: `series-${series.id}`, kind: 'series', series, isOpen }, ...sets];
  }),
];

/**
 * Ignores which series are open. A series found only by its name gets its heading and the row for
 * the whole series, but no sets.
 */
export const foundRows = (t: Translate, groups: readonly SeriesGroup[], text: string): Row[] => [
  allSets(t),
  ...findSets(groups, text).flatMap(({ series, isNamed, sets }): Row[] => [
    { key: `header-${series.id}`, kind: 'found', name: series.name },
    ...(isNamed ? [wholeSeries(t, series)] : []),
    ...sets.map(single),
  ]),
];
