/*
 * Draws the overview of the rows it is given: tiles on top, then a column of sections. The tiles,
 * the cheapest-first card and the notes each compute their figures from the same rows in a memo,
 * so they follow the filters applied by the caller. The grading filter decides whether the
 * estimate and the movers appear, and isAll whether the sections about several lists do. Parts
 * with nothing to say return null and leave no empty card.
 */
import { useMemo } from 'react';
import { StatTile } from '@app/components/analytics/controls';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { CustomText } from '@app/components/ui/Text';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { WatchlistAnalyticsRow } from '@app/lib/userData/joins';
import {
  cheapestFirst,
  dedupeMoverRows,
  mergedRows,
  watchlistTiles,
} from '@app/lib/userData/watchlistAnalytics';
import { TileStack } from '../Page';
import { EstimateSection } from '../sections/EstimateSection';
import { MoversSection } from '../sections/MoversSection';
import { ByWatchlistSection } from './ByWatchlistSection';
import { MergedEntriesSection } from './MergedEntriesSection';

interface Props extends Pick<AnalyticsTabProps, 'grading' | 'currency' | 'openList' | 'openCard'> {
  rows: readonly WatchlistAnalyticsRow[];
  /** The names of all watchlists, in the user's order. */
  names: ReadonlyMap<string, string>;
  /** The analysis is of all watchlists together. */
  isAll: boolean;
  /**
   * Gets the id of the list picked in the section that is shown only for all watchlists together.
   */
  pickWatchlist: (watchlistId: string) => void;
}

/** The cost of the watched cards, and how their prices move. */
export function WatchlistOverviewTab(props: Props) {
  const { rows, grading, currency, names, isAll, openList, openCard, pickWatchlist } = props;
  // Only the movers get the deduplicated rows. The other sections are given the rows as they came
  // in.
  const movers = useMemo(() => dedupeMoverRows(rows), [rows]);
  return (
    <>
      <Tiles {...props} />
      <div className={analyticsStyles.tab}>
        {isAll && <ByWatchlistSection {...{ rows, names, currency }} onPick={pickWatchlist} />}
        {/* Prices of slabs don't move with the market. */}
        {grading !== 'graded' && (
          <>
            <EstimateSection rows={rows} currency={currency} wording="watchlist" />
            <MoversSection rows={movers} illiquid={null} {...{ currency, openList, openCard }} />
          </>
        )}
        <CheapestFirst rows={rows} currency={currency} />
        {isAll && <MergedEntriesSection {...{ rows, names, currency, openCard }} />}
        <Notes {...props} />
      </div>
    </>
  );
}

/**
 * The hero figure is listValueUsd in both cases; isAll changes only the label above it.
 */
function Tiles({ rows, currency, isAll }: Props) {
  const { t } = useTranslation();
  // The memo depends on the rows alone, so a change of currency formats the amounts anew without
  // going through the rows again.
  const { listValueUsd, stillToBuyUsd, owned, total } = useMemo(() => watchlistTiles(rows), [rows]);
  return (
    <div data-testid="watchlist-tiles">
      <TileStack
        hero={
          <StatTile
            hero
            label={t(`screens:watchlistAnalytics.tiles.${isAll ? 'totalValue' : 'listValue'}`)}
            value={formatConvertedPrice(listValueUsd, currency)}
          />
        }
      >
        <StatTile
          label={t('screens:watchlistAnalytics.tiles.stillToBuy')}
          value={formatConvertedPrice(stillToBuyUsd, currency)}
        />
        <StatTile
          label={t('screens:watchlistAnalytics.tiles.inCollection')}
          value={t('screens:watchlistAnalytics.tiles.inCollectionOf', {
            owned: formatLocaleNumber(owned),
            total: formatLocaleNumber(total),
          })}
        />
      </TileStack>
    </div>
  );
}

/** The cost of buying all watched cards, beginning with the cheapest. */
function CheapestFirst({ rows, currency }: Pick<Props, 'rows' | 'currency'>) {
  const { t } = useTranslation();
  const { points, marks, totalUsd } = useMemo(() => cheapestFirst(rows), [rows]);
  // One point is the start, before anything is bought, so 4 points stand for 3 priced cards and a
  // single point for none. This relies on cheapestFirst returning at least that one point: an
  // empty array would give -1 and get past the check below.
  const priced = points.length - 1;
  if (priced === 0) return null;
  // Words both the lines for the marks and the closing total. An amount that can't be converted
  // becomes a dash, so the sentence still reads whole.
  const text = (key: 'mark' | 'all', count: number, usd: number) =>
    t(`screens:watchlistAnalytics.cheapest.${key}`, {
      count: formatLocaleNumber(count),
      amount: formatConvertedPrice(usd, currency) ?? '–',
    });
  return (
    <SectionCard title={t('screens:watchlistAnalytics.cheapest.title')}>
      <div data-testid="cheapest-first">
        {marks.map(({ count, spentUsd }) => (
          <CustomText key={count} as="p" className={analyticsStyles.line}>
            {text('mark', count, spentUsd)}
          </CustomText>
        ))}
        <CustomText as="p" className={analyticsStyles.lineStrong}>
          {text('all', priced, totalUsd)}
        </CustomText>
      </div>
    </SectionCard>
  );
}

/** Notes on how the figures are computed. */
function Notes({ rows, grading, isAll }: Props) {
  const { t } = useTranslation();
  // Pairs the key of each note with its count. The const assertion keeps the keys as literal
  // types, which the translation key built from them below can use.
  const counts = useMemo(() => {
    const { unpriced, slabs, notInCatalog } = watchlistTiles(rows);
    // Two counts are set to 0 where their note has no place: merged entries while a single list is
    // shown, and slabs while the filter is on graded cards.
    return [
      ['merged', isAll ? mergedRows(rows).length : 0],
      ['unpriced', unpriced],
      ['slabs', grading === 'graded' ? 0 : slabs],
      ['notInCatalog', notInCatalog],
    ] as const;
  }, [rows, grading, isAll]);
  // A count of 0 drops its note. With merged 0, unpriced 2, slabs 0 and notInCatalog 1, two lines
  // remain, in the order of the array above.
  const notes = counts.filter(([, count]) => count > 0);
  if (!notes.length) return null;
  return (
    <SectionCard title={t('screens:watchlistAnalytics.notes.title')}>
      {notes.map(([key, count]) => (
        <CustomText key={key} as="p" className={analyticsStyles.caption}>
          {t(`screens:watchlistAnalytics.notes.${key}`, { count })}
        </CustomText>
      ))}
    </SectionCard>
  );
}
