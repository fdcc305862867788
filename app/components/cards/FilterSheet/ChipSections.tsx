/*
 * Decides which chip sections the filter sheet shows and what goes into each. Counts come from the
 * facets and picks from the filter; for most sections the two are merged by withSelected, then
 * isUseful judges whether the section is worth showing. Presses go to the shared changes object,
 * whose new filter comes back through the props. The printings have a component of their own, as
 * their attribute and counts depend on the mode.
 */
import { useMemo } from 'react';
import { VARIANT_ATTRIBUTES, NOT_SET, type CardFilter } from '@app/lib/cardFilter';
import {
  isPicked,
  pickedValues,
  rarityChipOn,
  type PrintingMode,
  type Selection,
} from '@app/lib/cardFilter/selection';
import { chipSectionShown } from '@app/lib/cardFilter/filterBadge';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { ChipSection } from './ChipSection';
import type { FilterFacets, Pair } from './facets';
import { FilterSegments, type Option } from './SegmentRow';
import type { FilterChanges } from './useWorkingFilter';

interface Props {
  facets: FilterFacets;
  filter: CardFilter;
  mode: PrintingMode;
  /** How many items the list holds, and how many of them are cards. */
  totals: { all: number; cards: number };
  changes: FilterChanges;
}

/**
 * One shared array, so that a missing facet keeps the same identity between renders and the memos
 * built on it hold.
 */
const NOTHING: readonly Pair[] = [];

/** A picked value that the list no longer has keeps its chip, so that it can be deselected. */
function withSelected(pairs: readonly Pair[] = NOTHING, selection: Selection | undefined): readonly Pair[] {
  // With pairs of Fire 3 and a selection of Fire and Water, the result is Fire 3, Water 0. When
  // nothing has to be added, the same array comes back, which spares the chips a redraw.
  const known = new Set(pairs.map(([value]) => value));
  const others = pickedValues(selection).filter((value) => !known.has(value));
  return others.length ? [...pairs, ...others.map((value): Pair => [value, 0])] : pairs;
}

/**
 * Reshapes the pairs for chipSectionShown and binds the selection into the test. The total must
 * count the same kind of items as the pairs, which is why callers pass different ones.
 */
const isUseful = (
  pairs: readonly Pair[],
  selection: Selection | undefined,
  total: number,
  isOn: (value: string, selection: Selection | undefined) => boolean = (value) => isPicked(selection, value),
) =>
  chipSectionShown(
    pairs.map(([value, count]) => ({ value, count })),
    selection ?? {},
    total,
    (value) => isOn(value, selection),
  );

