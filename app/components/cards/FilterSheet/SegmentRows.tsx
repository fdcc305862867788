/*
 * Builds the rows of the filter sheet that allow one choice each and leaves out those with nothing
 * to choose. Labels and options are memoised, while a plain list of rows is put together on every
 * render from the facets and the filter. That list is then given its chosen values, filtered and
 * drawn; a press goes to choose with the attribute of its row.
 */
import { useMemo } from 'react';
import type { CardFilter } from '@app/lib/cardFilter';
import { pickedValues } from '@app/lib/cardFilter/selection';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { REGIONS } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import type { FilterFacets } from './facets';
import styles from './FilterSheet.module.css';
import { SegmentRow, type Option } from './SegmentRow';
import type { FilterChanges } from './useWorkingFilter';

interface Props {
  facets: FilterFacets;
  filter: CardFilter;
  choose: FilterChanges['choose'];
}

/** Several at once, as other screens may pick them, stand for no choice. */
const onlyChoice = (filter: CardFilter, attribute: string) => {
  // One picked value is returned as it is. With in and out both picked the result is undefined, so
  // the row shows its first option, all.
  const picked = pickedValues(filter[attribute]);
  return picked.length === 1 ? picked[0] : undefined;
};

/**
 * Both counts must be above zero: in 3 and out 0 gives false, as choosing in would keep the whole
 * list.
 */
const hasBoth = (sides: { in?: number; out?: number } | undefined) => Boolean(sides?.in && sides.out);

/** Rows with a choice of one among a few. One that couldn't narrow the list is left out, unless something is chosen in it. */
export function SegmentRows({ facets, filter, choose }: Props) {
  const { t } = useTranslation();
  const isSealedOnly = onlyChoice(filter, 'productType') === 'sealed';
  // Also needed for the options below, so that a chosen region stays on offer when the list no
  // longer has it.
  const region = onlyChoice(filter, 'region');

  // Keeps the arrays identical until the translation function changes; otherwise the memoised rows
  // would redraw each time.
  const options = useMemo(() => {
    const name = (key: string) => t(`components.filterCardsModal.${key}`);
    const all: Option = [undefined, name('all')];
    return {
      all,
      product: [all, ['card', name('productCards')], ['sealed', name('productSealed')]],
      collection: [all, ['in', name('owned')], ['out', name('notOwned')]],
      wishlist: [all, ['in', name('watched')], ['out', name('notWatched')]],
      grading: [
        all,
        ['raw', t('components.grading.filter.raw')],
        ['graded', t('components.grading.filter.graded')],
      ],
    } satisfies Record<string, Option | Option[]>;
  }, [t]);
  // Filtering REGIONS rather than the facet gives the fixed order of that constant, whatever the
  // order in the list.
  const regions = useMemo(() => {
    const present = facets.region?.map(([value]) => value) ?? [];
    return [
      options.all,
      ...REGIONS.filter((value) => present.includes(value) || value === region).map((value): Option => [
        value,
        t(regionLabelKey(value)),
      ]),
    ];
  }, [facets, region, options, t]);

  // isUseful can be overruled by a chosen value, so that a choice can still be taken back. isOut
  // can't: the grading row goes away when only sealed products are chosen or there is no grading
  // facet, even if a grading is picked.
  const rows = [
    {
      attribute: 'productType',
      label: t('components.filterCardsModal.product'),
      options: options.product,
      isUseful: facets.productType !== undefined,
    },
    {
      attribute: 'region',
      label: t('components.regionSelector.title'),
      options: regions,
      isUseful: facets.region !== undefined,
    },
    {
      attribute: 'collection',
      label: t('components.filterCardsModal.collection'),
      options: options.collection,
      isUseful: hasBoth(facets.collection),
    },
    {
      attribute: 'wishlist',
      label: t('screens:user.watchlist'),
      options: options.wishlist,
      isUseful: hasBoth(facets.wishlist),
    },
    {
      attribute: 'grading',
      label: t('components.grading.filter.title'),
      options: options.grading,
      isUseful: Boolean(facets.grading?.graded),
      isOut: isSealedOnly || !facets.grading,
    },
  ]
    .map((row) => ({ ...row, value: onlyChoice(filter, row.attribute) }))
    .filter(({ isUseful, value, isOut }) => !isOut && (isUseful || value !== undefined));

  // Avoids drawing an empty container.
  if (!rows.length) return null;
  return (
    <div className={styles.segmentRows}>
      {rows.map(({ attribute, label, options, value }) => (
        <SegmentRow key={attribute} {...{ attribute, label, options, value, choose }} />
      ))}
    </div>
  );
}
