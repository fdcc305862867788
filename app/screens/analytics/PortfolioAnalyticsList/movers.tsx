/*
 * Ranks the items whose price moved within a time window and shows either the gainers or the
 * losers. The collection and the watchlists each prepare a source of narrowed rows and a list of
 * regions, and both hand these to the same inner component. That component holds the chosen window
 * and direction, and ranks again when the rows, the window or the set of seldom traded items
 * changes.
 */
import { useMemo, useState } from 'react';
import { WindowChips } from '@app/components/analytics/controls';
import { MoverRow } from '@app/components/market/Movers';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { hasMoveData, rankOwnedMovers } from '@app/lib/analytics/ownedMovers';
import { heldRegionsOf } from '@app/lib/analytics/scope';
import { LIST_WINDOWS } from '@app/lib/analytics/types';
import { useIlliquidIds } from '@app/lib/analytics/useIlliquidIds';
import type { Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { moverChangeText, moverPriceText } from '@app/lib/market/movers';
import { useAllWatchlistAnalyticsRows, useWatchlistAnalyticsRows } from '@app/lib/userData/joinHooks';
import { dedupeMoverRows } from '@app/lib/userData/watchlistAnalytics';
import { useAppState } from '@app/store/useAppState';
import type { ListProps } from '.';
import { ItemList } from './ItemList';
import { useNarrowed, useScopeRows, type ScopeRows } from './useScopeRows';

const DIRECTIONS = ['gainers', 'losers'] as const;
/**
 * One shared array, so the prop keeps its identity from render to render.
 */
const NO_REGIONS: readonly Region[] = [];

export function CollectionMovers(props: ListProps) {
  const source = useScopeRows(props);
  const { region } = props;
  // A region that was asked for stands alone; otherwise the regions are derived from the rows
  // themselves.
  const regions = useMemo(() => (region ? [region] : heldRegionsOf(source.rows)), [region, source.rows]);
  return <Movers {...props} source={source} regions={regions} />;
}

/** Watched items count however seldom they are traded. */
export function WatchlistMovers({ id, ...props }: ListProps & { id: string | null }) {
  // Hooks can't be called conditionally, so both run on each render. A null id means all
  // watchlists: it enables the second hook, and its result is used instead of the first.
  const one = useWatchlistAnalyticsRows(id);
  const all = useAllWatchlistAnalyticsRows({ enabled: id === null });
  const asked = id === null ? all : one;
  // Rows that are still null stay null, because useNarrowed reads that as unavailable. An empty
  // array would pass for a loaded list with nothing in it.
  const rows = useMemo(() => asked.rows && dedupeMoverRows(asked.rows), [asked.rows]);
  const source = useNarrowed({ ...asked, rows }, props);
  return <Movers {...props} source={source} regions={NO_REGIONS} />;
}

interface Props extends ListProps {
  source: ScopeRows;
  /** The regions whose seldom traded items are left out. */
  regions: readonly Region[];
}

function Movers({ source, regions, caption, window: initial }: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // The requested window is just the starting value. A later change of the prop doesn't move the
  // chips.
  const [window, setWindow] = useState(initial);
  // Null until the user picks a side, so that the default below can still follow the data.
  const [chosen, setDirection] = useState<(typeof DIRECTIONS)[number] | null>(null);
  const illiquid = useIlliquidIds(regions);
  const { rows } = source;
  const movers = useMemo(
    () => rankOwnedMovers(rows, window, Infinity, illiquid ?? undefined),
    [rows, window, illiquid],
  );
  // With no gainers and three losers, the list opens on the losers; with neither, on the gainers.
  // Once the user has chosen, the choice stays, even if another window leaves that side empty.
  const direction = chosen ?? (!movers.gainers.length && movers.losers.length ? 'losers' : 'gainers');
  // The empty text tells two cases apart: there is data for this window but no move on this side,
  // or there isn't enough data to tell. The toggle's handler ignores an empty value, so one
  // direction stays selected.
  return (
    <ItemList
      source={source}
      caption={caption}
      entries={movers[direction]}
      keyOf={({ itemId }) => String(itemId)}
      empty={t(
        `screens:portfolioAnalytics.${hasMoveData(rows, window) ? 'movers.empty' : 'estimate.notEnough'}`,
      )}
      header={
        <>
          <ToggleButtonGroup
            accessibilityLabel={t('a11y.priceMove')}
            options={DIRECTIONS.map((value) => ({
              value,
              label: t(`components.market.filter.${value}`),
            }))}
            value={direction}
            onChange={(value) => value && setDirection(value)}
            small
            fullWidth
          />
          <WindowChips windows={LIST_WINDOWS} value={window} onChange={setWindow} />
        </>
      }
      renderRow={(mover, { item, onPress }) => (
        <MoverRow
          item={item}
          mover={mover}
          priceText={moverPriceText(mover, currency)}
          changeText={moverChangeText(mover, currency)}
          onPress={onPress}
        />
      )}
    />
  );
}