/** Any number of values of each kind. A section that couldn't narrow the list is left out. */
export function ChipSections({ facets, filter, mode, totals, changes }: Props) {
  const { t } = useTranslation();
  // A product counts as chosen only when it is the single one picked; with both or none picked,
  // card and sealed sections may both appear.
  const products = pickedValues(filter.productType);
  const product = products.length === 1 ? products[0] : undefined;
  // With 100 items of which 80 are cards, choosing cards makes this 80, and choosing sealed
  // products makes sealedTotal 20. Without a single choice both are 100.
  const total = product === 'card' ? totals.cards : totals.all;
  const sealedTotal = product === 'sealed' ? totals.all - totals.cards : totals.all;

  const sealedTypes = useSelected(facets.sealedType, filter.sealedType);
  const types = useSelected(facets.types, filter.types);
  const supertypes = useSelected(facets.supertype, filter.supertype);
  const subtypes = useSelected(facets.subtypes, filter.subtypes);
  const rarities = facets.rarity ?? NOTHING;

  // Adapts the rarity toggle to the signature of ChipSection by dropping the attribute, and hands
  // over the names present in the list. Memoised, as a new function would defeat the memo of
  // ChipSection.
  const toggleRarity = useMemo(() => {
    const present = new Set(rarities.map(([name]) => name));
    return (_: string, name: string) => changes.toggleRarity(name, present);
  }, [rarities, changes]);
  const labels = useMemo(() => {
    // NOT_SET marks items without a value and has to be translated before the ordinary label
    // function sees it.
    const orNotSet = (label: (value: string) => string) => (value: string) =>
      value === NOT_SET ? t('components.filterCardsModal.notSet') : label(value);
    return {
      plain: orNotSet((value) => value),
      sealedType: orNotSet((type) => t(`screens:card.sealedTypes.${type}`, { defaultValue: type })),
    };
  }, [t]);
  // Spread first in each section, so that props written after it win, as onToggle does for
  // rarities and labelFor for sealed types.
  const shared = { onToggle: changes.toggle, labelFor: labels.plain };

  // A list whose only sealed type is NOT_SET offers no real choice and doesn't count, unless the
  // filter already holds something for this attribute.
  const hasSealedTypes = filter.sealedType !== undefined || sealedTypes.some(([value]) => value !== NOT_SET);
  return (
    <>
      {product !== 'card' && hasSealedTypes && isUseful(sealedTypes, filter.sealedType, sealedTotal) && (
        <ChipSection
          {...shared}
          attribute="sealedType"
          title={t('screens:card.sealedType')}
          data={sealedTypes}
          selected={filter.sealedType}
          labelFor={labels.sealedType}
          uncapped
        />
      )}
      {product !== 'sealed' && (
        <>
          {isUseful(rarities, filter.rarity, total, rarityChipOn) && (
            <ChipSection
              {...shared}
              attribute="rarity"
              title={t('components.filterCardsModal.rarity')}
              data={rarities}
              selected={filter.rarity}
              onToggle={toggleRarity}
              isOn={rarityChipOn}
              look="rarity"
            />
          )}
          <Printings facets={facets} filter={filter} mode={mode} changes={changes} />
          {isUseful(types, filter.types, total) && (
            <ChipSection
              {...shared}
              attribute="types"
              title={t('components.filterCardsModal.types')}
              data={types}
              selected={filter.types}
              look="type"
              uncapped
            />
          )}
          {isUseful(supertypes, filter.supertype, total) && (
            <ChipSection
              {...shared}
              attribute="supertype"
              title={t('components.filterCardsModal.supertype')}
              data={supertypes}
              selected={filter.supertype}
            />
          )}
          {isUseful(subtypes, filter.subtypes, total) && (
            <ChipSection
              {...shared}
              attribute="subtypes"
              title={t('components.filterCardsModal.subtypes')}
              data={subtypes}
              selected={filter.subtypes}
            />
          )}
        </>
      )}
    </>
  );
}

/**
 * Calls a hook, so it has to run on every render, before any early return.
 */
const useSelected = (pairs: readonly Pair[] | undefined, selection: Selection | undefined) =>
  useMemo(() => withSelected(pairs, selection), [pairs, selection]);

function Printings({ facets, filter, mode, changes }: Omit<Props, 'totals'>) {
  const { t } = useTranslation();
  // Each mode filters by its own attribute, so picks are looked up under the attribute of the
  // current mode.
  const attribute = VARIANT_ATTRIBUTES[mode];
  const selected = filter[attribute];
  // Takes the number that belongs to the mode from each printing. A printing with 0 keeps its
  // pair; without variants the result is undefined, which withSelected treats as an empty list.
  const counts = useMemo(
    () => facets.variants?.map((printing): Pair => [printing.code, printing[mode]]),
    [facets, mode],
  );
  const data = useSelected(counts, selected);
  const title = t('components.filterCardsModal.variant');

  // The switch appears once something is owned. In any mode but printed it stays regardless, so
  // that the user can get back.
  const hasModes = mode !== 'printed' || facets.variants?.some(({ owned }) => owned > 0) === true;
  // The element itself is memoised, because it is passed as a prop to the memoised ChipSection.
  const modes = useMemo(() => {
    if (!hasModes) return undefined;
    const options = (['printed', 'owned', 'missing'] as const).map((value): Option<PrintingMode> => [
      value,
      t(`components.filterCardsModal.${value}`),
    ]);
    return (
      <FilterSegments
        label={title}
        options={options}
        value={mode}
        onChange={(value = 'printed') => changes.setMode(value)}
      />
    );
  }, [hasModes, title, mode, changes, t]);

  // Stands after the hooks, whose number and order must not change between renders.
  if (!data.length) return null;
  return (
    <ChipSection
      attribute={attribute}
      memoryKey="variant"
      title={title}
      data={data}
      selected={selected}
      onToggle={changes.toggle}
      labelFor={getVariantShortLabel}
      headerAccessory={modes}
    />
  );
}
