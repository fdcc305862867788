// Renders the user's collection with the hooks of the screens. Each element counts its renders in `data-drawn`.
import { memo, useEffect, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { combineReducers, legacy_createStore } from 'redux';
import { logOut, requestLogin } from '@app/actions/loginActions';
import { jsonToCsv } from '@app/lib/export/csvFiles';
import { buildExportRows } from '@app/lib/export/rows';
import * as db from '@app/lib/userData/db';
import { useListCards, useListIndex, useListMeta, useOwned } from '@app/lib/userData/hooks';
import { useAnalyticsRows } from '@app/lib/userData/joinHooks';
import * as joins from '@app/lib/userData/joins';
import * as reads from '@app/lib/userData/reads';
import * as writes from '@app/lib/userData/writes';
import { bindStore, type AppStore } from '@app/store/handle';
import { rootReducers } from '@app/store/reducers';

export { useReloadableQuery } from '@app/lib/query';
export { buildExportRows, db, joins, jsonToCsv, reads, writes };

// The store runs without its workers, so that only the test changes the collection.
export const store = legacy_createStore(combineReducers(rootReducers));
bindStore(store as unknown as AppStore);

/** Null signs out. */
export const signIn = (uid: string | null): void =>
  void store.dispatch(uid === null ? logOut() : requestLogin({ uid, username: uid }));

/** Signs the user in with lists of these sizes. All cards are different, and there is one copy of each. */
export function fill(user: string, ...sizes: number[]): void {
  writes.setSyncUser(user, null);
  db.write((database, changes) => {
    let last = 0;
    sizes.forEach((size, place) => {
      const list = place + 1;
      database.run(
        `INSERT INTO collections (id, name, created_at_ms, updated_at_ms) VALUES (?, 'List ' || ?, 1, 1)`,
        [list, list],
      );
      database.run(
        `WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)
         INSERT INTO collection_items (collection_id, item_id, variant, quantity) SELECT ?, ? + i, 'n', 1 FROM n`,
        [size, list, last],
      );
      last += size;
    });
    changes.markWiped();
  });
  signIn(user);
}

/** Renders all lists with their counts, and for each item a button that adds a copy to the first list. */
export function draw(itemIds: readonly string[] = []): void {
  createRoot(document.body.appendChild(document.createElement('main'))).render(<Lists itemIds={itemIds} />);
}

function Lists({ itemIds }: { itemIds: readonly string[] }) {
  const { ids } = useListIndex();
  return (
    <>
      {ids.map((id) => (
        <List key={id} id={id} />
      ))}
      {itemIds.map((itemId) => (
        <Card key={itemId} listId={ids[0]!} itemId={itemId} />
      ))}
    </>
  );
}

const List = memo(function List({ id }: { id: string }) {
  const list = useListMeta(id);
  const cards = useListCards(id)?.cards;
  const { rows, loading } = useAnalyticsRows(id);
  const worth = rows?.reduce((sum, { valueUsd }) => sum + valueUsd, 0);
  return (
    <p id={`list-${id}`} ref={useDrawnTimes()}>
      {list?.name}: {list?.counts.totalCount} copies of {cards?.size} cards, worth {loading ? '…' : worth}
    </p>
  );
});

function Card({ listId, itemId }: { listId: string; itemId: string }) {
  const total = useOwned(itemId)?.total ?? 0;
  const add = () => {
    const row = reads.findPlainRow(listId, itemId, 'n', null, null);
    const quantity = (row?.quantity ?? 0) + 1;
    const clientId = row?.clientId ?? crypto.randomUUID();
    writes.writeRows(listId, [{ clientId, itemId, variant: 'n', condition: null, quantity }], {
      updatedAt: Date.now(),
    });
  };
  return (
    <button id={`card-${itemId}`} ref={useDrawnTimes()} onClick={add}>
      {total}
    </button>
  );
}

function useDrawnTimes() {
  const element = useRef<HTMLButtonElement & HTMLParagraphElement>(null);
  const times = useRef(0);
  useEffect(() => {
    element.current!.dataset.drawn = String(++times.current);
  });
  return element;
}
