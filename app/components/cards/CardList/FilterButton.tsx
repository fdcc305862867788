import { useEffect, useRef, useState } from 'react';
import { filterTriggerDisabled, selectedCount } from '@app/lib/cardFilter/filterBadge';
import { filterApply, type CardFilter, type ListKeys } from '@app/lib/cardFilter';
import type { DisplayCurrency } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { priceOf } from './displayIds';
import { FilterIconButton } from './FilterIconButton';
import {
  closeFilterSheet,
  openFilterSheet,
  updateFilterSheetPrices,
  useFilterSheetRequest,
  type PriceOverride,
} from '@app/lib/sheets/filter';
import { readMembership } from './membership';
import { searchListIds } from './searchListIds';

interface Props {
  sourceIds: readonly string[];
  keys: ListKeys;
  keysReady?: boolean;
  sourceLoading?: boolean;
  /** Trimmed and in small letters. */
  searchQuery: string;
  filter: CardFilter;
  setFilter: (filter: CardFilter) => void;
  /** The collection list that is shown. */
  listId?: string;
  currency?: DisplayCurrency;
  priceOverride?: PriceOverride;
  size?: number;
  onOpenChange?: (open: boolean) => void;
}

/** Opens the filter sheet on what its list holds. */
export function FilterButton({
  sourceIds,
  keys,
  keysReady = true,
  sourceLoading = false,
  searchQuery,
  filter,
  setFilter,
  listId,
  currency,
  priceOverride,
  size,
  onOpenChange,
}: Props) {
  const { t } = useTranslation();
  const [owner] = useState(() => ({}));
  const isOpen = useFilterSheetRequest()?.owner === owner;
  useEffect(() => onOpenChange?.(isOpen), [isOpen, onOpenChange]);

  // Prices that come while the sheet is open count at once.
  const prices = useRef(priceOverride);
  useEffect(() => {
    prices.current = priceOverride;
    updateFilterSheetPrices(owner, priceOverride);
  }, [owner, priceOverride]);
  useEffect(() => () => closeFilterSheet(owner), [owner]);

  const searched = (ids: readonly string[]) => (searchQuery ? searchListIds(ids, keys, searchQuery) : ids);
  const open = () => {
    const membership = readMembership(listId);
    openFilterSheet({
      owner,
      ids: searched(sourceIds),
      keys,
      membership,
      filter,
      countFor: (other) =>
        searched(filterApply(sourceIds, other, keys, membership, priceOf(prices.current))).length,
      onApply: setFilter,
      currency,
      priceOverride,
    });
  };

  return (
    <FilterIconButton
      active={Object.keys(filter).length > 0}
      count={selectedCount(filter)}
      title={t('components.filterCardsModal.title')}
      disabled={keysReady && !sourceLoading && filterTriggerDisabled(sourceIds, keys, filter)}
      size={size}
      onPress={open}
      onClear={() => setFilter({})}
    />
  );
}
