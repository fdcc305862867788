/** All sets of a region that have risen or fallen, the largest change first. */
import { useMemo, useState } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SetMoverRow, SetRowsSkeleton } from '@app/components/market/Movers';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { useSets } from '@app/lib/catalog/hooks';
import type { MoverDirection } from '@app/lib/catalog/market/moves';
import { asCategory } from '@app/lib/catalog/queries';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { setIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';
import { INDEX_WINDOWS, rankKnownSets, SEALED_MOVERS_MIN_PRODUCTS } from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';
import type { RouteParams } from '@app/navigation/routes';
import { ListPage } from './Page';
import styles from './market.module.css';

/**
 * Also the order of the buttons. The first is what the screen opens with if the route names no
 * known direction.
 */
const DIRECTIONS: readonly MoverDirection[] = ['gainers', 'losers'];
const PRODUCTS = ['cards', 'sealed'] as const;
/**
 * Given to the virtualised list as the height of every row, so it has to change together with the
 * layout of SetMoverRow.
 */
const ROW_HEIGHT = 48;

/** The one of the choices that a link or another screen asked for, else the first. */
const oneOf = <Choice extends string>(choices: readonly Choice[], asked: string | undefined): Choice =>
  choices.find((choice) => choice === asked) ?? choices[0]!;

export default function SetMoversList() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { params } = useRoute<RouteProp<RouteParams, 'SetMoversList'>>();
  const [categoryId] = useState(() => asCategory(params?.categoryId));
  // The route only sets the starting choices; after that the filters own them. What the route
  // calls `timeframe` is `window` here.
  const [choices, setChoices] = useState(() => ({
    direction: oneOf(DIRECTIONS, params?.direction),
    product: oneOf(PRODUCTS, params?.product),
    window: oneOf(INDEX_WINDOWS, params?.timeframe),
  }));
  const { direction, product, window } = choices;
  const region = CATEGORY_REGION[categoryId];
  useTitle(t('screens:setMoversList.title', { region: t(regionNameKey(region)) }));

  const { payload, loading, error, retry } = useIndexFile(setIndexStore, categoryId);
  const { byId } = useSets(categoryId);
  // The index file and the catalogue's sets load separately, so the ranking is redone when either
  // arrives, and when a filter changes.
  const ranked = useMemo(
    () => rankKnownSets(payload, product, window, direction, byId),
    [payload, product, window, direction, byId],
  );
  // While sealed is chosen the filter stays, or there would be no way back to cards. Otherwise the
  // payload decides: one set with enough priced products will do. During loading the filter is
  // shown in advance, except for the zh region, and without a payload after loading it is hidden.
  const offersSealed =
    product === 'sealed' ||
    (payload
      ? payload.sealedSets.some(({ pricedCount }) => pricedCount >= SEALED_MOVERS_MIN_PRODUCTS)
      : loading && region !== 'zh');

  // Each `field` must be a key of `choices`, since it picks both the value shown and the one
  // replaced. `texts` is the middle of the translation key: 'gainers' becomes
  // `components.market.filter.gainers`. The const assertions keep these as literal types, which
  // the lookup in `choices` needs.
  const filters = [
    { name: 'a11y.priceMove', field: 'direction', options: DIRECTIONS, texts: 'market.filter' },
    ...(offersSealed
      ? [
          {
            name: 'components.filterCardsModal.product',
            field: 'product',
            options: PRODUCTS,
            texts: 'market.filter',
          } as const,
        ]
      : []),
    { name: 'a11y.timeRange', field: 'window', options: INDEX_WINDOWS, texts: 'priceHistory.timeframes' },
  ] as const;
  // A change that brings no value is ignored, so every filter keeps one option chosen.
  const header = (
    <div className={styles.filters}>
      {filters.map(({ name, field, options, texts }) => (
        <ToggleButtonGroup<string>
          key={field}
          accessibilityLabel={t(name)}
          options={options.map((value) => ({ value, label: t(`components.${texts}.${value}`) }))}
          value={choices[field]}
          onChange={(chosen) => chosen && setChoices({ ...choices, [field]: chosen })}
          small
          fullWidth
          equalWidth
        />
      ))}
    </div>
  );

  // What the list shows when it has no rows. With a payload this means that no set fits the
  // filters, whatever loading and error say. The skeleton and the retry button are for when there
  // is no payload at all.
  const empty = payload ? (
    <MarketStateView kind="empty" message={t('screens:setMoversList.empty')} />
  ) : loading ? (
    <SetRowsSkeleton />
  ) : error ? (
    <MarketStateView
      kind="error"
      message={t('screens:setIndex.loadFailed')}
      onRetry={retry}
      retryA11y={t('screens:setIndex.retryA11y')}
    />
  ) : (
    <MarketStateView kind="empty" message={t('screens:setMoversList.empty')} />
  );
  // Each row gets the same window that the ranking used, so the change it shows is the one it was
  // ranked by. The set id serves as the key, which requires that a set appears only once in the
  // ranking. A row's set is looked up in `byId`, the same map the ranking was given.
  return (
    <ListPage
      rowHeight={ROW_HEIGHT}
      header={header}
      data={ranked}
      keyExtractor={({ setId }) => String(setId)}
      renderItem={(entry) => (
        <SetMoverRow
          set={byId.get(entry.setId)}
          entry={entry}
          changeKey={window}
          onPress={() =>
            navigate('Set', { setId: entry.setId, ...(product === 'sealed' && { productType: 2 }) })
          }
        />
      )}
      empty={empty}
    />
  );
}
