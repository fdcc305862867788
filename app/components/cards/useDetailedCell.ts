/** The texts of rows and tiles: an item's names, prices and copies. */
import { useCardSelected } from '@app/lib/bulkSelect';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useOwned } from '@app/lib/userData/hooks';
import { copiesA11y, holdingsShowPrinting, useHoldings } from './holdings';
import { metaParts, rowMeta } from './metaLine';
import { cellChange, isHeadline } from './priceChange';
import { displayNames } from './rowView';
import type { DetailedCellProps } from './types';
import { useWatchedVersions } from './useWatchedVersions';

export function useDetailedCell(cell: DetailedCellProps) {
  const { card, item, currency, foreign, hideDescription = false, sealedLabel, isSelectMode, rank } = cell;
  const { t } = useTranslation();
  // The hook comes first in the condition. The other way round, `&&` would skip it outside select
  // mode and change the order of hooks.
  const isSelected = useCardSelected(card.id) && isSelectMode;
  const isOwned = useOwned(card.id) !== undefined;
  // No query for another collector's cards, nor for the many cards of which the user has no copy.
  const holdings = useHoldings(card.id, isOwned && !foreign ? item : null, cell.copiesScope);
  const watched = useWatchedVersions(card.id, item);

  const { primary, secondary } = displayNames(card, cell.preferLocal);
  // The first source that applies wins, even when its value is null: a watched card whose versions
  // have no known price doesn't fall back to the headline price.
  const priceUsd = foreign ? foreign.valueUsd : watched ? watched.totalUsd : item?.headline;
  const price = formatConvertedPrice(priceUsd, currency);
  const versions = watched?.versions ?? [];
  // Outside a watchlist there are no versions, and `every` is true for an empty array, so the
  // card's own change is shown. A single version priced differently from the headline, or without
  // a price, hides the change.
  const movesAlike = item && !foreign && versions.every(({ unitUsd }) => isHeadline(unitUsd, item));
  // The count matches the price beside it. Two versions at a headline of 10 that was 8 before show
  // a price of 20 and a change of 2 × 2 = 4. No versions count as one copy.
  const change = movesAlike ? cellChange(item, cell.changeWindow, currency, versions.length || 1) : null;
  // Zero becomes null, so neither the cell nor the spoken text gets a quantity of none.
  const foreignQuantity = foreign && foreign.quantity > 0 ? foreign.quantity : null;
  return {
    isSelected,
    isOwned,
    holdings,
    watched,
    name: primary,
    meta: metaParts(card, secondary, hideDescription, sealedLabel),
    price,
    change,
    foreignQuantity,
    spoken: {
      rank: rank !== undefined && t('components.community.rankA11y', { rank }),
      meta: rowMeta(card, secondary, hideDescription, sealedLabel).trim(),
      foreignQuantity:
        foreignQuantity !== null && t('components.cardsFlatlist.foreignQuantity', { n: foreignQuantity }),
      inCollection: t('components.cardsFlatlist.inCollection'),
      copies: copiesA11y(t, holdings, holdingsShowPrinting(item), (usd) =>
        formatConvertedPrice(usd, currency),
      ),
    },
  };
}
