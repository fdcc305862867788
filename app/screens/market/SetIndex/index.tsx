/** The worth of a set day by day, and its place among the others. */
import { useCallback, useState } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { useChartFormat } from '@app/components/market/Chart';
import { IndexChart, IndexChartSkeleton } from '@app/components/market/IndexChart';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SetIdentity } from '@app/components/market/SetIdentity';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { SegmentedTabs } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useSet } from '@app/lib/catalog/hooks';
import { asCategory } from '@app/lib/catalog/queries';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { CATEGORY_REGION, toItemId, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { isTimeframe, type Timeframe } from '@app/lib/market/chart';
import { setIndexStore } from '@app/lib/market/files';
import { resolveIndexTimeframe, useIndexFile, useNow } from '@app/lib/market/hooks';
import {
  availableProducts,
  findSealedSet,
  findSet,
  formatDay,
  oldestMs,
  resolveProduct,
  setTrend,
  windowsEnd,
  type SetIndexPayload,
} from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';
import { readSetValueTimeframe } from '@app/lib/market/setValueTimeframe';
import type { RouteParams } from '@app/navigation/routes';
import { formatLevel } from '../formatLevel';
import { AboutBlock, Page } from '../Page';
import styles from '../market.module.css';
import { SetStats } from './SetStats';
import { VsMarketLine, VsMarketPlaceholder } from './VsMarketLine';

type Product = 'cards' | 'sealed';

/**
 * The blocks appear in this order, and each needs a title and a body among the translations:
 * `what` for cards reads `screens:setIndex.about.whatTitle` and `whatBody`.
 */
const ABOUT = {
  cards: { texts: 'about', blocks: ['what', 'how', 'history', 'priced'] },
  sealed: { texts: 'aboutSealed', blocks: ['what', 'how', 'priced'] },
};

export default function SetIndex() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'SetIndex'>>();
  // Taken from the route once, on mount. Later changes to the params don't move an open screen to
  // another set or region.
  const [opened] = useState(() => ({
    setId: toItemId(params?.setId),
    categoryId: asCategory(params?.categoryId),
  }));
  const { setId, categoryId } = opened;
  // The product asked for, which isn't necessarily the one shown. Anything but 'sealed' in the
  // route, or nothing at all, asks for cards.
  const [product, setProduct] = useState<Product>(params?.product === 'sealed' ? 'sealed' : 'cards');
  // A valid timeframe in the route goes before the one from readSetValueTimeframe.
  const [timeframe, setTimeframe] = useState<Timeframe>(() =>
    isTimeframe(params?.timeframe) ? params.timeframe : readSetValueTimeframe(),
  );

  const region = CATEGORY_REGION[categoryId];
  const { set, loading: setLoading } = useSet(setId);
  const { payload, loading, error, retry } = useIndexFile(setIndexStore, categoryId);
  // What the payload has for this set. 'both' is filtered out because it has no tab here, and
  // without a set id nothing is offered.
  const offered = (setId === null ? [] : availableProducts(payload, setId)).filter(
    (each): each is Product => each !== 'both',
  );
  // The product asked for, settled against those on offer. Null sends the screen to its loading,
  // error or empty state. The cast relies on the filter above having removed 'both'.
  const shown = resolveProduct(product, offered) as Product | null;
  // Until a payload is there, the title follows the product asked for. With a payload that has
  // nothing to show for the set, it falls back to cards. The error texts are chosen by it too.
  const titled = shown ?? (payload ? 'cards' : product);
  useTitle(t(`components.market.${titled === 'sealed' ? 'sealedTrend' : 'setValue'}.label`));

  // While loading, both tabs appear with the product asked for, as it isn't known yet what is on
  // offer. After that they appear only if there is a choice.
  const tabs = (value: Product) => (
    <SegmentedTabs<Product>
      options={[
        { value: 'cards', label: t('screens:set.cards'), icon: 'cards-outline' },
        { value: 'sealed', label: t('screens:set.sealed'), icon: 'package-variant-closed' },
      ]}
      value={value}
      onChange={setProduct}
    />
  );
  // A payload with something to show comes first, so it stays on screen even if loading or error
  // is set as well. The last branch covers a payload without this set. The key on Index mounts it
  // anew when the product changes, so no state inside the chart carries over from cards to sealed.
  // The timeframe survives the switch because it is held here.
  return (
    <Page>
      <SetIdentity set={set} loading={setLoading} regionName={t(regionLabelKey(region))} />
      {payload && shown && setId !== null ? (
        <>
          {offered.length > 1 && tabs(shown)}
          <Index
            key={shown}
            {...{ setId, categoryId, payload, timeframe, setTimeframe }}
            regionName={t(regionNameKey(region))}
            product={shown}
            setName={set?.name ?? ''}
          />
        </>
      ) : loading ? (
        <>
          {tabs(product)}
          <IndexChartSkeleton belowHeader={<VsMarketPlaceholder />} />
        </>
      ) : error ? (
        <MarketStateView
          kind="error"
          message={t(
            titled === 'sealed' ? 'components.priceHistory.loadFailed' : 'screens:setIndex.loadFailed',
          )}
          onRetry={retry}
          retryA11y={t(
            titled === 'sealed' ? 'components.priceHistory.retryLoadingA11y' : 'screens:setIndex.retryA11y',
          )}
        />
      ) : (
        <MarketStateView kind="empty" message={t('screens:setIndex.notIndexed')} />
      )}
    </Page>
  );
}

