import { createContext, useContext, useState, useSyncExternalStore, type ReactNode } from 'react';
import { useLiveValue } from '@app/utils/liveValue';
import type { BulkKeys } from './rarity';
import { createBulkSelection, type BulkSelection } from './selection';

export { BULK_RARITY_BUCKETS, countRaritiesForBulk } from './rarity';
export type { BulkRarityBucket } from './rarity';

const SelectionContext = createContext<BulkSelection | undefined>(undefined);

/** Provides one selection to everything inside, which is dropped when this unmounts. */
export function BulkSelectProvider({ children }: { children: ReactNode }) {
  const [selection] = useState(createBulkSelection);
  return <SelectionContext value={selection}>{children}</SelectionContext>;
}

function useSelection(hook: string): BulkSelection {
  const selection = useContext(SelectionContext);
  if (!selection) throw new Error(`${hook} must be used within BulkSelectProvider`);
  return selection;
}

export const useBulkSelectMode = (): boolean => useLiveValue(useSelection('useBulkSelectMode').mode);

export function useBulkSelectCount(): number {
  const selection = useSelection('useBulkSelectCount');
  return useSyncExternalStore(selection.subscribeToSelection, () => selection.count);
}

/** Always the same object, so that a component which uses it never renders for a change of the selection. */
export const useBulkSelectActions = (): BulkSelection => useSelection('useBulkSelectActions');

/** Renders the caller only when this very card is selected or left. */
export function useCardSelected(id: string): boolean {
  const selection = useBulkSelectActions();
  return useSyncExternalStore(selection.subscribeToSelection, () => selection.isSelected(id));
}

export function useSelectionVersion(): number {
  const selection = useBulkSelectActions();
  return useSyncExternalStore(selection.subscribeToSelection, selection.getSelectionVersion);
}

interface BulkRows {
  keys: BulkKeys;
}

const RowsContext = createContext<BulkRows>({ keys: new Map() });

/** Hands the list's catalogue rows to the selection by rarity. */
export const BulkRowsProvider = RowsContext.Provider;

export const useBulkRows = (): BulkRows => useContext(RowsContext);
