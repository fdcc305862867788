/** Where the card can be bought: links to the marketplaces, for the printing that the user wants. */
import { memo, useState } from 'react';
import { ConditionPrintingMenu } from '@app/components/catalog/PrintingMenu';
import { InfoContainer } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { WHATNOT_INVITE_URL } from '@app/config/marketplaces';
import { useItem, useSet, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { ebaySearch, useEbayGrade, useEbayListing, useEbaySite } from '@app/lib/marketplaces/ebay';
import {
  getTcgPlayerLink,
  loadTcgplayerProducts,
  peekTcgplayerProducts,
  type TcgplayerProducts,
} from '@app/lib/marketplaces/tcgplayer';
import { useReloadableQuery } from '@app/lib/query';
import { logMarketplaceClick } from '@app/utils/analytics';
import { purchasePrintingChoices, shownPurchasePrinting, wantsTcgplayerProducts } from './choices';
import { EbayControls, ebayRowLabel } from './EbayControls';
import { ListItem } from './ListItem';
import styles from './Purchase.module.css';

/** The products behind the item's printings, where they can tell its links apart. */
function useProducts(item: CatalogItem | undefined): TcgplayerProducts | undefined {
  // Undefined means that products aren't needed: the item is still missing, has a single printing,
  // or is of a type or category that `wantsTcgplayerProducts` rules out.
  const itemId = item && wantsTcgplayerProducts(item) ? item.id : undefined;
  // Hooks can't be called conditionally, so the query runs without an id too and then resolves to
  // undefined without loading anything.
  const { data } = useReloadableQuery<TcgplayerProducts | undefined>(
    async () => (itemId === undefined ? undefined : loadTcgplayerProducts(itemId)),
    undefined,
    [itemId],
    // A failure needs no notice: the link then leads to the card, whatever its printing.
    { onError: () => {} },
  );
  // The id is checked again so that data the query may still hold isn't applied to an item that
  // needs none. Until data arrives, products already in the cache serve.
  return itemId === undefined ? undefined : (data ?? peekTcgplayerProducts(itemId));
}

export const PurchaseContainer = memo(function PurchaseContainer({ cardId }: { cardId: string }) {
  const { t } = useTranslation();
  const { item } = useItem(cardId);
  const { set } = useSet(item?.setId);
  // Nothing is read from this call. The printing labels come from `getVariantLabel`, which by
  // itself can't make this component render again.
  useVariantTypesVersion();
  const products = useProducts(item);
  // The card's id is kept with the code because this component stays mounted when the screen moves
  // to another card. A printing picked for card A is ignored on card B, and holds again back on A
  // unless another was picked meanwhile.
  const [chosen, setChosen] = useState<{ cardId: string; code: VariantCode }>();
  const [listing] = useEbayListing();
  const [grade] = useEbayGrade();
  const { site } = useEbaySite();

  const choices = purchasePrintingChoices(item, products);
  // Without a valid choice for this card this is the base printing, and null for an item that has
  // no printings to choose from.
  const printing = shownPurchasePrinting(item, chosen?.cardId === cardId ? chosen.code : null);
  // An undefined product is a normal case here: products may be loading, may have failed to load,
  // or may lack this printing.
  const tcgplayer = getTcgPlayerLink(item, printing === null ? undefined : products?.get(printing));
  // Listing, grade and site are the values that the pills in the eBay row set, so a press there
  // changes this address on the next render.
  const ebay = ebaySearch({ item, set, listing, grade, printing, site });
  const isSealed = item?.productType === 2;
  // The TCGplayer and eBay rows appear only if an address could be built, while the Whatnot row
  // doesn't depend on the item. The menu needs at least two choices and a printing to mark as
  // selected.
  return (
    <InfoContainer
      title={t('components.purchaseContainer.title')}
      titleRight={
        choices.length > 1 &&
        printing !== null && (
          <ConditionPrintingMenu
            choices={choices}
            selected={printing}
            onSelect={(code) => setChosen({ cardId, code })}
            testID="purchase-printing"
            accessibilityLabel={(name) => t('components.purchaseContainer.printingA11y', { printing: name })}
          />
        )
      }
    >
      <div className={styles.rows}>
        {tcgplayer && (
          <ListItem
            shop="TCGplayer"
            url={tcgplayer}
            label={t('components.purchaseContainer.seeOnTCGPlayer')}
            onOpen={() => logMarketplaceClick('tcgplayer')}
          />
        )}
        {ebay && (
          <ListItem
            shop="eBay"
            url={ebay}
            label={ebayRowLabel(t, listing, isSealed ? null : grade)}
            onOpen={() => logMarketplaceClick('ebay', listing)}
            testID="ebay-row"
          >
            <EbayControls isSealed={isSealed} />
          </ListItem>
        )}
        <ListItem
          shop="Whatnot"
          url={WHATNOT_INVITE_URL}
          label={t('components.purchaseContainer.whatnotCredit')}
          onOpen={() => logMarketplaceClick('whatnot')}
        />
      </div>
      <CustomText as="p" className={styles.notice}>
        {t('components.purchaseContainer.affiliateDisclaimer')}
      </CustomText>
    </InfoContainer>
  );
});
