import { useItems } from '@app/lib/catalog/hooks';
import type { ItemId } from '@app/lib/catalog/regions';
import { useStableIds } from '@app/utils/useStableIds';
import type { SetAnalyticsTabProps } from './types';

interface Shown {
  itemId: ItemId;
}

const idsOf = (block: readonly Shown[]) => block.map(({ itemId }) => String(itemId));

/** The items behind rows of the set's cards. A tap opens one, from which the others of its block can be leafed through. */
export function useCardRows(shown: readonly Shown[], openCard: SetAnalyticsTabProps['openCard']) {
  const { rows: items } = useItems(useStableIds([...new Set(idsOf(shown))]));
  return (itemId: ItemId, block: readonly Shown[]) => ({
    item: items.get(String(itemId)),
    onPress() {
      const ids = idsOf(block);
      openCard(ids, ids.indexOf(String(itemId)));
    },
  });
}
