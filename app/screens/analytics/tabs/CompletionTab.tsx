/*
 * Shows set completion as ranked bars, with a Pokédex bar and an activity section below when no
 * region is chosen. The completion hook's result is first reduced to one state by useSetsState,
 * and that state decides both what SetsCard draws and whether the Pokédex card may appear.
 * SetsCard sorts the sets, cuts them to ten and waits for their names before drawing bars. Its
 * last known shape goes into the shared setsShapes store under list and region, so that a later
 * load can draw a placeholder of the same size.
 */
import { useLayoutEffect, useMemo, useState } from 'react';
import {
  analyticsStyles,
  RankedBars,
  RankedBarsSkeleton,
  SectionCard,
} from '@app/components/analytics/sections';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { cardCoverage } from '@app/lib/analytics/scope';
import { setRow, sortSets } from '@app/lib/analytics/setCompletion';
import { SET_ORDERS, type AnalyticsTabProps, type SetOrder } from '@app/lib/analytics/types';
import { useSetsByIds } from '@app/lib/catalog/hooks';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { getAllPokedex } from '@app/lib/pokedex/species';
import { categoryOfRegion } from '@app/lib/portfolioHistory/series';
import { useDexCollected, useSetCompletion } from '@app/lib/userData/joinHooks';
import { ActivitySection } from '../sections/ActivitySection';
import { LoadFailed } from '../sections/LoadFailed';
import { SetBarRowSkeleton, SetBarRowsSkeleton } from '../sections/SetBarRows';
import { setsShapes, type SetsShape } from './setsShapes';

const SHOWN = 10;
const TOGGLE_HEIGHT = 27;

type Completion = ReturnType<typeof useSetCompletion>;

/** How far the user has come with sets and species, and how fast the collection grows. */
export default function CompletionTab(props: AnalyticsTabProps) {
  const { listId, region, product } = props;
  const { t } = useTranslation();
  const completion = useSetCompletion(listId, categoryOfRegion(region));
  // This runs before the early return for sealed products, because React needs the same hooks in
  // the same order on every render.
  const state = useSetsState(props, completion);
  if (product === 'sealed')
    return (
      <div className={analyticsStyles.tab}>
        <SectionCard title={t('screens:portfolioAnalytics.completion.title')}>
          <CustomText as="p" className={analyticsStyles.caption} data-testid="completion-cards-only">
            {t('screens:portfolioAnalytics.completion.cardsOnly')}
          </CustomText>
        </SectionCard>
      </div>
    );
  // Loading and error count as having a catalogue here, so the Pokédex card doesn't have to wait
  // for the sets.
  const hasCatalogue = state !== 'unavailable' && state !== 'notDownloaded';
  return (
    <div className={analyticsStyles.tab}>
      <SetsCard {...props} completion={completion} state={state} />
      {region === null && listId === null && hasCatalogue && <PokedexCard openLink={props.openLink} />}
      {region === null && <ActivitySection listId={listId} />}
    </div>
  );
}

type SetsState = 'loading' | 'error' | 'unavailable' | 'notDownloaded' | 'list' | 'empty';

function useSetsState({ rows }: AnalyticsTabProps, { sets, loading, error }: Completion): SetsState {
  // True when the collection has cards but the catalogue knows none of them. A collection without
  // cards gives false and so ends up as 'empty'.
  const isForeign = useMemo(() => {
    const { hasCards, anyCardInCatalog } = cardCoverage(rows);
    return hasCards && !anyCardInCatalog;
  }, [rows]);
  // The order matters: loading hides an error or missing sets, and an error hides missing sets.
  // What is left is a finished load, where no list at all means 'unavailable', and an empty list
  // is 'notDownloaded' or 'empty' depending on the cards held.
  if (loading) return 'loading';
  if (error) return 'error';
  if (!sets) return 'unavailable';
  return sets.length ? 'list' : isForeign ? 'notDownloaded' : 'empty';
}

interface SetsProps extends AnalyticsTabProps {
  completion: Completion;
  state: SetsState;
}

