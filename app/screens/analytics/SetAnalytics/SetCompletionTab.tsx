/*
 * Shows how far the user has come with a set and what the rest would cost. CardsState supplies the
 * loaded cards, and each section derives its own figures from that same array, memoized on it. The
 * sections share no state, so one can be changed or moved without the others. Those that show
 * money format it in the currency from the tab's props, and leave the amount out if it can't be
 * formatted.
 */
import { useMemo } from 'react';
import {
  AnalyticsItemRow,
  analyticsStyles,
  RankedBars,
  SectionCard,
} from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { sharePercentText, shareWhole } from '@app/lib/analytics/allocation';
import {
  completionByRarity,
  costCurve,
  masterSetCost,
  missingChase,
  setProgress,
  watchedMissing,
  type Progress,
} from '@app/lib/analytics/setProgress';
import { priceOf } from '@app/lib/analytics/setValue';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { SetCardRow } from '@app/lib/userData/joins';
import { ActivitySection } from '../sections/ActivitySection';
import { CardsState } from './CardsState';
import { CompletionCurve } from './CompletionCurve';
import type { SetAnalyticsTabProps } from './types';
import { useCardRows } from './useCardRows';
import { useRarityName } from './useRarityName';
import styles from './SetAnalytics.module.css';

type Props = SetAnalyticsTabProps & { cards: readonly SetCardRow[] };

/**
 * The number of missing cards asked for before the user has to open the full list.
 */
const CHASE_SHOWN = 5;

/**
 * A group without cards has a share of 0, where the division would give NaN. Owning 3 of 12 gives
 * 0.25.
 */
const shareOf = ({ owned, total }: Progress) => (total > 0 ? owned / total : 0);

/** How complete the set is, and what finishing it costs. */
export default function SetCompletionTab(props: SetAnalyticsTabProps) {
  return (
    <CardsState setCards={props.setCards} testID="completion-skeleton">
      {(cards) => (
        <>
          <ProgressCard cards={cards} />
          <CostCard {...props} cards={cards} />
          <RarityCard {...props} cards={cards} />
          <ChaseCard {...props} cards={cards} />
          <WatchedNote cards={cards} />
          <ActivitySection listId={null} setId={props.setId} />
        </>
      )}
    </CardsState>
  );
}

/**
 * Returns a function rather than a text, because its callers format many groups in one render and
 * can't call a hook inside a loop.
 */
function useProgressText() {
  const { t } = useTranslation();
  return ({ owned, total }: Progress) =>
    t('screens:setAnalytics.completion.progress', {
      owned: formatLocaleNumber(owned),
      total: formatLocaleNumber(total),
    });
}

function ProgressCard({ cards }: Pick<Props, 'cards'>) {
  const { t } = useTranslation();
  const progressText = useProgressText();
  const progress = useMemo(() => setProgress(cards), [cards]);
  return (
    <SectionCard title={t('screens:setAnalytics.completion.progressTitle')}>
      <RankedBars
        testID="set-progress"
        rows={(['base', 'master', 'secret'] as const).flatMap((key) => {
          const part = progress[key];
          // A part that the set doesn't have is dropped instead of being shown as a bar at zero.
          // The others keep the order of the keys.
          return part
            ? {
                key,
                label: t(`screens:setAnalytics.completion.${key}`),
                valueText: progressText(part),
                share: shareOf(part),
              }
            : [];
        })}
      />
    </SectionCard>
  );
}

/**
 * Puts two separate reckonings side by side: the curve with its marks and tail, and the cost of
 * the master set, which has its own count of cards without a price.
 */
function CostCard({ cards, currency }: Props) {
  const { t } = useTranslation();
  const curve = useMemo(() => costCurve(cards), [cards]);
  const master = useMemo(() => masterSetCost(cards), [cards]);
  const { points, marks, tail, missing, unpriced } = curve;
  const text = (key: string, options: Record<string, string | number>) =>
    t(`screens:setAnalytics.completion.${key}`, options);
  const money = (usd: number) => formatConvertedPrice(usd, currency);

  // A single point makes no line. The curve and the note on market prices need at least two.
  const isPriced = points.length > 1;
  // The sentences for the marks, used both as visible lines and as the chart's spoken label. A
  // mark whose amount can't be formatted is left out here, but keeps its label on the curve, where
  // labels are matched to marks by position.
  const reached = marks.flatMap(({ pct, spentUsd }) => {
    const price = money(spentUsd);
    return price === null ? [] : text('reach', { pct, price });
  });
  // The total gets a line of its own just when some cards have no price and there is a curve.
  const cost = isPriced && unpriced > 0 ? money(curve.costUsd) : null;
  // A cost of zero is treated as no cost to state, so the line is left out.
  const masterCost = master.costUsd > 0 ? money(master.costUsd) : null;
  const title = t('screens:setAnalytics.completion.curveTitle');
  // With nothing missing, one sentence replaces the curve and its facts. The facts on the master
  // set stand outside that choice and appear either way. A mark's pct is a percentage, while
  // sharePercentText is given a share: 50 is passed as 0.5.
  return (
    <SectionCard
      title={title}
      note={isPriced ? t('screens:portfolioAnalytics.completion.atMarket') : undefined}
    >
      {missing === 0 ? (
        <CustomText as="p" className={analyticsStyles.caption} data-testid="set-complete">
          {t('screens:portfolioAnalytics.completion.missingEmpty')}
        </CustomText>
      ) : (
        <>
          {isPriced && (
            <CompletionCurve
              points={points}
              marks={marks}
              markLabels={marks.map(({ pct }) => sharePercentText(pct / 100))}
              accessibilityLabel={[title, ...reached].join(', ')}
            />
          )}
          <Facts
            lines={reached}
            strong={cost && text('cost', { price: cost })}
            more={tail && text('tail', { count: tail.count, pct: shareWhole(tail.share) })}
            quiet={unpriced > 0 && text('unpriced', { count: unpriced })}
          />
        </>
      )}
      <Facts
        lines={masterCost ? [text('masterCost', { price: masterCost })] : []}
        quiet={master.unpriced > 0 && text('masterUnpriced', { count: master.unpriced })}
      />
    </SectionCard>
  );
}

