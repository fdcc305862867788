import type { IndexedList } from '@app/lib/userData/hooks';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { useSortedLists } from './useSortedLists';

/**
 * The list that copies go to: the wanted one, else the one that the user chose last, else the one that was changed last.
 * Undefined when the user has none.
 */
export function useTargetList(wanted?: string): IndexedList | undefined {
  const selected = useAppState(({ listReducer }) => listReducer.selectedListId);
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  const lists = useSortedLists();
  const id = resolveAlias(aliases, wanted ?? selected);
  const latest = (a: IndexedList | undefined, b: IndexedList) => (a && a.updatedAt >= b.updatedAt ? a : b);
  return lists.find((list) => list.id === id) ?? lists.reduce(latest, undefined);
}
