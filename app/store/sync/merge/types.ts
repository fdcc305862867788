import type { ItemTable, ItemTableRows } from '@app/services/userData';
import type { WriteKey } from '../keys';

/** Whether a change of the unit waits for the backend. */
export type IsBlocked = (key: WriteKey) => boolean;

export const NEVER: IsBlocked = () => false;

export interface Collided<Table extends ItemTable> {
  row: ItemTableRows[Table];
  key: WriteKey;
}

/** Caches the answer for each id: a page asks for the same few lists again and again. */
export function memoized(exists: (id: number) => boolean): (id: number) => boolean {
  const known = new Map<number, boolean>();
  return (id) => {
    if (!known.has(id)) known.set(id, exists(id));
    return known.get(id)!;
  };
}
