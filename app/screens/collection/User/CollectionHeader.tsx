/*
 * Adds up what the user owns and shows it above the lists as figures, entry rows, a chart and
 * rarities. Copies are counted here from the owned map, while the money value comes from the
 * joined list values. Both go into one stats object, and the total derived from it feeds the value
 * change and the chart, so these agree on what is still loading.
 */
import { useMemo } from 'react';
import { useNavigation } from '@react-navigation/core';
import {
  AnalyticsEntryRow,
  EntryRows,
  HeaderEntryRow,
  SoldEntryRow,
} from '@app/components/analytics/EntryRows';
import { CollectionStats, CopyRarities } from '@app/components/lists/CollectionStats';
import { PortfolioChart } from '@app/components/market/PortfolioChart';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { toggleCollectionValueHidden, useCollectionValueHidden } from '@app/lib/collectionValue';
import { useTranslation } from '@app/lib/i18n';
import type { OwnedMap } from '@app/lib/userData/changes';
import { useHasSales, useOwnedMap } from '@app/lib/userData/hooks';
import { useListValues, useUserDataReady } from '@app/lib/userData/joinHooks';
import { ALL_LISTS } from '@app/lib/userData/joins';
import type { ListCounts } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';
import styles from './User.module.css';
import { ValueChangeRow } from './ValueChangeRow';

/** The header above the lists, with the totals of the whole collection. */
export function CollectionHeader() {
  const uid = useAppState(({ loginReducer }) => loginReducer.uid) ?? '';
  const owned = useOwnedMap();
  // The count walks through the whole map, so it is repeated just when the map has been replaced.
  const counts = useMemo(() => countAll(owned), [owned]);
  const all = useListValues('all');
  const isReady = useUserDataReady();
  // The hook stands before the feature flag, so it is called in each render even with the flag
  // off.
  const hasSales = useHasSales(null) && COST_BASIS_SOLD_ENABLED;
  // For a signed-in user the values count as loading until the user data is ready. With no uid
  // that wait is skipped, and all.loading decides.
  const stats = {
    counts,
    values: all.values.get(ALL_LISTS),
    loading: all.loading || (uid !== '' && !isReady),
  };
  // Null means not known yet, and zero means known but without a value. Mixing them up would make
  // a loading collection look worthless.
  const total = {
    usd: stats.loading ? null : (stats.values?.totalValue ?? 0),
    isSettled: all.isSettled,
  };
  return (
    <>
      <CollectionStats
        {...stats}
        id={uid}
        hidden={useCollectionValueHidden()}
        onToggleHidden={toggleCollectionValueHidden}
        change={uid && counts.totalCount > 0 && <ValueChangeRow uid={uid} total={total} />}
      />
      <EntryRows>
        <AnalyticsEntryRow />
        <WatchlistsEntryRow />
        {hasSales && <SoldEntryRow />}
      </EntryRows>
      {uid && counts.totalCount > 0 && (
        <div className={styles.chart}>
          <PortfolioChart uid={uid} listId={null} categoryId={null} product="all" total={total} />
        </div>
      )}
      <CopyRarities {...stats} layoutKey={`collection:${uid}`} />
    </>
  );
}

function WatchlistsEntryRow() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  return (
    <HeaderEntryRow
      icon="star-outline"
      label={t('components.watchlist.sectionTitle')}
      onPress={() => navigate('Watchlists')}
    />
  );
}

/**
 * Two entries, one with total 3 and variants a: 2, b: 1, the other with total 1 and variant a: 1,
 * give totalCount 4, uniques 2 and variantCounts a: 3, b: 1.
 */
function countAll(owned: OwnedMap): ListCounts {
  const counts: ListCounts = { totalCount: 0, uniques: owned.size, variantCounts: {} };
  for (const { total, variants } of owned.values()) {
    counts.totalCount += total;
    for (const [code, quantity] of Object.entries(variants))
      counts.variantCounts[code] = (counts.variantCounts[code] ?? 0) + quantity;
  }
  return counts;
}
