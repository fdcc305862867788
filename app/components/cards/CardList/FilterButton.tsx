/*
 * Connects a list's filter to the shared filter sheet. A press sends the sheet a snapshot of the
 * list: its searched ids, keys, membership and a way to count results. While the sheet belongs to
 * this button, later changes to the list are sent after it, and the chosen filter comes back
 * through setFilter.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { filterTriggerDisabled, selectedCount } from '@app/lib/cardFilter/filterBadge';
import { filterApply, type CardFilter, type ListKeys } from '@app/lib/cardFilter';
import type { DisplayCurrency } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { priceOf } from './displayIds';
import { FilterIconButton } from './FilterIconButton';
import {
  closeFilterSheet,
  openFilterSheet,
  updateFilterSheet,
  useFilterSheetRequest,
  type PriceOverride,
} from '@app/lib/sheets/filter';
import { readMembership } from './membership';
import { searchListIds } from './searchListIds';

interface Props {
  sourceIds: readonly string[];
  keys: ListKeys;
  /**
   * While this is false, or the source is still loading, the button stays enabled, because it
   * can't be told yet whether there is anything to filter.
   */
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
  // An empty object made once per mounted button. Its identity alone tells this button's request
  // from that of another one using the same sheet.
  const [owner] = useState(() => ({}));
  const isOpen = useFilterSheetRequest()?.owner === owner;
  useEffect(() => onOpenChange?.(isOpen), [isOpen, onOpenChange]);

  const readList = () => {
    const searched = (ids: readonly string[]) => (searchQuery ? searchListIds(ids, keys, searchQuery) : ids);
    const membership = readMembership(listId);
    return {
      ids: searched(sourceIds),
      keys,
      membership,
      // Counts what another filter would leave, without applying it. It starts from all source
      // ids, not from those the present filter lets through, and then narrows by the search text.
      countFor: (other: CardFilter) =>
        searched(filterApply(sourceIds, other, keys, membership, priceOf(priceOverride))).length,
      priceOverride,
    };
  };
  const open = () => openFilterSheet({ owner, ...readList(), filter, onApply: setFilter, currency });

  // The sheet can be opened while the list or its prices are still loading. What comes then counts at once.
  const renew = useEffectEvent(() => {
    // As an effect event this reads the latest isOpen and props, so opening the sheet doesn't
    // itself cause an update.
    if (isOpen) updateFilterSheet(owner, readList());
  });
  useEffect(() => renew(), [sourceIds, keys, searchQuery, priceOverride]);
  // The cleanup runs on unmount, so the sheet doesn't outlive the list it describes.
  useEffect(() => () => closeFilterSheet(owner), [owner]);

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
