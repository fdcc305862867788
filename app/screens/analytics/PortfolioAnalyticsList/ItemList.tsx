/*
 * Draws entries that each point to an item as the rows of a `ListFrame`. It joins each entry with
 * what `useItemRows` gives for its item, and leaves the look of the row to the caller's
 * `renderRow`.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { useOpenCard } from '../openers';
import { useItemRows } from '../sections/useItemRows';
import { ListFrame, ROW_CAP } from './ListFrame';
import type { ScopeRows } from './useScopeRows';

interface Props<Entry> {
  source: ScopeRows;
  entries: readonly Entry[];
  keyOf: (entry: Entry) => string;
  renderRow: (entry: Entry, item: ReturnType<ReturnType<typeof useItemRows>>) => ReactNode;
  caption: string | null;
  header?: ReactNode;
  empty?: string;
}

/** A list of items, in which a card can be opened and the others leafed through. */
export function ItemList<Entry extends { itemId: number }>({
  source,
  entries,
  renderRow,
  empty,
  ...frame
}: Props<Entry>) {
  const { t } = useTranslation();
  // Cut before the item rows are made, while `total` keeps the full count: of 350 entries 200 are
  // drawn, and the frame can name both numbers.
  const shown = entries.slice(0, ROW_CAP);
  const itemRow = useItemRows(source.rows, shown, useOpenCard());
  return (
    <ListFrame
      {...frame}
      source={source}
      rows={shown}
      renderRow={(entry) => renderRow(entry, itemRow(entry.itemId, shown))}
      total={entries.length}
      empty={empty ?? t('screens:portfolioAnalytics.list.empty')}
    />
  );
}
