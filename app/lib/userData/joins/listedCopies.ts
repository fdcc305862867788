import { COPY, type Copies } from '../details';
import type { StoredRow } from '../storedRows';
import { manyRows, type Columns } from './columns';
import { runJoin } from './run';

/** Copies as their owner sees them: by the name of their list. */
export interface ListedCopies extends Copies {
  itemId: string;
  listName: string;
}

type ListedRow = Pick<StoredRow, 'item_id' | (typeof COPY.columns)[number]> & { list_name: string };

const readCopies = manyRows({
  ...Object.fromEntries(COPY.columns.map((column) => [column, `ci.${column}`])),
  item_id: 'ci.item_id',
  list_name: 'l.name',
} as Columns<ListedRow>);

/**
 * All copies of a list, or of all lists, as they were at one moment, in the order of the lists and their items; null
 * while there is no catalogue.
 */
export const fetchListedCopies = (listId: string | null): Promise<ListedCopies[] | null> =>
  runJoin<ListedCopies[] | null>(
    () => null,
    async (reader) => {
      const parts = readCopies(
        reader,
        `FROM main.collection_items ci JOIN main.collections l ON l.id = ci.collection_id
         ${listId === null ? '' : 'WHERE ci.collection_id = ?'}
         ORDER BY ci.collection_id, ci.item_id, ci.local_id`,
        listId === null ? [] : [Number(listId)],
      );
      const found: ListedCopies[] = [];
      for await (const rows of parts)
        for (const row of rows)
          found.push({ ...COPY.read(row), itemId: String(row.item_id), listName: row.list_name });
      return found;
    },
  );
