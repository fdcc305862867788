/*
 * Renders two blocks of mover rows, gainers first, each with its own title. The caller ranks the
 * movers and supplies `itemRow`, which turns an id into the item and its tap action. An empty
 * block is left out with its title.
 */
import { CardRows, MoverRow } from '@app/components/market/Movers';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { ItemId } from '@app/lib/catalog/regions';
import type { DisplayCurrency } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { moverChangeText, moverPriceText, type MoverItem } from '@app/lib/market/movers';
import { BlockTitle } from './BlockTitle';

interface Props {
  gainers: readonly MoverItem[];
  losers: readonly MoverItem[];
  currency: DisplayCurrency;
  /**
   * Takes the block as well as the id, since what a tap opens depends on the neighbours in that
   * block.
   */
  itemRow: (
    itemId: ItemId,
    block: readonly MoverItem[],
  ) => { item: CatalogItem | undefined; onPress: () => void };
}

/** The items that rose, and below them those that fell. */
export function MoverBlocks({ gainers, losers, currency, itemRow }: Props) {
  const { t } = useTranslation();
  // `as const` keeps the kinds as literal types, from which the title's translation key is built.
  const blocks = [
    ['gainers', gainers],
    ['losers', losers],
  ] as const;
  return blocks.map(
    ([kind, movers]) =>
      movers.length > 0 && (
        <CardRows key={kind}>
          <BlockTitle>{t(`screens:portfolioAnalytics.movers.${kind}`)}</BlockTitle>
          {movers.map((mover) => {
            // Passing only this block keeps gainers and losers apart when the opened cards are
            // leafed through.
            const { item, onPress } = itemRow(mover.itemId, movers);
            return (
              <MoverRow
                key={mover.itemId}
                item={item}
                mover={mover}
                priceText={moverPriceText(mover, currency)}
                changeText={moverChangeText(mover, currency)}
                onPress={onPress}
              />
            );
          })}
        </CardRows>
      ),
  );
}
