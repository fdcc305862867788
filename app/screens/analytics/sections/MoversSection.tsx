/*
 * Ranks the owned items by their price moves in the chosen window and hands the winners and losers
 * to `MoverBlocks`. When neither exists, a line tells whether nothing moved or data is lacking.
 * The window chips stay in view in each case, so that another window can be tried.
 */
import { useMemo, useState } from 'react';
import { WindowChips } from '@app/components/analytics/controls';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { CustomText } from '@app/components/ui/Text';
import { hasMoveData, rankOwnedMovers } from '@app/lib/analytics/ownedMovers';
import { LIST_WINDOWS, type AnalyticsTabProps, type ListWindow } from '@app/lib/analytics/types';
import type { ItemId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { MoverBlocks } from './MoverBlocks';
import { useItemRows } from './useItemRows';

interface Props extends Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openList' | 'openCard'> {
  /** Seldom traded items, which are left out. Null while they aren't known. */
  illiquid: ReadonlySet<ItemId> | null;
}

/**
 * The limit handed to the ranking; the full list is reached through the section's action, with the
 * same window.
 */
const SHOWN = 3;

/** The user's items that rose and fell most. */
export function MoversSection({ rows, illiquid, currency, openList, openCard }: Props) {
  const { t } = useTranslation();
  const [window, setWindow] = useState<ListWindow>('7d');
  // While `illiquid` is null the ranking runs without that filter, so the shown items may change
  // once the set arrives.
  const { gainers, losers } = useMemo(
    () => rankOwnedMovers(rows, window, SHOWN, illiquid ?? undefined),
    [rows, window, illiquid],
  );
  const hasMovers = gainers.length + losers.length > 0;
  // The data check runs only without movers. Move data without a ranked item gives the "empty"
  // text, no move data the "not enough" text.
  const nothing = useMemo(
    () => (hasMovers ? null : hasMoveData(rows, window) ? 'movers.empty' : 'estimate.notEnough'),
    [hasMovers, rows, window],
  );
  // Both blocks are looked up together, so one catalogue query serves all rows.
  const itemRow = useItemRows(rows, [...gainers, ...losers], openCard);

  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.movers.title')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={hasMovers ? () => openList({ kind: 'movers', window }) : undefined}
    >
      <WindowChips windows={LIST_WINDOWS} value={window} onChange={setWindow} />
      {nothing && (
        <CustomText as="p" className={analyticsStyles.caption}>
          {t(`screens:portfolioAnalytics.${nothing}`)}
        </CustomText>
      )}
      <MoverBlocks {...{ gainers, losers, currency, itemRow }} />
    </SectionCard>
  );
}
