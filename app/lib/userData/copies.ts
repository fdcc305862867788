/** Copies before and after a change. */
import { COPY, type Copies } from './details';
import { applyPurchaseKeys } from './fields';
import type { CollectionRow, RowPatch } from './records';

const NO_COPIES = COPY.read({});

/** The copies after a write. Fields that the write leaves out stay, and null clears them. */
export function changedCopies(before: Copies | null, write: RowPatch): Copies {
  const stored = before ?? NO_COPIES;
  const named = COPY.fields.filter((field) => write[field] !== undefined);
  const after: Copies = {
    ...COPY.pick(stored),
    ...Object.fromEntries(named.map((field) => [field, write[field]])),
    ...applyPurchaseKeys(stored, write),
  };
  return after.grade ? { ...after, condition: null } : after;
}

type Placed = Copies & Pick<CollectionRow, 'itemId'> & { listId: string | null };

/** Whether two rows, or two sales, hold the same copies, whatever their ids. */
export const sameCopies = (a: Placed, b: Placed): boolean =>
  a.listId === b.listId && a.itemId === b.itemId && COPY.same(a, b);