/**
 * The values may be null or false, so that callers can write a condition in place. Empty ones are
 * skipped.
 */
interface FactsProps {
  lines: readonly string[];
  strong?: string | null;
  more?: string | null;
  quiet: string | false;
}

/**
 * Returns null if there is nothing to say, so that no empty block is left in the card.
 */
function Facts({ lines, strong, more, quiet }: FactsProps) {
  if (!lines.length && !strong && !more && !quiet) return null;
  // The text is its own key, so the entries of lines have to differ from each other.
  const line = (text: string, className = analyticsStyles.line) => (
    <CustomText key={text} as="p" className={className}>
      {text}
    </CustomText>
  );
  return (
    <div className={styles.facts}>
      {lines.map((text) => line(text))}
      {strong && line(strong, analyticsStyles.lineStrong)}
      {more && line(more)}
      {quiet && line(quiet, analyticsStyles.caption)}
    </div>
  );
}

function RarityCard({ cards, set, currency }: Props) {
  const { t } = useTranslation();
  const nameOf = useRarityName(set);
  const progressText = useProgressText();
  // One entry for each bar, in the order that completionByRarity gives them.
  const rarities = useMemo(() => completionByRarity(cards), [cards]);
  return (
    <SectionCard title={t('screens:setAnalytics.completion.rarityTitle')}>
      <RankedBars
        testID="rarity-completion"
        rows={rarities.map((rarity) => {
          const { key, costUsd, unpriced, complete } = rarity;
          // Zero means that no cost is known or none is left; either way no amount is shown. What
          // has no price is counted in the detail line instead.
          const amount = costUsd > 0 ? formatConvertedPrice(costUsd, currency) : null;
          // Being complete comes first, then the cost. A rarity that is incomplete and has no
          // amount shows no value, just its progress and the number of unpriced cards.
          return {
            key,
            label: nameOf(key),
            valueText: complete
              ? `✓ ${t('screens:portfolioAnalytics.completion.complete')}`
              : amount
                ? t('screens:portfolioAnalytics.completion.cost', { amount })
                : undefined,
            detail: [
              progressText(rarity),
              unpriced > 0 && t('screens:portfolioAnalytics.completion.unpriced', { count: unpriced }),
            ]
              .filter(Boolean)
              .join(' · '),
            share: shareOf(rarity),
          };
        })}
      />
    </SectionCard>
  );
}

/**
 * Shows a few of the missing cards and leads to the full list of them.
 */
function ChaseCard({ cards, setId, set, currency, openList, openCard }: Props) {
  const { t } = useTranslation();
  const chase = useMemo(() => missingChase(cards, CHASE_SHOWN), [cards]);
  // Counts all missing cards, with or without a price, because the full list is of those. With 12
  // missing and 5 shown, the action is offered; with 3 missing and 3 shown, there is nothing more
  // to see.
  const missing = useMemo(() => cards.filter(({ owned }) => !owned).length, [cards]);
  const cardRow = useCardRows(chase, openCard);
  // Has to stay below the hooks, which must run in the same order on each render.
  if (!chase.length) return null;
  // The exclamation mark after priceOf relies on missingChase choosing cards that have a price. If
  // that selection changes, this has to change with it.
  return (
    <SectionCard
      title={t('screens:setAnalytics.completion.chaseTitle')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={
        missing > chase.length ? () => openList({ kind: 'missing', setId, setName: set.name }) : undefined
      }
    >
      <CardRows testID="missing-chase">
        {chase.map((card) => (
          <AnalyticsItemRow
            key={card.itemId}
            {...cardRow(card.itemId, chase)}
            valueText={formatConvertedPrice(priceOf(card)!, currency)}
          />
        ))}
      </CardRows>
    </SectionCard>
  );
}

function WatchedNote({ cards }: Pick<Props, 'cards'>) {
  const { t } = useTranslation();
  const count = useMemo(() => watchedMissing(cards), [cards]);
  // Without a watched card among the missing, the note is left out altogether instead of stating a
  // zero.
  if (!count) return null;
  return (
    <div className={analyticsStyles.callout} data-testid="watched-missing">
      <MaterialDesignIcons name="star-outline" size={20} />
      <CustomText as="p" className={analyticsStyles.calloutText}>
        {t('screens:setAnalytics.completion.watched', { count })}
      </CustomText>
    </div>
  );
}
