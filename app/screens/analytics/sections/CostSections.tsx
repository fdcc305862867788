/*
 * Builds the cost part of the analytics: the buys, then the return by set and, while no single
 * list is chosen, the return by list. The rows are grouped into return buckets first. The numeric
 * keys among the set buckets are then looked up in the catalogue, and the names found there go
 * into folding and labelling the buckets. While a wanted set is still loading, a skeleton holds
 * the place of the set section.
 */
import { useMemo } from 'react';
import { bucketLabel, shownBucketKey } from '@app/components/analytics/buckets';
import { bucketKey } from '@app/lib/analytics/allocation';
import { foldReturnBuckets, returnBy } from '@app/lib/analytics/costs';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useSetsByIds } from '@app/lib/catalog/hooks';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { BuysSection } from './BuysSection';
import { ReturnSection, ReturnSectionSkeleton } from './ReturnSection';

type Props = Pick<AnalyticsTabProps, 'rows' | 'listId' | 'listNames' | 'currency' | 'openList' | 'openCard'>;

const NO_SETS = { sets: new Map<number, never>() };
const NO_SERIES: ReadonlyMap<number, string> = new Map();

const returnsBy = (rows: Props['rows'], dimension: 'set' | 'list') =>
  returnBy(rows, (row) => bucketKey(row, dimension, NO_SETS));

/** Purchase prices against today's values, by buy, by set and by list. */
export function CostSections({ rows, listId, listNames, currency, openList, openCard }: Props) {
  const { t } = useTranslation();
  const bySet = useMemo(() => returnsBy(rows, 'set'), [rows]);
  // With one list chosen the split stays empty. Otherwise it is shown below from two buckets on,
  // since one bucket compares nothing.
  const byList = useMemo(() => (listId === null ? returnsBy(rows, 'list') : []), [rows, listId]);
  // Only keys made wholly of digits become set ids: "12" gives 12, while a key with any other
  // character is skipped, so no NaN is looked up.
  const ids = useMemo(() => bySet.flatMap(({ key }) => (/^\d+$/.test(key) ? [Number(key)] : [])), [bySet]);
  const { sets, loading } = useSetsByIds(ids);
  const names = useMemo(
    () => ({
      setNames: new Map([...sets].map(([id, { name }]) => [id, name])),
      seriesNames: NO_SERIES,
    }),
    [sets],
  );
  const shownSets = useMemo(
    () => foldReturnBuckets(bySet, (key) => shownBucketKey('set', key, names)),
    [bySet, names],
  );
  // Null for the price of 1 means that amounts can't be shown in this currency, so the whole part
  // is dropped. The check has to stay below the hooks, which must run on each render.
  if (formatConvertedPrice(1, currency) === null) return null;

  // Loading alone isn't enough to wait: once each wanted set is at hand, the section is shown even
  // if a request is still running.
  const isWaiting = loading && ids.some((id) => !sets.has(id));
  const labelOf = (dimension: 'set' | 'list') => (key: string) =>
    bucketLabel(t, dimension, key, { ...names, listNames, otherCount: 0, region: null });
  const title = t('screens:portfolioAnalytics.returnBy.set');
  return (
    <>
      <BuysSection rows={rows} currency={currency} openList={openList} openCard={openCard} />
      {isWaiting ? (
        <ReturnSectionSkeleton title={title} count={bySet.length} />
      ) : (
        shownSets.length > 0 && (
          <ReturnSection
            testID="return-by-set"
            title={title}
            buckets={shownSets}
            labelOf={labelOf('set')}
            currency={currency}
          />
        )
      )}
      {byList.length > 1 && (
        <ReturnSection
          testID="return-by-list"
          title={t('screens:portfolioAnalytics.returnBy.list')}
          buckets={byList}
          labelOf={labelOf('list')}
          currency={currency}
        />
      )}
    </>
  );
}
