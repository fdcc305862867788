import type { ResidentDatabase } from '@platform/sqlite';
import { buildOwned, ChangeBuilder, emit, getOwnedMap, patchOwned } from '../changes';
import { writerDb } from './open';

let open: [ResidentDatabase, ChangeBuilder] | undefined;

/**
 * The one way to change the user's data: all of it or, when the work throws, nothing. Everybody who shows the data has
 * heard of the change when this returns, so the work must note on the builder whatever it touches. A write within
 * another one is part of it.
 */
export function write<Result>(work: (database: ResidentDatabase, changes: ChangeBuilder) => Result): Result {
  if (open) return work(...open);
  const database = writerDb();
  // Has to be complete, since it tells afterwards whether the user owns anything else than before.
  getOwnedMap();
  const changes = new ChangeBuilder();
  const result = database.transaction(() => {
    open = [database, changes];
    try {
      const result = work(database, changes);
      if (!changes.isEmpty()) database.run('UPDATE sync_state SET change_seq = change_seq + 1 WHERE id = 1');
      return result;
    } finally {
      open = undefined;
    }
  });
  if (changes.isEmpty()) return result;

  if (changes.wiped) {
    buildOwned(database);
    emit(changes, { changed: true, membership: true });
  } else {
    emit(changes, patchOwned(database, changes.items));
  }
  return result;
}
