/** Lists of how far the user has come with sets, and of what is missing. */
import { useMemo } from 'react';
import { StackActions, useNavigation } from '@react-navigation/core';
import { AnalyticsItemRow, RankedBars } from '@app/components/analytics/sections';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { Button } from '@app/components/ui/Button';
import { cardCoverage, filterByRegion } from '@app/lib/analytics/scope';
import { setRow, sortSets } from '@app/lib/analytics/setCompletion';
import type { AnalyticsListParams } from '@app/lib/analytics/types';
import { useItems, useSetsByIds } from '@app/lib/catalog/hooks';
import { REGION_CATEGORY } from '@app/lib/catalog/regions';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useAnalyticsRows, useMissingCards, useSetCompletion } from '@app/lib/userData/joinHooks';
import type { SetCompletionRow } from '@app/lib/userData/joins';
import { useAppState } from '@app/store/useAppState';
import type { ListProps } from '.';
import { useOpenCard } from '../openers';
import { RowsState } from '../Page';
import { SetBarRowSkeleton } from '../sections/SetBarRows';
import { ListFrame, ROW_CAP } from './ListFrame';
import styles from './PortfolioAnalyticsList.module.css';

/**
 * Sorts the user's sets, cuts them to ROW_CAP and looks up the names of those that remain. The
 * frame still gets the full count as its total, so it can differ from the number of rows.
 */
export function SetsKindList({ listId, region, sort, caption }: ListProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Completion is asked for by category, so the region is translated first. A null region passes
  // through as null.
  const completion = useSetCompletion(listId, region && REGION_CATEGORY[region]);
  const sets = useMemo(() => sortSets(completion.sets ?? [], sort), [completion.sets, sort]);
  const shown = sets.slice(0, ROW_CAP);
  const records = useSetsByIds(shown.map(({ setId }) => setId));
  // The whole list counts as loading until the first name arrives. From then on, each row without
  // a record waits by itself. With no rows there is nothing to wait for, and the empty state can
  // show.
  const isNaming = records.loading && shown.length > 0 && !shown.some(({ setId }) => records.sets.has(setId));

  // A complete set has no missing cards to list, so it opens the set's own screen. Any other opens
  // this same screen again, as the list of what is missing.
  function open({ setId, missing }: SetCompletionRow) {
    if (missing === 0) return navigation.navigate('Set', { setId });
    // The name goes along so that the next screen has a title before its own lookup is done. Nulls
    // become undefined, the way these parameters express absence.
    const params: AnalyticsListParams = {
      kind: 'missing',
      setId,
      setName: records.sets.get(setId)?.name,
      listId: listId ?? undefined,
      region: region ?? undefined,
    };
    // This screen is already the current one. Pushing puts a second one on top, so that going back
    // returns to the sets; navigating to the same name could just change the parameters in place.
    navigation.dispatch(StackActions.push('PortfolioAnalyticsList', params));
  }

  return (
    <ListFrame
      ofSets
      source={{
        loading: completion.loading || isNaming,
        error: completion.error,
        reload: completion.reload,
        unavailable: completion.sets === null,
      }}
      caption={caption}
      rows={shown}
      keyOf={({ setId }) => String(setId)}
      renderRow={(set) => {
        const record = records.sets.get(set.setId);
        // The placeholder depends on the lookup still running. Once it has ended without a record,
        // the row is drawn with a null name rather than waiting for ever.
        return (
          <div className={styles.setRow}>
            {!record && records.loading ? (
              <div data-testid="set-row-pending">
                <SetBarRowSkeleton />
              </div>
            ) : (
              <RankedBars
                rows={[setRow(set, record?.name ?? null, currency, t)]}
                onPressRow={() => open(set)}
              />
            )}
          </div>
        );
      }}
      total={sets.length}
      empty={<SetsEmpty listId={listId} region={region} />}
    />
  );
}

/** Says why there are none: without its catalogue, no card is known to belong to a set. */
function SetsEmpty({ listId, region }: Pick<ListProps, 'listId' | 'region'>) {
  const { t } = useTranslation();
  // These rows are loaded apart from the completion, so they have a loading and error state of
  // their own, which RowsState receives below.
  const { rows, ...state } = useAnalyticsRows(listId);
  const { hasCards, anyCardInCatalog } = useMemo(
    () => cardCoverage(filterByRegion(rows ?? [], region)),
    [rows, region],
  );
  // Cards are there, but the catalogue knows none of them: the text says that it isn't downloaded.
  // If it knows at least one, or there are no cards in this region, the plain empty text is used.
  const isMissing = hasCards && !anyCardInCatalog;
  const text = t(`screens:portfolioAnalytics.completion.${isMissing ? 'notDownloaded' : 'empty'}`);
  return (
    <RowsState {...state} rows={rows} empty={text}>
      <MarketStateView kind="empty" message={text} />
    </RowsState>
  );
}

/**
 * The set id is required here, unlike in the other lists; List checks it before rendering this.
 */
export function MissingKindList({ setId, listId, caption }: ListProps & { setId: number }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Null ids mean that the answer isn't available, an empty array that nothing is missing. The
  // frame is told the difference through unavailable.
  const { ids, ...state } = useMissingCards(setId, listId);
  // Memoized because the fallback and the slice would otherwise make a new array on each render,
  // which then goes to useItems.
  const shown = useMemo(() => (ids ?? []).slice(0, ROW_CAP), [ids]);
  const { rows: items } = useItems(shown);
  const openCard = useOpenCard();
  return (
    <ListFrame
      source={{ ...state, unavailable: ids === null }}
      caption={caption}
      header={
        <div className={styles.viewSet}>
          <Button
            compact
            icon="cards-outline"
            testID="missing-view-set"
            onPress={() => navigate('Set', { setId })}
          >
            {t('screens:portfolioAnalytics.list.viewSet')}
          </Button>
        </div>
      }
      rows={shown}
      keyOf={(id) => id}
      renderRow={(id) => {
        // The item may not be loaded yet. It then has no price either, and the row is drawn
        // without a value.
        const item = items.get(id);
        const price = item?.headline ?? null;
        // A press passes the shown ids together with the row's place among them, so the ids beyond
        // ROW_CAP aren't part of what is opened.
        return (
          <AnalyticsItemRow
            item={item}
            valueText={price === null ? null : formatConvertedPrice(price, currency)}
            onPress={() => openCard(shown, shown.indexOf(id))}
          />
        );
      }}
      total={ids?.length ?? 0}
      empty={t('screens:portfolioAnalytics.completion.missingEmpty')}
    />
  );
}
