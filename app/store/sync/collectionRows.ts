/**
 * Turns what a command wants of the copies in a list into the writes that really change something: for the device, for
 * the backend, and for a rollback.
 */
import { syncUserData } from '@app/actions/collectionActions';
import { changedCopies, sameCopies } from '@app/lib/userData/copies';
import { COPY, type Copies } from '@app/lib/userData/details';
import type { Condition, Grade } from '@app/lib/userData/fields';
import { gradedPlainRowsOf, plainRowsOf } from '@app/lib/userData/plainRows';
import { findPlainRow, getList, type CollectionRow, type ListRecord } from '@app/lib/userData/reads';
import type { RowPatch } from '@app/lib/userData/records';
import { recordCollectionRows, type RowWrite } from '@app/lib/userData/writes';
import type { RowInput, ServerItemRow } from '@app/services/userData';
import { store } from '../handle';
import { containerKey, parseItemKey, rowItemKey, rowKey } from './keys';
import { aliasOf, isPending, patchConfirmedRowId, pendingItemValues, type WriteEntry } from './pending';

type MaybeRow = CollectionRow | null;

/**
 * The writes that really change something, and the rows before and after them by client id, in the order of the first
 * change.
 */
export interface RowChange {
  writes: RowPatch[];
  before: ReadonlyMap<string, MaybeRow>;
  after: ReadonlyMap<string, MaybeRow>;
}

/** Copies to be added to whatever row of the list takes them. */
export interface PlainAdd {
  itemId: string;
  variant: string;
  condition?: Condition | null;
  language?: string | null;
  grade?: Omit<Grade, 'cert'> | null;
  add: number;
}

type RowsByItem = ReadonlyMap<string, readonly CollectionRow[]>;

export const newClientId = (): string => crypto.randomUUID();

/** The row as the write leaves it; null when no copy is left. */
export function applyRowWrite(current: MaybeRow, listId: string, write: RowWrite): MaybeRow {
  if (write.quantity <= 0) return null;
  return {
    clientId: write.clientId,
    listId,
    itemId: write.itemId,
    ...changedCopies(current, write),
    id: write.id ?? current?.id ?? null,
    createdAt: current?.createdAt ?? null,
    updatedAt: current?.updatedAt ?? null,
  };
}

/** Whether two rows look the same to the user. Ids and times don't count. */
export const sameRow = (a: MaybeRow, b: MaybeRow): boolean => (a && b ? sameCopies(a, b) : a === b);

export function rowChange(
  listId: string,
  wanted: readonly RowWrite[],
  currentRowOf: (clientId: string) => MaybeRow | undefined,
): RowChange {
  const writes: RowPatch[] = [];
  const before = new Map<string, MaybeRow>();
  const after = new Map<string, MaybeRow>();
  for (const write of wanted) {
    const { clientId } = write;
    const current = after.has(clientId) ? after.get(clientId)! : (currentRowOf(clientId) ?? null);
    // Another command has moved the row to another list, so this one leaves it alone.
    if (current && current.listId !== listId) continue;
    const next = applyRowWrite(current, listId, write);
    if (sameRow(current, next)) continue;
    if (!before.has(clientId)) before.set(clientId, current);
    after.set(clientId, next);
    writes.push(sent(write, current, next));
  }
  return { writes, before, after };
}

function sent(write: RowWrite, current: MaybeRow, next: MaybeRow): RowPatch {
  const complete = { ...write, ...(current?.id === null && untoldDetails(current, write)) };
  if (next?.grade) complete.condition = null;
  return current && next && current.id !== null ? withoutUnchanged(complete, current, next) : complete;
}

/** What callers name whether it changes or not. A value of the owner's is one detail, in whatever way it is given. */
const ALWAYS_NAMED = [
  ['variant'],
  ['condition'],
  ['quantity'],
  ['customValue', 'customValueCurrency', 'modifierPercent'],
] as const;

/** Another device may have changed the rest of the row since, which must not be undone by the way. */
function withoutUnchanged(write: RowWrite, current: CollectionRow, next: CollectionRow): RowPatch {
  const patch: RowPatch = { ...write };
  for (const fields of ALWAYS_NAMED)
    if (fields.every((field) => current[field] === next[field]))
      for (const field of fields) delete patch[field];
  return patch;
}

/** The row's details that the write leaves out. They are sent as well while the backend may not have the row yet. */
function untoldDetails(row: CollectionRow, write: RowWrite): Partial<Copies> {
  const told = { ...write, ...paymentOf(write) };
  const untold = COPY.fields.filter((field) => told[field] === undefined && row[field] !== null);
  return Object.fromEntries(untold.map((field) => [field, row[field]]));
}

/** A price and its currency are one detail: whoever names one of them speaks of both. */
function paymentOf({ purchasePrice, purchasePriceCurrency }: Partial<Copies>): Partial<Copies> {
  if (purchasePrice === undefined && purchasePriceCurrency === undefined) return {};
  return {
    purchasePrice: purchasePrice ?? null,
    purchasePriceCurrency: purchasePrice == null ? null : (purchasePriceCurrency ?? null),
  };
}

export const raisesAny = ({ before, after }: RowChange): boolean =>
  [...after].some(([clientId, row]) => row && row.quantity > (before.get(clientId)?.quantity ?? 0));

export const rowEntries = (
  listId: string,
  before: RowChange['before'],
  after: RowChange['after'],
): WriteEntry[] =>
  [...after].map(([clientId, row]) => ({
    key: rowKey(listId, clientId),
    before: before.get(clientId) ?? null,
    after: row,
  }));

