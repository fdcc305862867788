/*
 * Suggests what to sell: spare copies, low-value cards and cards whose price has risen, with a
 * note on those that hardly sell. SellingTab picks the cards by product and grading and loads the
 * illiquid ids once, for both the run-ups and the note. Each card computes its own result from the
 * same rows and falls back to a quiet sentence when there is nothing to report. The note
 * disappears instead.
 */
import { useMemo, useState } from 'react';
import { WindowChips } from '@app/components/analytics/controls';
import { AnalyticsItemRow, analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { hasMoveData } from '@app/lib/analytics/ownedMovers';
import {
  bulk,
  BULK_MAX_USD,
  duplicates,
  illiquidShare,
  RUN_UP_WINDOWS,
  runUps,
  type RunUpWindow,
} from '@app/lib/analytics/selling';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useIlliquidIds } from '@app/lib/analytics/useIlliquidIds';
import type { ItemId } from '@app/lib/catalog/regions';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { Later } from '../FetchedTab';
import { useItemRows } from '../sections/useItemRows';

type Props = Pick<
  AnalyticsTabProps,
  'rows' | 'region' | 'heldRegions' | 'product' | 'grading' | 'currency' | 'openList' | 'openCard'
>;

/** Copies that the user could sell. */
export default function SellingTab(props: Props) {
  const { rows, region, heldRegions, product, grading } = props;
  // The array is memoised so that a single chosen region doesn't produce a new argument for the
  // hook on each render.
  const illiquid = useIlliquidIds(useMemo(() => (region ? [region] : heldRegions), [region, heldRegions]));
  // Sealed products leave out duplicates and bulk, and a view of graded cards leaves out
  // everything but duplicates.
  return (
    <div className={analyticsStyles.tab}>
      {product !== 'sealed' && <DuplicatesCard {...props} />}
      {grading !== 'graded' && (
        <Later>
          {product !== 'sealed' && <BulkCard {...props} />}
          <RunUpsCard {...props} illiquid={illiquid} />
          <IlliquidNote rows={rows} illiquid={illiquid} />
        </Later>
      )}
    </div>
  );
}

/** A sentence; `quiet` is for one that asks for no action. */
const Line = ({ children, quiet = false }: { children: string; quiet?: boolean }) => (
  <CustomText as="p" className={quiet ? analyticsStyles.caption : analyticsStyles.line}>
    {children}
  </CustomText>
);

function DuplicatesCard({ rows, currency, openList }: Props) {
  const { t } = useTranslation();
  const { extrasQty: count, extrasValueUsd } = useMemo(() => duplicates(rows), [rows]);
  // A total of 0 is treated as no amount, so three extras without a value read as a plain count
  // and not as three copies worth nothing.
  const amount = extrasValueUsd > 0 ? formatConvertedPrice(extrasValueUsd, currency) : null;
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.selling.duplicates.title')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={count > 0 ? () => openList({ kind: 'duplicates' }) : undefined}
    >
      <Line quiet={count === 0}>
        {count === 0
          ? t('screens:portfolioAnalytics.selling.duplicates.none')
          : amount === null
            ? t('screens:portfolioAnalytics.selling.duplicates.countOnly', { count })
            : t('screens:portfolioAnalytics.selling.duplicates.summary', { count, amount })}
      </Line>
    </SectionCard>
  );
}

function BulkCard({ rows, currency }: Props) {
  const { t } = useTranslation();
  const { qty: count, valueUsd } = useMemo(() => bulk(rows), [rows]);
  // The limit is defined in US dollars and converted for display. The full sentence needs both
  // this and the amount, so if either can't be formatted, the text falls back to the count.
  const threshold = formatConvertedPrice(BULK_MAX_USD, currency);
  const amount = valueUsd > 0 ? formatConvertedPrice(valueUsd, currency) : null;
  return (
    <SectionCard title={t('screens:portfolioAnalytics.selling.bulk.title')}>
      <Line quiet={count === 0}>
        {count === 0
          ? t('screens:portfolioAnalytics.selling.bulk.none')
          : amount === null || threshold === null
            ? t('screens:portfolioAnalytics.selling.bulk.countOnly', { count })
            : t('screens:portfolioAnalytics.selling.bulk.summary', { count, threshold, amount })}
      </Line>
    </SectionCard>
  );
}

interface Illiquid {
  /** Cards that hardly ever sell; null while they aren't known. */
  illiquid: ReadonlySet<ItemId> | null;
}

function IlliquidNote({ rows, illiquid }: Pick<Props, 'rows'> & Illiquid) {
  const { t } = useTranslation();
  // An unknown share counts as 0. Rounding comes before the check, so a share of 0.004 becomes 0
  // and hides the note, while 0.126 is shown as 13.
  const pct = useMemo(() => Math.round((illiquidShare(rows, illiquid) ?? 0) * 100), [rows, illiquid]);
  if (pct === 0) return null;
  return (
    <div className={analyticsStyles.callout} data-testid="illiquid-note">
      <MaterialDesignIcons name="information-outline" size={20} />
      <CustomText as="p" className={analyticsStyles.calloutText}>
        {t('screens:portfolioAnalytics.selling.illiquid', { pct })}
      </CustomText>
    </div>
  );
}

/**
 * Lists the cards that have risen within the chosen window, which starts at three months and is
 * kept only while the card is mounted. A new window, new rows or newly loaded illiquid ids
 * recompute the list.
 */
function RunUpsCard({ rows, illiquid, currency, openCard }: Props & Illiquid) {
  const { t } = useTranslation();
  const [window, setWindow] = useState<RunUpWindow>('3m');
  const risen = useMemo(() => runUps(rows, window, illiquid), [rows, window, illiquid]);
  // Gets the same list that is drawn below, and the returned function is called with that list
  // again for each row.
  const itemRow = useItemRows(rows, risen, openCard);
  // An empty list has two explanations: with price moves for this window nothing has risen enough
  // to be listed, and without them there is too little data to tell.
  return (
    <SectionCard title={t('screens:portfolioAnalytics.selling.runUps.title')}>
      <WindowChips windows={RUN_UP_WINDOWS} value={window} onChange={setWindow} />
      {risen.length === 0 ? (
        <Line quiet>
          {t(
            `screens:portfolioAnalytics.${hasMoveData(rows, window) ? 'selling.runUps.empty' : 'estimate.notEnough'}`,
          )}
        </Line>
      ) : (
        <CardRows>
          {risen.map(({ itemId, pct, heldValueUsd }) => {
            // If the value can't be formatted, the second text is left out and the row keeps its
            // percentage.
            const amount = formatConvertedPrice(heldValueUsd, currency);
            return (
              <AnalyticsItemRow
                key={itemId}
                {...itemRow(itemId, risen)}
                valueText={formatPct(pct, 1)}
                secondaryText={amount && t('screens:portfolioAnalytics.selling.runUps.held', { amount })}
              />
            );
          })}
        </CardRows>
      )}
    </SectionCard>
  );
}
