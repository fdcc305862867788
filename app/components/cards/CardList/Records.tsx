import { createContext, useContext, useImperativeHandle, type ReactNode, type Ref } from 'react';
import { useListRows, type ListRows } from '@app/lib/catalog/hooks';

const RecordsContext = createContext<ListRows['rows']>(new Map());

interface Props {
  /** Receives the way to ask for records. */
  ref: Ref<ListRows['requestRows']>;
  /** In the order in which they are shown: records far from those asked for last are let go. */
  ids: readonly string[];
  children: ReactNode;
}

/** Holds the full records of a list. They keep coming while it scrolls, and nothing but its rows renders for them. */
export function Records({ ref, ids, children }: Props) {
  const { rows, requestRows } = useListRows(ids, { withKeys: false });
  useImperativeHandle(ref, () => requestRows, [requestRows]);
  return <RecordsContext value={rows}>{children}</RecordsContext>;
}

export const useRecords = (): ListRows['rows'] => useContext(RecordsContext);
