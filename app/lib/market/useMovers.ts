/** The catalogue's price changes as market screens show them, without items that hardly ever sell. */
import { useMemo } from 'react';
import { useCatalogVersion, useValuesVersion } from '@app/lib/catalog/hooks';
import {
  listMarketSnapshot,
  listMoversByCategory,
  type MoverRow,
  type MoverTimeframe,
} from '@app/lib/catalog/market/movers';
import type { MoverDirection, MoveType, PriceBand } from '@app/lib/catalog/market/moves';
import { aliasesOfBucket } from '@app/lib/catalog/rarity';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useReloadableQuery } from '@app/lib/query';
import { useStableIds } from '@app/utils/useStableIds';
import { illiquidIdsOf, marketIndexStore } from './files';
import { useIndexEntry } from './hooks';
import type { MarketProduct } from './indexes';
import {
  classifyMove,
  computeBreadth,
  hasMoveHistory,
  moverProductTypeParam,
  MOVERS_QUERY_LIMIT,
  rankMovers,
  rankMoversByValue,
  rankRarityBreadth,
  type MoverItem,
} from './movers';

/** The versions of the catalogue and its prices that an answer was worked out from. */
interface MoversSource {
  catalogVersion: number;
  valuesVersion: number;
}

interface Gated<Row> {
  rows: readonly Row[];
  source: MoversSource;
}

/**
 * Without the index it isn't known which items to leave out, so the first ranking waits until the index has loaded or
 * failed.
 */
async function indexTried(category: CategoryId): Promise<void> {
  const trying = marketIndexStore.ensure(category).then(
    () => {},
    () => {},
  );
  if (!marketIndexStore.peek(category)) await trying;
}

/** Rows for a question; nothing is asked while it isn't enabled. New prices renew them behind the scenes. */
function useIndexGatedRows<Row>(
  category: CategoryId,
  question: string,
  ask: () => Promise<readonly Row[]>,
  enabled = true,
) {
  const catalogVersion = useCatalogVersion(category);
  const valuesVersion = useValuesVersion(category);
  const illiquid = illiquidIdsOf(useIndexEntry(marketIndexStore, category));
  const { data, error, reload } = useReloadableQuery<Gated<Row> | null>(
    async () => {
      if (!enabled) return null;
      const [rows] = await Promise.all([ask(), indexTried(category)]);
      return { rows, source: { catalogVersion, valuesVersion } };
    },
    null,
    [question, enabled],
    { reloadInputs: [question, enabled, catalogVersion, valuesVersion] },
  );
  return { current: data, loading: !data && !error, error, reload, illiquid };
}

/** Filters that narrow a ranking down further than its kind of items and its direction. */
interface Refinements {
  band: PriceBand;
  moveType: 'all' | MoveType;
  /** A rarity bucket. */
  rarity: string | null;
}

export const UNREFINED: Readonly<Refinements> = { band: 'any', moveType: 'all', rarity: null };

export interface MoversFilter extends Refinements {
  timeframe: MoverTimeframe;
  direction: MoverDirection;
  product: MarketProduct;
  sort: 'pct' | 'value';
}

type MoversQuestion = Pick<MoversFilter, 'timeframe' | 'direction' | 'product'> &
  Partial<MoversFilter> & { limit: number; enabled?: boolean };

const NO_ROWS: readonly MoverRow[] = [];

interface Movers {
  items: readonly MoverItem[];
  ids: readonly string[];
  moveTypes: ReadonlyMap<number, MoveType>;
  loading: boolean;
  error: boolean;
  reload: () => void;
  /** Null while there is no answer. */
  source: MoversSource | null;
}

export function useMovers(category: CategoryId, question: MoversQuestion): Movers {
  const { limit, enabled, ...chosen } = question;
  const filter: MoversFilter = { ...UNREFINED, sort: 'pct', ...chosen };
  const { timeframe, direction, product, sort, rarity } = filter;
  const { current, illiquid, ...state } = useIndexGatedRows(
    category,
    JSON.stringify([category, filter]),
    () =>
      listMoversByCategory(
        category,
        timeframe,
        direction,
        moverProductTypeParam(product),
        MOVERS_QUERY_LIMIT,
        { ...filter, rarityAliases: rarity === null ? [] : aliasesOfBucket(rarity) },
      ),
    enabled,
  );

  const rows = current?.rows ?? NO_ROWS;
  const items = useMemo(
    () => (sort === 'value' ? rankMoversByValue : rankMovers)(rows, limit, illiquid),
    [rows, limit, illiquid, sort],
  );
  const moveTypes = useMemo(() => {
    const types = rows.flatMap((row): [number, MoveType][] => {
      const type = classifyMove(row, direction);
      return type ? [[row.itemId, type]] : [];
    });
    return new Map(types);
  }, [rows, direction]);
  const ids = useStableIds(useMemo(() => items.map(({ itemId }) => String(itemId)), [items]));
  return { ...state, items, ids, moveTypes, source: current && current.source };
}

/** How a category has moved as a whole, and which rarities most. */
export function useMarketOverview(
  category: CategoryId,
  timeframe: MoverTimeframe,
  product: MarketProduct,
  direction: MoverDirection,
) {
  const { current, illiquid, ...state } = useIndexGatedRows(
    category,
    [category, timeframe, product].join('|'),
    () => listMarketSnapshot(category, timeframe, moverProductTypeParam(product)),
  );
  const rows = current && current.rows;
  const breadth = useMemo(() => rows && computeBreadth(rows, illiquid), [rows, illiquid]);
  const rarities = useMemo(
    () => (rows ? rankRarityBreadth(rows, illiquid, direction, category) : []),
    [rows, illiquid, direction, category],
  );
  return {
    ...state,
    breadth,
    rarities,
    hasMoveHistory: useMemo(() => rows !== null && hasMoveHistory(rows), [rows]),
  };
}
