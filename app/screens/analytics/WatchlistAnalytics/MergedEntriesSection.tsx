/*
 * Lists the entries that mergedRows finds among the rows, each with its version, its price and the
 * names of the lists it is on. The rows and the entries both go to useItemRows, whose function
 * supplies the common props of each line. Folding then limits how many lines are drawn.
 */
import { useMemo } from 'react';
import { AnalyticsItemRow, SectionCard } from '@app/components/analytics/sections';
import { versionLine } from '@app/components/cards/versionTexts';
import { CardRows } from '@app/components/market/Movers';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import type { WatchlistAnalyticsRow } from '@app/lib/userData/joins';
import { mergedRows } from '@app/lib/userData/watchlistAnalytics';
import { useItemRows } from '../sections/useItemRows';
import { Folding } from './Folding';

interface Props extends Pick<AnalyticsTabProps, 'currency' | 'openCard'> {
  rows: readonly WatchlistAnalyticsRow[];
  /** In the user's order of watchlists. */
  names: ReadonlyMap<string, string>;
}

/** The items that are on more than one watchlist. */
export function MergedEntriesSection({ rows, names, currency, openCard }: Props) {
  const { t } = useTranslation();
  const entries = useMemo(() => mergedRows(rows), [rows]);
  const itemRow = useItemRows(rows, entries, openCard);
  // This check has to stay below the hooks, because React needs the same hooks to run in every
  // render.
  if (!entries.length) return null;
  // Goes through the map of names rather than the entry's own lists, so the names keep the map's
  // order and an id without a name is left out. With names a = Trade and b = Wish, lists of [b, a]
  // give "Trade, Wish".
  const listsOf = ({ lists }: WatchlistAnalyticsRow) =>
    [...names].flatMap(([id, name]) => (lists.includes(id) ? name : [])).join(', ');
  return (
    <SectionCard
      title={t('screens:watchlistAnalytics.merged.title')}
      subtitle={t('screens:watchlistAnalytics.merged.caption')}
    >
      <Folding rows={entries} testID="merged-toggle">
        {(shown) => (
          <CardRows testID="merged-entries">
            {shown.map((entry) => (
              <AnalyticsItemRow
                key={`${entry.itemId}|${entry.versionKey}`}
                {...itemRow(entry.itemId, entries)}
                detail={versionLine(t, entry.named, entry.hasPrintings)}
                valueText={(entry.unitUsd !== null && formatConvertedPrice(entry.unitUsd, currency)) || '–'}
                note={t('screens:watchlistAnalytics.merged.lists', { lists: listsOf(entry) })}
              />
            ))}
          </CardRows>
        )}
      </Folding>
    </SectionCard>
  );
}
