/*
 * Shows the head of a list: cover and totals, the ways to analytics and sales, a chart of the
 * value, and the rarities that filter the cards. The worth from `useSteadyValues` and the counts
 * of the list are merged into one object, which the totals and the rarities share, so both work
 * from the same figures. The chart gets its total on its own, along with whether that total is
 * settled.
 */
import type { ListHeaderProps } from '@app/components/cards/CardList';
import { AnalyticsEntryRow, EntryRows, SoldEntryRow } from '@app/components/analytics/EntryRows';
import { CachedImage } from '@app/components/ui/CachedImage';
import { CollectionStats, CopyRarities } from '@app/components/lists/CollectionStats';
import { PortfolioChart } from '@app/components/market/PortfolioChart';
import { Pressable } from '@app/components/ui/Pressable';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { serverListId } from '@app/lib/portfolioHistory/series';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import { useHasSales, type IndexedList } from '@app/lib/userData/hooks';
import { useAppState } from '@app/store/useAppState';
import styles from './CollectionList.module.css';
import { useSteadyValues } from './useSteadyValues';

/** A list's cover with its totals. A tap tells what the value takes in. */
export function CollectionListHeader({ list, filter, setFilter }: ListHeaderProps & { list: IndexedList }) {
  const { t } = useTranslation();
  const cover = resolveStoredImageUrl(list.image);
  // `isSettled` is taken out because only the chart wants it; the rest is spread into the props of
  // two components.
  const { isSettled, ...worth } = useSteadyValues(list.id);
  const stats = { ...worth, counts: list.counts };
  // The hook stands before the flag, so that it runs in every render. The other way round, `&&`
  // would skip it while the flag is off.
  const hasSales = useHasSales(list.id) && COST_BASIS_SOLD_ENABLED;
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  // Null where the list has no id on the server; the chart is then left out, as it is for a
  // signed-out user or a list without copies. Its total is null while the values load and 0 if
  // they came without an entry for the list, so that waiting isn't taken for a worth of nothing.
  const serverId = serverListId(list.id);
  const explanation = t('components.listHeader.variantValuesIncluded');
  return (
    <>
      <Pressable aria-description={explanation} className={styles.totals} onPress={() => notify(explanation)}>
        {cover && <CachedImage uri={cover} fit="cover" className={styles.cover} />}
        <CollectionStats {...stats} id={list.id} overlay={cover !== null} />
      </Pressable>
      <EntryRows>
        <AnalyticsEntryRow listId={list.id} />
        {hasSales && <SoldEntryRow listId={list.id} />}
      </EntryRows>
      {uid !== null && serverId !== null && list.counts.totalCount > 0 && (
        <div className={styles.chart}>
          <PortfolioChart
            uid={uid}
            listId={serverId}
            categoryId={null}
            product="all"
            total={{ usd: stats.loading ? null : (stats.values?.totalValue ?? 0), isSettled }}
            compact
          />
        </div>
      )}
      <CopyRarities {...stats} filter={filter} setFilter={setFilter} layoutKey={`list:${list.id}`} />
    </>
  );
}
