/*
 * Estimates how the worth of the given rows changed over a chosen window and states it as an
 * amount, a percentage, and the worth then and now. The window and the rows go into
 * `estimateChange`, whose result picks one of four outcomes: nothing, a text for fixed prices
 * only, a text for too little data, or the full statement. Hiding the values masks the amounts but
 * leaves the percentages.
 */
import { useMemo, useState } from 'react';
import { ANALYTICS_WINDOWS, WindowChips, type AnalyticsWindow } from '@app/components/analytics/controls';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { estimateChange } from '@app/components/cards/estimateChange';
import { HIDDEN_VALUE } from '@app/components/lists/CollectionStats/ValueHiding';
import { ChangePill } from '@app/components/market/ChangePill';
import { CustomText } from '@app/components/ui/Text';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { signedMoney } from '@app/lib/prices/money';

interface Props extends Pick<AnalyticsTabProps, 'rows' | 'currency'> {
  /** In the order of `ANALYTICS_WINDOWS`. */
  windows?: readonly AnalyticsWindow[];
  /** The user doesn't want to see what it is worth; how it changed in percent tells nothing of that. */
  hideValues?: boolean;
  wording?: 'collection' | 'watchlist';
}

const INITIAL: AnalyticsWindow = '30d';

/** An estimate of the same copies' worth at earlier times, from the market's past prices. */
export function EstimateSection({
  rows,
  currency,
  windows = ANALYTICS_WINDOWS,
  hideValues = false,
  wording = 'collection',
}: Props) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState(INITIAL);
  // The choice may be missing from the offered windows, and then the first one offered takes its
  // place. The state isn't changed, so the choice counts again once it is offered. An empty list
  // gives undefined, for which the section renders nothing.
  const window = windows.includes(chosen) ? chosen : windows[0];
  const estimate = useMemo(() => window && estimateChange(rows, window), [rows, window]);
  // Stands after the hooks, because their number and order must be the same on each render.
  if (!window || !estimate || estimate.valueUsd <= 0) return null;

  const text = (key: string, options?: Record<string, string | number>) =>
    t(`screens:portfolioAnalytics.estimate.${key}`, options);
  const title = text('title');
  // Without a coverage there is no share to report, so the window chips are left out as well: only
  // the title and one line remain.
  if (estimate.coverage === null)
    return (
      <SectionCard title={title}>
        <CustomText as="p" className={analyticsStyles.line}>
          {text('fixedOnly')}
        </CustomText>
      </SectionCard>
    );

  // Null passes through unmasked. If it became the hidden sign, an amount that can't be formatted
  // would look like one that is merely hidden.
  const money = (shown: string | null) => shown && (hideValues ? HIDDEN_VALUE : shown);
  const change = money(signedMoney(estimate.changeUsd, currency));
  const then = money(formatConvertedPrice(estimate.pastUsd, currency));
  const now = money(formatConvertedPrice(estimate.valueUsd, currency));
  // Needs both amounts, and each window has its own text. With hidden values both places in the
  // sentence hold the hidden sign.
  const thenNow = then && now && text(`thenNow.${window}`, { then, now });
  const isWatchlist = wording === 'watchlist';
  // The coverage is a fraction and is rounded to whole percent: 0.834 gives 83.
  const coverage = text(isWatchlist ? 'coverageWatchlist' : 'coverage', {
    pct: Math.round(estimate.coverage * 100),
  });
  // The statement has the role of an image, so a screen reader gets one joined label instead of
  // loose pieces. Parts that are null are left out of it, which avoids empty places between the
  // commas.
  return (
    <SectionCard title={title} note={text(isWatchlist ? 'noteWatchlist' : 'note')}>
      <WindowChips windows={windows} value={window} onChange={setChosen} />
      {estimate.shown ? (
        <div
          role="img"
          aria-label={[change, formatPct(estimate.changePct, 1), thenNow, coverage]
            .filter(Boolean)
            .join(', ')}
          className={analyticsStyles.statement}
          data-testid="estimate-statement"
        >
          <div className={analyticsStyles.estimateRow}>
            {change && (
              <CustomText tabular numberOfLines={1} className={analyticsStyles.bigNumber}>
                {change}
              </CustomText>
            )}
            <ChangePill pct={estimate.changePct} />
          </div>
          {thenNow && <CustomText className={analyticsStyles.line}>{thenNow}</CustomText>}
          <CustomText className={analyticsStyles.caption}>{coverage}</CustomText>
        </div>
      ) : (
        <div className={analyticsStyles.statement}>
          <CustomText as="p" className={analyticsStyles.line}>
            {text('notEnough')}
          </CustomText>
        </div>
      )}
    </SectionCard>
  );
}
