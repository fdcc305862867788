import { copiesByItem } from '@app/lib/analytics/rowGroups';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useItems } from '@app/lib/catalog/hooks';
import type { ItemId } from '@app/lib/catalog/regions';
import { useStableIds } from '@app/utils/useStableIds';

interface Shown {
  itemId: ItemId;
}

/**
 * The props of item rows, besides their figures: the item, whether the catalogue lacks it, and what a tap does. It opens
 * the item's card, from which the others of its block can be leafed through.
 */
export function useItemRows(
  rows: AnalyticsTabProps['rows'],
  shown: readonly Shown[],
  openCard: AnalyticsTabProps['openCard'],
) {
  const isKnown = ({ itemId }: Shown) => copiesByItem(rows).get(itemId)?.[0]!.inCatalog === true;
  const idsOf = (block: readonly Shown[]) => [
    ...new Set(block.filter(isKnown).map(({ itemId }) => String(itemId))),
  ];
  const { rows: items } = useItems(useStableIds(idsOf(shown)));
  return (itemId: ItemId, block: readonly Shown[]) => ({
    item: items.get(String(itemId)),
    missing: !isKnown({ itemId }),
    onPress() {
      const ids = idsOf(block);
      openCard(ids, ids.indexOf(String(itemId)));
    },
  });
}
