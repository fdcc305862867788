/*
 * Shows the market value of a whole set: its total, its value by rarity, its most expensive cards
 * and its movers. `CardsState` hands the loaded cards to a render function, which passes them on
 * with the tab's props, and each section derives its own figures from them. The figures stay in
 * USD until they are rendered; the chosen currency only affects the formatted text. The sections
 * share no state, and only the movers keep some of their own, the time window.
 */
import { useMemo, useState } from 'react';
import { WindowChips } from '@app/components/analytics/controls';
import {
  AnalyticsItemRow,
  analyticsStyles,
  RankedBars,
  SectionCard,
} from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { shareWhole } from '@app/lib/analytics/allocation';
import { BULK_MAX_USD } from '@app/lib/analytics/selling';
import {
  chaseShares,
  priceOf,
  setHasMoveData,
  setMovers,
  setValueOf,
  topCards,
  valueByRarity,
} from '@app/lib/analytics/setValue';
import { LIST_WINDOWS, type ListWindow } from '@app/lib/analytics/types';
import { useIlliquidIds } from '@app/lib/analytics/useIlliquidIds';
import { rarityDataList } from '@app/lib/catalog/rarity';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { setIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';
import { findSet } from '@app/lib/market/indexes';
import type { SetCardRow } from '@app/lib/userData/joins';
import { MoverBlocks } from '../sections/MoverBlocks';
import { CardsState } from './CardsState';
import type { SetAnalyticsTabProps } from './types';
import { useCardRows } from './useCardRows';
import { useRarityName } from './useRarityName';
import styles from './SetAnalytics.module.css';

/**
 * The sections take the loaded cards as a plain list, so they don't have to handle the loading
 * state that `setCards` carries.
 */
type Props = SetAnalyticsTabProps & { cards: readonly SetCardRow[] };

const TOP_SHOWN = 10;
const MOVERS_SHOWN = 5;
/**
 * Built once when the module loads, so the array keeps one identity and the memo in `RarityCard`
 * needn't list it as a dependency.
 */
const RARITIES = rarityDataList.map(({ id }) => id);

/** The market of the whole set, whoever owns its cards. */
export default function SetMarketTab(props: SetAnalyticsTabProps) {
  // `ValueCard` stays outside the price check because it has its own text for a set without
  // prices. A single priced card is enough for the other three: a set of 200 cards with 1 price
  // gets all four sections.
  return (
    <CardsState setCards={props.setCards} testID="market-skeleton">
      {(cards) => (
        <>
          <ValueCard {...props} cards={cards} />
          {cards.some((card) => priceOf(card) !== null) && (
            <>
              <RarityCard {...props} cards={cards} />
              <ChaseCard {...props} cards={cards} />
              <MoversCard {...props} cards={cards} />
            </>
          )}
        </>
      )}
    </CardsState>
  );
}

function ValueCard({ cards, setId, set, currency, openSetIndex }: Props) {
  const { t } = useTranslation();
  const { valueUsd, priced, total, bulk } = useMemo(() => setValueOf(cards), [cards]);
  // The index file is requested by category, not by set, so this set still has to be looked up in
  // it. The chart button is rendered only if `findSet` returns an entry.
  const { payload } = useIndexFile(setIndexStore, set.categoryId);
  // Either text may be missing, which the markup checks for: without `value` the big number is
  // left out while the line of counts stays, and without `price` the bulk line goes.
  const value = formatConvertedPrice(valueUsd, currency);
  const price = formatConvertedPrice(BULK_MAX_USD, currency);
  return (
    <SectionCard
      title={t('screens:setAnalytics.market.valueTitle')}
      note={priced > 0 ? t('screens:setAnalytics.market.note') : undefined}
    >
      <div className={styles.facts}>
        {priced === 0 ? (
          <CustomText as="p" className={analyticsStyles.lineStrong} data-testid="no-prices">
            {t('screens:setAnalytics.market.noPrices')}
          </CustomText>
        ) : (
          value && (
            <CustomText
              as="p"
              tabular
              numberOfLines={1}
              minimumFontScale={0.6}
              className={analyticsStyles.bigNumber}
              data-testid="set-value"
            >
              {value}
            </CustomText>
          )
        )}
        <CustomText as="p" className={analyticsStyles.caption}>
          {t('screens:setAnalytics.market.priced', {
            priced: formatLocaleNumber(priced),
            total: formatLocaleNumber(total),
          })}
        </CustomText>
        {bulk > 0 && price && (
          <CustomText as="p" className={analyticsStyles.caption}>
            {t('screens:setAnalytics.market.bulk', { count: bulk, price })}
          </CustomText>
        )}
      </div>
      {findSet(payload, setId) && (
        <Button
          compact
          icon="chart-line"
          testID="set-index-link"
          className={styles.inlineButton}
          onPress={openSetIndex}
        >
          {t('screens:setAnalytics.market.chart')}
        </Button>
      )}
    </SectionCard>
  );
}

function RarityCard({ cards, set, currency }: Props) {
  const { t } = useTranslation();
  const nameOf = useRarityName(set);
  const { rows, unpriced } = useMemo(() => valueByRarity(cards, RARITIES), [cards]);
  // Keeps a missing price as null, so that it can be left out instead of being shown as an amount
  // of zero.
  const money = (usd: number | null) => (usd === null ? null : formatConvertedPrice(usd, currency));
  return (
    <SectionCard
      title={t('screens:setAnalytics.market.rarityTitle')}
      note={unpriced > 0 ? t('screens:setAnalytics.market.rarityUnpriced', { count: unpriced }) : undefined}
    >
      <RankedBars
        testID="rarity-bars"
        rows={rows.map(({ key, valueUsd, share, cards: count, medianUsd, topUsd }) => {
          // The prices are shown as a pair or not at all. With both, the detail reads count, ' ·
          // ', prices; with one missing, `filter` drops the empty slot and the count stands alone
          // without a separator.
          const [median, top] = [money(medianUsd), money(topUsd)];
          return {
            key,
            label: nameOf(key),
            valueText: money(valueUsd) ?? undefined,
            detail: [
              t('screens:setAnalytics.market.rarityCount', { count }),
              median && top && t('screens:setAnalytics.market.rarityPrices', { median, top }),
            ]
              .filter(Boolean)
              .join(' · '),
            share,
          };
        })}
      />
    </SectionCard>
  );
}

function ChaseCard({ cards, currency, openCard }: Props) {
  const { t } = useTranslation();
  const shares = useMemo(() => chaseShares(cards), [cards]);
  // The markup reads each price with `priceOf(card)!`, so this list must hold priced cards only.
  const top = useMemo(() => topCards(cards, TOP_SHOWN), [cards]);
  // `top` serves twice: here its items are loaded, and in each row it is the block to leaf
  // through. A tap on the third card opens all the ids of `top` at index 2.
  const cardRow = useCardRows(top, openCard);
  return (
    <SectionCard title={t('screens:setAnalytics.market.chaseTitle')}>
      {shares.length > 0 && (
        <div className={styles.facts}>
          {shares.map(({ count, share }) => (
            <CustomText key={count} as="p" className={analyticsStyles.line}>
              {t('screens:setAnalytics.market.chaseShare', { count, pct: shareWhole(share) })}
            </CustomText>
          ))}
        </div>
      )}
      <CardRows testID="top-cards">
        {top.map((card) => (
          <AnalyticsItemRow
            key={card.itemId}
            {...cardRow(card.itemId, top)}
            valueText={formatConvertedPrice(priceOf(card)!, currency)}
            secondaryText={card.owned ? t('screens:setAnalytics.market.owned') : null}
          />
        ))}
      </CardRows>
    </SectionCard>
  );
}

function MoversCard({ cards, heldRegions, currency, openCard }: Props) {
  const { t } = useTranslation();
  // Shadows the browser's global `window` throughout this component.
  const [window, setWindow] = useState<ListWindow>('7d');
  const illiquid = useIlliquidIds(heldRegions);
  const { gainers, losers } = useMemo(
    () => setMovers(cards, window, MOVERS_SHOWN, illiquid),
    [cards, window, illiquid],
  );
  // One lookup serves both blocks. Which block a tap leafs through is decided later, by the second
  // argument of `itemRow`, so gainers and losers needn't be mixed there.
  const itemRow = useCardRows([...gainers, ...losers], openCard);
  // The chips stay when there are no movers, so another window can be chosen. The text then tells
  // a window with price moves but no movers from one without enough data.
  return (
    <SectionCard title={t('screens:setAnalytics.market.moversTitle')}>
      <WindowChips windows={LIST_WINDOWS} value={window} onChange={setWindow} />
      {gainers.length + losers.length === 0 && (
        <CustomText as="p" className={analyticsStyles.caption}>
          {t(
            setHasMoveData(cards, window)
              ? 'screens:setAnalytics.market.moversEmpty'
              : 'screens:portfolioAnalytics.estimate.notEnough',
          )}
        </CustomText>
      )}
      <MoverBlocks {...{ gainers, losers, currency, itemRow }} />
    </SectionCard>
  );
}
