/*
 * Joins the parts of the filter sheet around one working filter. useWorkingFilter supplies that
 * filter, the mode, the functions that change it and the held data of the list; facets, totals and
 * the value range are derived here and passed down. Each change returns as a new filter, from
 * which the count is worked out again. Applying hands the filter to the held onApply.
 */
import { useMemo } from 'react';
import { FilterSheetFrame } from '@app/components/filters';
import type { FilterSheetPayload } from '@app/lib/sheets/filter';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { EMPTY_MEMBERSHIP, type ListKeys } from '@app/lib/cardFilter';
import { isSealed } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { readValueRange } from '@app/lib/cardFilter/valueRange';
import { ChipSections } from './ChipSections';
import { getFilterItems } from './facets';
import { KeepToggle } from './KeepToggle';
import { SegmentRows } from './SegmentRows';
import { useWorkingFilter } from './useWorkingFilter';
import { ValueBlock } from './ValueBlock';

/**
 * Constants rather than inline defaults: a new empty array on each render would make all the memos
 * below run again while nothing is held.
 */
const NO_IDS: readonly string[] = [];
const NO_KEYS: ListKeys = new Map();

/** Puts a filter together and shows how many items it would leave. Nothing reaches the list before it is applied. */
export default function FilterSheet({ request, onClose }: HostedSheetProps<FilterSheetPayload>) {
  const { t } = useTranslation();
  const { held, filter, mode, changes } = useWorkingFilter(request);
  const { ids = NO_IDS, keys = NO_KEYS, membership = EMPTY_MEMBERSHIP } = held ?? {};

  const facets = useMemo(() => getFilterItems(ids, keys, membership), [ids, keys, membership]);
  // Ids without a key are dropped, so the totals can be lower than the number of ids: 5 ids with 4
  // keys, one of them sealed, give 4 items and 3 cards.
  const items = useMemo(() => ids.map((id) => keys.get(id)).filter((key) => key !== undefined), [ids, keys]);
  const totals = useMemo(
    () => ({ all: items.length, cards: items.filter((item) => !isSealed(item)).length }),
    [items],
  );
  const range = useMemo(() => readValueRange(filter), [filter]);

  // Without held data the count is 0 and applying does nothing.
  const count = useMemo(() => held?.countFor(filter) ?? 0, [held, filter]);
  return (
    <FilterSheetFrame
      request={request}
      onClose={onClose}
      title={t('components.filterCardsModal.title')}
      accessory={<KeepToggle applied={held?.filter ?? {}} />}
      resetLabel={t('components.filterCardsModal.reset')}
      isEmpty={Object.keys(filter).length === 0}
      count={count}
      onReset={changes.reset}
      onApply={() => held?.onApply(filter)}
      testID="filter-sheet"
    >
      <SegmentRows facets={facets} filter={filter} choose={changes.choose} />
      <ChipSections {...{ facets, filter, mode, totals, changes }} />
      <ValueBlock
        items={items}
        priceOverride={held?.priceOverride}
        currency={held?.currency}
        range={range}
        onChange={changes.setRange}
      />
    </FilterSheetFrame>
  );
}
