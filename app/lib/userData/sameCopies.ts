import { sameGrade, samePurchase } from './fields';
import type { CollectionRow } from './records';

type Copies = Omit<CollectionRow, 'listId' | 'createdAt' | 'updatedAt'> & { listId: string | null };

const FIELDS = [
  'listId',
  'itemId',
  'variant',
  'condition',
  'language',
  'quantity',
  'customValue',
  'customValueCurrency',
  'modifierPercent',
] as const satisfies (keyof Copies)[];

/** Whether two rows, or two sales, hold the same copies, whatever their ids. */
export const sameCopies = (a: Copies, b: Copies): boolean =>
  sameGrade(a.grade, b.grade) && samePurchase(a, b) && FIELDS.every((field) => a[field] === b[field]);