/** For the backend. `before` tells which counts the new ones were made from. */
export const rowInputs = (writes: readonly RowPatch[], before: RowChange['before']): RowInput[] =>
  writes.map((write) => rowInput(write, before.get(write.clientId)?.quantity ?? 0));

function rowInput({ clientId, itemId, ...write }: RowPatch, formerQuantity?: number): RowInput {
  const { variant, condition, quantity, grade, ...others } = write;
  return {
    client_id: clientId,
    item_id: Number(itemId),
    ...COPY.toColumns({ ...others, ...paymentOf(write) }),
    ...(variant !== undefined && { variant: variant || null }),
    ...(condition !== undefined && { condition: grade ? null : condition }),
    ...(quantity !== undefined && { quantity: Math.max(0, quantity), former_quantity: formerQuantity }),
    ...(grade !== undefined && { grade }),
  };
}

/** Sets the quantity of a plain row: copies without a price, a note or any other detail of their own. */
export function plainRowWrite(
  listId: string,
  itemId: string,
  variant: string,
  condition: Condition | null,
  language: string | null,
  quantity: number,
): RowWrite {
  const row = findPlainRow(listId, itemId, variant, condition, language);
  if (row) return { clientId: row.clientId, itemId, variant, condition: row.condition, quantity };
  return { clientId: newClientId(), itemId, variant, condition, language, quantity };
}

/** Adds copies to plain rows, and creates a row where the list has none. */
export function plainAddWrites(rowsByItem: RowsByItem, additions: readonly PlainAdd[]): RowWrite[] {
  const groups = new Map<string, PlainAdd>();
  for (const addition of additions) {
    if (!(addition.add > 0)) continue;
    const key = versionOf(addition);
    const group = groups.get(key);
    groups.set(key, group ? { ...group, add: group.add + addition.add } : addition);
  }
  return [...groups.values()].map((group) => addWrite(rowsByItem.get(group.itemId) ?? [], group));
}

function versionOf({ itemId, variant, condition, language, grade }: PlainAdd): string {
  const graded = grade ? [grade.company, grade.name, grade.number] : [];
  return [itemId, variant, condition ?? 'NM', language ?? '', ...graded].join('|');
}

function addWrite(
  rows: readonly CollectionRow[],
  { itemId, variant, condition = null, language = null, grade, add }: PlainAdd,
): RowWrite {
  const plain = grade ? gradedPlainRowsOf(rows, grade, language) : plainRowsOf(rows, condition, language);
  const row = plain.get(variant);
  if (row) {
    const { clientId, quantity } = row;
    return {
      ...{ clientId, itemId, variant, condition: row.condition },
      ...{ quantity: quantity + add, isCountedOn: true },
    };
  }
  const fresh = {
    ...{ clientId: newClientId(), itemId, variant, language },
    ...{ quantity: add, isCountedOn: true },
  };
  if (!grade) return { ...fresh, condition };
  const { company, name, number } = grade;
  return { ...fresh, condition: null, grade: { company, name, number, cert: null } };
}

/** Takes all copies of the items out of a list, or of all its items, those that are still on their way included. */
export function clearedRows(
  listId: string,
  rowsByItem: RowsByItem,
  itemIds?: readonly string[],
): { entries: WriteEntry[]; rows: RowInput[] } {
  const entries: WriteEntry[] = [];
  const rows: RowInput[] = [];
  const seen = new Set<string>();
  for (const row of (itemIds ?? [...rowsByItem.keys()]).flatMap((id) => rowsByItem.get(id) ?? [])) {
    const key = rowKey(listId, row.clientId);
    seen.add(key);
    entries.push({ key, before: row, after: null });
    rows.push(emptied(row, row.quantity));
  }
  for (const { key, values } of pendingItemValues(containerKey('c', listId))) {
    const parsed = parseItemKey(key);
    if (seen.has(key) || parsed?.kind !== 'c') continue;
    const row = values.find(isRow);
    if (itemIds && !(row && itemIds.includes(row.itemId))) continue;
    entries.push({ key, before: null, after: null });
    if (row) rows.push(emptied({ ...row, clientId: parsed.clientId }));
  }
  return { entries, rows };
}

const isRow = (value: unknown): value is CollectionRow =>
  value instanceof Object && typeof (value as Partial<CollectionRow>).itemId === 'string';

const emptied = (
  { clientId, itemId, variant, condition }: CollectionRow,
  formerQuantity?: number,
): RowInput => rowInput({ clientId, itemId, variant, condition, quantity: 0 }, formerQuantity);

/** The list, also by the temporary id that it had until the backend numbered it. */
export const resolveList = (id: string): ListRecord | undefined => getList(aliasOf(id));

/**
 * Stores the ids and dates that the backend has given these rows, also in the values that a later rollback would
 * restore. Where another device has changed the number of copies too, a sync brings it.
 */
export function recordRows(rows: readonly ServerItemRow[]): void {
  for (const row of rows) {
    if (row.deleted_at !== null) continue;
    const { id, created_at: createdAt, updated_at: updatedAt } = row;
    patchConfirmedRowId(rowItemKey('collection_items', row), { id, createdAt, updatedAt });
  }
  const countedElsewhere = recordCollectionRows(rows);
  if (countedElsewhere.some((row) => !isPending(rowItemKey('collection_items', row))))
    store.dispatch(syncUserData('conflict'));
}
