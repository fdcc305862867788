/**
 * Everything about one card. The cards beside it in the list that it was opened from take its place here, without a new
 * screen: the sections stay, and follow the card they are given.
 */
import { useState } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { addRecentViewedCard } from '@app/actions/collectionActions';
import { Disclaimer } from '@app/components/catalog/Disclaimer';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { ScrollView } from '@app/components/ui/scroll';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { useItem, useSet } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import type { RouteParams } from '@app/navigation/routes';
import { useAppDispatch } from '@app/store/useAppState';
import { logCardViewed } from '@app/utils/analytics';
import { liveValue } from '@app/utils/liveValue';
import { AboutContainer } from './AboutContainer';
import { AddToHomeScreen } from './AddToHomeScreen';
import { CardCommunityLabel } from './CardCommunityLabel';
import { CardImageActions } from './CardImageActions';
import { CollectionContainer } from './CollectionContainer';
import { GradedPrices } from './GradedPrices';
import { HeaderCard } from './HeaderCard';
import { ImageMain } from './ImageMain';
import { MarketDataLine } from './MarketDataLine';
import { OtherVersions } from './OtherVersions';
import { hasNext, hasPrevious, openedWith, reopenedWith, stepped } from './place';
import { PriceChart } from './PriceChart';
import { PurchaseContainer } from './Purchase';
import { useNeighbours } from './useNeighbours';
import { useOnceFor } from './useOnceFor';
import { ValueContainer } from './ValueContainer';
import styles from './Card.module.css';

/**
 * Decides whether the chart is mounted. One known price is enough, and 0 counts as one: with a
 * null headline, prices of null and 0 give true, while null alone or no entries give false.
 */
const hasPrice = ({ headline, prices }: CatalogItem) =>
  headline !== null || Object.values(prices).some((price) => price !== null);

export default function CardScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const dispatch = useAppDispatch();
  const { params } = useRoute<RouteProp<RouteParams, 'Card'>>();

  // The initializer runs on the first render only. Params that arrive later are taken up by the
  // comparison below.
  const [place, setPlace] = useState(() => openedWith(params));
  const [seenParams, setSeenParams] = useState(params);
  // Adjusts state during rendering, so React renders again before the children see the outdated
  // place. `seenParams` has to be updated too, or the comparison would stay true and the rendering
  // would loop. Params are compared by identity, and missing ones leave the place as it is.
  if (params !== seenParams) {
    setSeenParams(params);
    if (params) setPlace(reopenedWith(place, params));
  }
  useNeighbours(place);

  const { item: loaded, loading } = useItem(place.id);
  // While the next card loads, the held one stays on screen instead of a spinner. Once loading has
  // ended without a result it no longer counts, so the "not found" text can show.
  const item = loaded ?? (loading ? place.held : undefined);
  // Drops the former card once this one has loaded, or it would come back if an update removed this one.
  if (loaded && place.held) setPlace({ ...place, held: undefined });
  const { set } = useSet(item?.setId);
  // State is used only to keep a single live value for as long as the screen is mounted. The
  // scroll view and the header's shadow share it.
  const [scrollY] = useState(() => liveValue(0));

  // Waits for `loaded` rather than `item`, or the held card would be recorded as viewed again
  // during a step.
  useOnceFor(loaded && String(loaded.id), (id) => {
    dispatch(addRecentViewedCard(id));
    logCardViewed(id);
  });
  // Undefined means that there is nothing to report. A place without an id therefore falls back to
  // an empty string, so that it still leads to the notice.
  useOnceFor(item || loading ? undefined : (place.id ?? ''), () => {
    notify({ messageKey: 'screens:card.cardNotFound' });
  });

  const setName = set?.name ?? item?.setName ?? null;
  // Missing parts are dropped along with their separator: a set "Base" and number "4" give "Base ·
  // 4", and without a set name just "4" remains.
  const subtitle = [setName, item?.number].filter(Boolean).join(' · ');
  // False until the first step, so the card that the screen opened with isn't announced.
  const [hasStepped, setStepped] = useState(false);
  // The focus stays at the button, and wouldn't tell where it has led.
  useHeard(hasStepped && loaded && `${loaded.name}, ${subtitle}`, place.position);

  // Hands over the card now on screen, which may itself be a held one. Stepping twice before
  // anything has loaded thus still leaves a card to show.
  function step(by: 1 | -1) {
    setStepped(true);
    setPlace(stepped(place, by, item));
  }

  // Used in both branches below, so the user can also step on from a card that is loading or can't
  // be found.
  const steps = (
    <div className={styles.steps}>
      {hasPrevious(place) && (
        <Pressable
          className={styles.step}
          accessibilityLabel={t('screens:card.previousCardA11y')}
          onPress={() => step(-1)}
        >
          <MaterialDesignIcons name="menu-left" size={40} />
        </Pressable>
      )}
      {hasNext(place) && (
        <Pressable
          className={styles.step}
          data-next
          accessibilityLabel={t('screens:card.nextCardA11y')}
          onPress={() => step(1)}
        >
          <MaterialDesignIcons name="menu-right" size={40} />
        </Pressable>
      )}
    </div>
  );

  if (!item)
    return (
      <>
        <HeaderCard />
        <div className={styles.missing}>
          {loading ? (
            <Spinner size={48} color="var(--primary)" />
          ) : (
            <CustomText as="h1" variant="bodyLarge" tabIndex={-1} className={styles.notFound}>
              {t('screens:card.cardNotFound')}
            </CustomText>
          )}
          {steps}
        </div>
      </>
    );

  // Taken from the item shown, not from `place.id`, which is already the next card's during a
  // step. The sections thus agree on one card until the new one has loaded.
  const id = String(item.id);
  // The chart, the graded prices and the other versions have the id in their key, so they are
  // mounted anew for each card and start with fresh state. The prefixes keep these keys distinct
  // among siblings. The value and purchase sections have no key: they stay mounted and must tell
  // by the card's id whether a chosen printing still applies.
  return (
    <>
      <HeaderCard title={item.name} subtitle={subtitle} />
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView scrollY={scrollY} contentClassName={styles.content}>
        <div className={styles.picture}>
          <ImageMain imageSrc={imageUrl(item, 'detail')} cardId={id} cardName={item.name} />
          <CardImageActions cardId={id} cardName={item.name} />
          {steps}
        </div>
        <div className={styles.sections}>
          <ValueContainer cardId={id} />
          <CardCommunityLabel item={item} setName={setName} />
          {hasPrice(item) && <PriceChart key={`chart ${id}`} item={item} />}
          <GradedPrices key={`graded ${id}`} item={item} />
          <AboutContainer item={item} set={set} />
          <CollectionContainer cardId={id} />
          <PurchaseContainer cardId={id} />
          <OtherVersions key={`versions ${id}`} itemId={id} />
        </div>
        <footer className={styles.footer}>
          <MarketDataLine categoryId={item.categoryId} />
          <Disclaimer />
          <div className={styles.footerActions}>
            <AddToHomeScreen item={item} setName={setName} />
            <Pressable
              className={styles.footerAction}
              onPress={() => navigation.navigate('Contact', { itemId: id, arrowOnlyBack: true })}
            >
              <MaterialDesignIcons name="flag-variant-outline" size={18} />
              <CustomText>{t('screens:card.reportIssue')}</CustomText>
            </Pressable>
          </div>
        </footer>
      </ScrollView>
    </>
  );
}
