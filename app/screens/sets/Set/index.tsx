/** Everything in one set: its cards, or its sealed products. */
import { useLayoutEffect, useMemo, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { share } from '@app/lib/sharing/share';
import { CardsFlatList } from '@app/components/cards/CardList';
import { headerRight, HeaderScrollShadow, type HeaderOptions } from '@app/components/ui/Header';
import { IconButton } from '@app/components/ui/IconButton';
import { CustomText } from '@app/components/ui/Text';
import { SITE } from '@app/config/product';
import { useSet, useSetItems } from '@app/lib/catalog/hooks';
import type { CatalogSet, ProductType } from '@app/lib/catalog/queries';
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import { useTranslation, type Translate } from '@app/lib/i18n';
import type { RouteParams } from '@app/navigation/routes';
import { logSetViewed, logShare } from '@app/utils/analytics';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { liveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';
import { HeaderSet } from './HeaderSet';
import styles from './Set.module.css';
import { resolveSetRouteParam, SEALED, shownType, toProductType } from './setParams';

export default function SetScreen() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'Set'>>();
  const navigation = useNavigation<NavigationProp<RouteParams, 'Set', undefined, never, HeaderOptions>>();
  // Null for anything but a positive whole number, including a route without parameters. The hooks
  // below still run with null, since they can't be skipped.
  const setId = resolveSetRouteParam(params?.setId);
  const { set: known, loading } = useSet(setId);
  // An update doesn't delete a set, it withdraws it.
  const set = known?.active ? known : null;
  // A set that is still loading isn't missing: `set` is null but `loading` is true, so the items
  // can already be shown. A withdrawn set is found but dropped above, so it counts as missing once
  // loading has ended.
  const isMissing = setId === null || (!set && !loading);

  // A layout effect, so that the title and button are handed over before the browser paints. The
  // button already appears while the set loads, but a press does nothing until there is a set to
  // share.
  useLayoutEffect(() => {
    navigation.setOptions({
      title: set?.name ?? '',
      ...headerRight(
        () =>
          !isMissing && (
            <IconButton
              icon="share-variant"
              accessibilityLabel={t('screens:set.share')}
              onPress={() => set && void shareSet(set, t).catch(recordErrorOnce)}
            />
          ),
      ),
    });
  }, [navigation, set, isMissing, t]);

  // The id becomes null for a missing set and the callback skips null, so a link to an unknown set
  // isn't logged as a view.
  useWhenChanged(isMissing ? null : setId, (id) => id !== null && logSetViewed(String(id)), null);

  if (isMissing)
    return (
      <CustomText as="p" variant="bodyLarge" className={styles.notFound}>
        {t('screens:set.notFound')}
      </CustomText>
    );
  // The key makes a new `Items` for another set, which resets the chosen product type and the
  // scroll position instead of carrying them over.
  return <Items key={setId} setId={setId} set={set} firstType={toProductType(params.productType)} />;
}

/**
 * Logs only after the share has settled. If it fails, the error skips the log and goes to the
 * caller's catch.
 */
async function shareSet(set: CatalogSet, t: Translate) {
  const words = { setName: formatSetNameWithYear(set), setId: set.id };
  const answer = await share({
    text: t('screens:set.shareMessage', words),
    subject: t('screens:set.shareTitle', words),
    address: `${SITE}/set/${set.id}`,
  });
  logShare('set', undefined, answer === 'dismissed');
}

interface ItemsProps {
  setId: number;
  set: CatalogSet | null;
  firstType: ProductType | undefined;
}

function Items({ setId, set, firstType }: ItemsProps) {
  const { t } = useTranslation();
  // The route's type is only the starting choice; undefined leaves the decision to `shownType`.
  const [chosen, setChosen] = useState(firstType);
  const [scrollY] = useState(() => liveValue(0));
  // The choice is checked against what the set has: sealed chosen for a set with 0 sealed products
  // gives cards, and no choice for a set with 0 cards and 12 sealed products gives sealed. Before
  // the set arrives, the choice or cards is taken on trust.
  const productType = shownType(set, chosen);
  const { ids, loading } = useSetItems(setId, productType);
  // Memoised so that the header gets a new object only when one of these values changes, not on
  // each render.
  const headerProps = useMemo(
    () => ({
      setId,
      cardsArray: ids,
      productType,
      onProductTypeChange: setChosen,
      itemsLoading: loading,
    }),
    [setId, ids, productType, loading],
  );
  const isSealed = productType === SEALED;
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <CardsFlatList
        cardsArray={ids}
        loading={loading}
        resetKey={productType}
        scrollY={scrollY}
        sealedSort={isSealed}
        hideDateSort
        showCount
        countLabel={t(`components.cardsFlatlist.${isSealed ? 'cardsCountSealed' : 'cardsCountCards'}`)}
        hideDescription
        hideStuckEdge
        ListHeaderComponent={HeaderSet}
        headerProps={headerProps}
      />
    </>
  );
}