function SetsCard(props: SetsProps) {
  const { rows, listId, region, grading, currency, openList, openLink, completion, state } = props;
  const { t } = useTranslation();
  const text = (key: string) => t(`screens:portfolioAnalytics.completion.${key}`);
  const [sort, setSort] = useState<SetOrder>('closest');
  const ordered = useMemo(() => sortSets(completion.sets ?? [], sort), [completion.sets, sort]);
  const shown = useMemo(() => ordered.slice(0, SHOWN), [ordered]);
  // Names are requested for all the sets, not just the ten on show, so a set that moves up after a
  // change of sort has already been asked for.
  const { sets, loading } = useSetsByIds(useMemo(() => ordered.map(({ setId }) => setId), [ordered]));
  const bars = useMemo(
    () => shown.map((set) => setRow(set, sets.get(set.setId)?.name ?? null, currency, t)),
    [shown, sets, currency, t],
  );

  // Null list and null region become '__all__', so the whole collection has the key
  // '__all__|__all__'. Product and grading aren't part of the key.
  const scope = `${listId ?? '__all__'}|${region ?? '__all__'}`;
  const shape = useShape(scope, rows, state, {
    rows: shown.length,
    seeAll: ordered.length > SHOWN,
    note: bars.some(({ hasCost }) => hasCost),
  });

  // Bars carry their key as a string, so the id is converted before comparing. A complete set
  // opens its own page, any other opens the list of its missing cards, and a key that isn't on
  // show does nothing.
  function open(key: string) {
    const set = shown.find(({ setId }) => String(setId) === key);
    if (!set) return;
    const { setId, missing } = set;
    if (missing === 0) openLink({ to: 'set', setId });
    else openList({ kind: 'missing', setId, setName: sets.get(setId)?.name });
  }

  const title = text('title');
  // Only the sets on show can hold the bars back. Once loading ends, a set without a name is drawn
  // anyway, with null passed as its name.
  const waitsForNames = loading && shown.some(({ setId }) => !sets.has(setId));
  return (
    <SectionCard
      title={title}
      subtitle={grading === 'all' ? undefined : text('allCards')}
      note={shape.note ? text('atMarket') : undefined}
      actionLabel={t('components.analytics.seeAll')}
      onAction={shape.seeAll ? () => openList({ kind: 'sets', sort }) : undefined}
    >
      {state === 'loading' && (
        <SkeletonGroup testID="set-skeleton">
          {shape.rows === 0 ? (
            <SkeletonLine width="70%" />
          ) : (
            <>
              <SkeletonBar
                width="100%"
                height={TOGGLE_HEIGHT}
                style={{ marginBlockEnd: 'var(--card-gap)' }}
              />
              {Array.from({ length: shape.rows }, (_, place) => (
                <SetBarRowSkeleton key={place} />
              ))}
            </>
          )}
        </SkeletonGroup>
      )}
      {state === 'error' && <LoadFailed title={title} onRetry={completion.reload} />}
      {(state === 'unavailable' || state === 'notDownloaded') && (
        <MarketStateView kind="empty" message={text(state)} />
      )}
      {state === 'empty' && (
        <CustomText as="p" className={analyticsStyles.caption}>
          {text('empty')}
        </CustomText>
      )}
      {state === 'list' && (
        <>
          <ToggleButtonGroup
            accessibilityLabel={t('common.sort')}
            options={SET_ORDERS.map((value) => ({
              value,
              label: text(value === 'closest' ? 'sortClosest' : 'sortCheapest'),
            }))}
            value={sort}
            onChange={(value) => value && setSort(value)}
            small
            grow
          />
          {waitsForNames ? (
            <SetBarRowsSkeleton count={shown.length} testID="set-skeleton" />
          ) : (
            <RankedBars rows={bars} onPressRow={open} testID="set-bars" />
          )}
        </>
      )}
    </SectionCard>
  );
}

const NOTHING: SetsShape = { rows: 0, seeAll: false, note: false };

/** The card's shape for its placeholder: while it loads, its last shape, or else an estimate from the collection. */
function useShape(
  scope: string,
  rows: AnalyticsTabProps['rows'],
  state: SetsState,
  present: SetsShape,
): SetsShape {
  // Taken apart into plain values because the caller builds a new object on each render; with the
  // object itself as a dependency, the effect below would run every time.
  const { rows: count, seeAll, note } = state === 'list' ? present : NOTHING;
  const isKnown = state === 'list' || state === 'empty';
  // Both a list and an empty result are stored, the latter as zero rows, which makes the next
  // placeholder a single line. Errors and an unavailable catalogue leave the stored shape as it
  // was.
  useLayoutEffect(() => {
    if (isKnown) setsShapes.set(scope, { rows: count, seeAll, note });
  }, [scope, isKnown, count, seeAll, note]);
  const isLoading = state === 'loading';
  // The remembered shape wins over the estimate. Without one, the distinct set ids in the rows are
  // counted: 14 sets give ten rows and the see-all action, 6 give six rows and none. The note is
  // left out, as nothing is known about costs yet.
  const expected = useMemo((): SetsShape => {
    if (!isLoading) return NOTHING;
    const held = setsShapes.get(scope);
    if (held) return held;
    const sets = new Set(rows.map(({ setId }) => setId)).size;
    return { rows: Math.min(sets, SHOWN), seeAll: sets > SHOWN, note: false };
  }, [isLoading, scope, rows]);
  return isLoading ? expected : { rows: count, seeAll, note };
}

function PokedexCard({ openLink }: Pick<AnalyticsTabProps, 'openLink'>) {
  const { t } = useTranslation();
  const { species, loading } = useDexCollected({ withLoading: true });
  // Ids outside the full species list aren't counted, so owned can't exceed total. With nothing
  // collected the list isn't built at all, and both numbers are 0.
  const { owned, total } = useMemo(() => {
    if (!species.size) return { owned: 0, total: 0 };
    const all = new Set(getAllPokedex().map(({ speciesId }) => speciesId));
    return { owned: [...species].filter((id) => all.has(id)).length, total: all.size };
  }, [species]);
  // This also keeps the division below sound: total is 0 only together with owned, and then either
  // this return or the loading placeholder comes first.
  if (!loading && owned === 0) return null;
  return (
    <SectionCard title={t('screens:portfolioAnalytics.completion.dexTitle')}>
      {loading ? (
        <div data-testid="dex-skeleton">
          <RankedBarsSkeleton count={1} />
        </div>
      ) : (
        <RankedBars
          testID="dex-bars"
          rows={[
            {
              key: 'dex',
              label: t('screens:portfolioAnalytics.completion.dexProgress', {
                owned: formatLocaleNumber(owned),
                total: formatLocaleNumber(total),
              }),
              share: owned / total,
            },
          ]}
          onPressRow={() => openLink({ to: 'pokedex' })}
        />
      )}
    </SectionCard>
  );
}
