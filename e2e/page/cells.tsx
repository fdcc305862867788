// Renders the cells of card lists with the data on the device, and records which of them rendered.
import { Fragment, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import {
  DetailTile,
  GridCell,
  ListRow,
  StatsRarities,
  toRowView,
  type CardRowView,
  WatchlistScopeProvider,
} from '@app/components/cards';
import { computeLayout, type ViewMode } from '@app/components/cards/CardList/cardGridLayout';
import type { ForeignHolding } from '@app/components/cards/CardList/types';
import type { CardFilter } from '@app/lib/cardFilter';
import { BulkSelectProvider } from '@app/lib/bulkSelect';
import { getItemsByIds, type CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import '@app/theme';
import { store } from './collection';

export { filterApply } from '@app/lib/cardFilter';
export { useMovers } from '@app/lib/market/useMovers';
export * from './collection';

/**
 * What a test may vary. `watchlistId` puts the cells into the scope of a watchlist and isn't
 * passed to them; `mode` and `showRank` decide which cell is drawn and whether it gets a rank.
 */
export interface Options {
  mode: ViewMode;
  isSelectMode?: boolean;
  watchlistId?: string;
  listId?: string;
  foreign?: ForeignHolding;
  preferLocal?: boolean;
  showRank?: boolean;
}

/** The items whose cells have rendered since a test last cleared the set. */
export const drawn = new Set<string>();

/**
 * The key is the object itself, so the same row view yields the same copy at the next render. A
 * fresh copy would look like a changed prop to a memoised cell, and the set would note a render
 * that the app didn't cause.
 */
const counted = new Map<CardRowView, CardRowView>();

/** Notes when the cell renders, by a getter for the card's name, which every cell reads. */
function count(card: CardRowView): CardRowView {
  const get = () => {
    drawn.add(card.id);
    return card.name;
  };
  // The copy is changed, not the row view, which other code may share. The property stays
  // enumerable, so spreading the copy reads the name and counts as well.
  if (!counted.has(card)) counted.set(card, Object.defineProperty({ ...card }, 'name', { get }));
  return counted.get(card)!;
}

/** The cells that were tapped or held. */
export const pressed: string[] = [];

/** Adds cells for these items to the page, including items that the catalogue doesn't have. */
export async function drawCells(itemIds: readonly string[], options: Options): Promise<void> {
  const items = await getItemsByIds(itemIds);
  const cells = <Cells itemIds={itemIds} items={items} {...options} />;
  // Every call adds a root of its own and leaves earlier ones in place. React may render later
  // than this call, so the promise can resolve before the cells are in the page.
  createRoot(document.body.appendChild(document.createElement('main'))).render(
    <Provider store={store}>
      <BulkSelectProvider>
        {options.watchlistId ? (
          <WatchlistScopeProvider watchlistId={options.watchlistId}>{cells}</WatchlistScopeProvider>
        ) : (
          cells
        )}
      </BulkSelectProvider>
    </Provider>,
  );
}

/**
 * Defined outside the component, so that both handlers stay the same functions between renders and
 * give a memoised cell no reason to render again.
 */
const pressCard = (itemId: string) => void pressed.push(`tapped ${itemId}`);
const longPressCard = (itemId: string) => void pressed.push(`held ${itemId}`);

interface CellsProps extends Options {
  itemIds: readonly string[];
  items: ReadonlyMap<string, CatalogItem>;
}

function Cells({ itemIds, items, mode, showRank, watchlistId: _, ...options }: CellsProps) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // No layout means a list. Otherwise it comes from the window's width at the time of rendering; a
  // later change of width has no effect until something else causes a render.
  const layout = mode === 'list' ? undefined : computeLayout(mode, innerWidth);
  // Order matters: `options` replaces the two defaults above it, while what follows it can't be
  // replaced. `listId` serves twice, as a prop and as the scope of copies, which is null without a
  // list.
  const shared = {
    isSelectMode: false,
    preferLocal: false,
    ...options,
    pressCard,
    longPressCard,
    sealedLabel: t('components.cardsFlatlist.sealed'),
    currency,
    changeWindow: '7d' as const,
    copiesScope: options.listId ?? null,
  };
  return (
    <div
      style={
        layout && {
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'start',
          gap: layout.gap,
          paddingInline: 12,
        }
      }
    >
      {itemIds.map((id, index) => {
        const item = items.get(id);
        const cell = {
          ...shared,
          card: count(toRowView(id, item, null, true)),
          index,
          rank: showRank ? index + 1 : undefined,
        };
        return (
          <Fragment key={id}>
            {!layout && <ListRow {...cell} item={item} />}
            {layout?.mode === 'grid' && <GridCell {...cell} layout={layout} />}
            {layout?.mode === 'gridDetails' && <DetailTile {...cell} item={item} layout={layout} />}
          </Fragment>
        );
      })}
    </div>
  );
}

/** Adds the statistics of these items to the page. The returned list collects the filters that are chosen there. */
export async function drawStatistics(itemIds: readonly string[]): Promise<CardFilter[]> {
  const items = await getItemsByIds(itemIds);
  const filters: CardFilter[] = [];
  createRoot(document.body.appendChild(document.createElement('header'))).render(
    <Provider store={store}>
      <Statistics itemIds={itemIds} items={items} filters={filters} />
    </Provider>,
  );
  return filters;
}

function Statistics({
  itemIds,
  items,
  filters,
}: Pick<CellsProps, 'itemIds' | 'items'> & { filters: CardFilter[] }) {
  const [filter, setFilter] = useState<CardFilter>({});
  // Notes the choice and also feeds it back, so the statistics render again with the filter that
  // was just chosen.
  const choose = (next: CardFilter) => {
    filters.push(next);
    setFilter(next);
  };
  return <StatsRarities cardsArray={itemIds} listKeys={items} filter={filter} setFilter={choose} leading />;
}