interface IndexProps {
  setId: number;
  setName: string;
  categoryId: CategoryId;
  product: Product;
  payload: SetIndexPayload;
  timeframe: Timeframe;
  setTimeframe: (timeframe: Timeframe) => void;
  regionName: string;
}

/**
 * The chart and the figures below it both report a choice through setTimeframe, so a press in
 * either moves both. The chart is given the timeframe as chosen, the figures the one that
 * resolveIndexTimeframe settles on for this series.
 */
function Index(props: IndexProps) {
  const { setId, setName, categoryId, product, payload, timeframe, setTimeframe, regionName } = props;
  const { t } = useTranslation();
  // The one end from which the chart, the market line and the figures all count back. With
  // different ends, their changes over the same window could disagree.
  const now = windowsEnd(payload, useNow());
  const money = useChartFormat().formatValue;
  // Cards are worth an amount of money, whereas sealed products have only an index level.
  const formatValue = product === 'sealed' ? formatLevel : money;
  // The assertion relies on SetIndex, which renders this only for a product on offer for the set.
  // Used elsewhere without that check, this could throw.
  const { series } = setTrend(payload, setId, product)!;
  // The chart passes in the timeframe for the line. The callback keeps its identity until its data
  // changes, so a render for another reason doesn't hand the chart a new function.
  const renderBelowHeader = useCallback(
    (shown: Timeframe) => <VsMarketLine {...{ categoryId, product, series, now }} timeframe={shown} />,
    [categoryId, product, series, now],
  );
  const { texts, blocks } = ABOUT[product];
  return (
    <>
      <IndexChart
        points={series}
        now={now}
        formatValue={formatValue}
        summarize={(move) =>
          t(`screens:setIndex.chartSummary${product === 'sealed' ? 'Sealed' : ''}`, { set: setName, move })
        }
        renderBelowHeader={renderBelowHeader}
        chosenTimeframe={timeframe}
        onSelectTimeframe={setTimeframe}
      />
      <SetStats
        {...{ setId, product, payload, series, now, formatValue, regionName }}
        timeframe={resolveIndexTimeframe(timeframe, oldestMs(series), now)}
        onSelectTimeframe={setTimeframe}
      />
      <Footnote {...{ setId, product, payload }} />
      <hr className={styles.rule} />
      {blocks.map((block) => (
        <AboutBlock
          key={block}
          title={t(`screens:setIndex.${texts}.${block}Title`)}
          body={t(`screens:setIndex.${texts}.${block}Body`, { set: setName })}
        />
      ))}
    </>
  );
}

/** How many of the set's items have a price in the index, and the index's date. */
function Footnote({ setId, product, payload }: Pick<IndexProps, 'setId' | 'product' | 'payload'>) {
  const { t, currentLanguage } = useTranslation();
  // Only the lookup for the product shown is made. If it finds no set, the count is left out of
  // the text.
  const cards = product === 'cards' ? findSet(payload, setId) : null;
  const sealed = product === 'sealed' ? findSealedSet(payload, setId) : null;
  // The first ten characters of a timestamp that starts with YYYY-MM-DD are its day. If the text
  // is empty, the date is left out.
  const day = payload.generatedAt.slice(0, 10);
  // Missing parts are null, false or empty text. They are filtered out before joining, so that no
  // separator is left over.
  const parts = [
    cards && t('screens:setIndex.pricedCount', { priced: cards.pricedCount, total: cards.cardCount }),
    sealed &&
      t('screens:setIndex.sealedPricedCount', { priced: sealed.pricedCount, total: sealed.productCount }),
    day && t('components.market.updated', { date: formatDay(day, currentLanguage) }),
  ];
  return (
    <CustomText as="p" variant="caption" className={styles.subtle}>
      {parts.filter(Boolean).join(' · ')}
    </CustomText>
  );
}
