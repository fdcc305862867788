import { fieldsOf } from '@app/utils/validation';
import { classifyError } from './errors';
import { ask, inParts, now, rowGone, type Client } from './request';
import { COLLECTION_COLUMNS, listOf, pickCollectionItemRow, theCollectionRow } from './rows';
import type { CollectionFields, RowInput, ServerCollectionRow, ServerItemRow } from './types';

/** Idempotent: sent again with the same client id, it returns the list that exists already. */
export async function insertCollection(
  client: Client,
  userId: string,
  { name, description, image, is_public }: CollectionFields,
  clientId: string | null = null,
): Promise<ServerCollectionRow> {
  const lists = client.from('collections');
  const inserted = await lists
    .insert({ user_id: userId, name, description, image, is_public, client_id: clientId })
    .select(COLLECTION_COLUMNS)
    .single();
  const isThere = inserted.error && classifyError(inserted.error, inserted.status) === 'conflict';
  const { data, status } = await ask(
    isThere ? lists.select(COLLECTION_COLUMNS).eq('client_id', clientId).single() : Promise.resolve(inserted),
  );
  return theCollectionRow(data, status);
}

/** Creates the list that a new account begins with. Idempotent: called again, it returns the same list. */
export async function createFirstCollection(client: Client, name: string): Promise<ServerCollectionRow> {
  const { data, status } = await ask(
    client.rpc('create_first_collection', { p_name: name }).select(COLLECTION_COLUMNS).single(),
  );
  return theCollectionRow(data, status);
}

export async function updateCollection(
  client: Client,
  listId: string,
  patch: Partial<CollectionFields>,
): Promise<ServerCollectionRow> {
  const { data, status } = await ask(
    client.from('collections').update(patch).eq('id', Number(listId)).select(COLLECTION_COLUMNS).single(),
  );
  return theCollectionRow(data, status);
}

export async function softDeleteCollection(client: Client, listId: string): Promise<void> {
  await ask(
    client.from('collections').update({ deleted_at: now() }).eq('id', Number(listId)).is('deleted_at', null),
  );
}

/** The backend takes 10,000 rows at most, and others wait meanwhile. */
const ROWS_A_REQUEST = 5000;

/**
 * Returns the rows as they are by now. Where another device has changed a count meanwhile, what was counted on from it
 * is sent again as a difference, and what was typed as it was. By its id the backend recognises a change that comes again.
 */
export const upsertCollectionItems = (
  client: Client,
  listId: string,
  rows: readonly RowInput[],
  changeId: string | null = null,
  countedOn: readonly string[] = [],
): Promise<ServerItemRow[]> =>
  inParts(rows, ROWS_A_REQUEST, (part) => upsertPart(client, listId, part, changeId, countedOn));

async function upsertPart(
  client: Client,
  listId: string,
  rows: readonly RowInput[],
  changeId: string | null,
  countedOn: readonly string[],
): Promise<ServerItemRow[]> {
  const { data, status } = await ask(
    client.rpc('upsert_collection_items', {
      p_collection_id: Number(listId),
      p_rows: rows,
      ...(changeId && { p_change: changeId }),
    }),
  );
  const answered = listOf(data, status);
  // Not written, since there are other copies than the quantity was made from.
  const found = new Map(
    answered.map(fieldsOf).flatMap((row) => (row.found === undefined ? [] : [[row.client_id, row.found]])),
  );
  const left = rows.filter((row) => found.has(row.client_id));
  const kept = rows.filter((row) => row.quantity !== 0 && !found.has(row.client_id));
  const again = left.map((row) =>
    recounted(row, Number(found.get(row.client_id)), countedOn.includes(row.client_id)),
  );
  const later = await upsertCollectionItems(client, listId, again, changeId, countedOn);
  const written = answered.filter((row) => fieldsOf(row).found === undefined);
  const clientIds = kept.map((row) => row.client_id);
  return [...allOf(clientIds, written, status), ...later];
}

function recounted(row: RowInput, found: number, isCountedOn: boolean): RowInput {
  if (row.quantity === undefined) return row;
  const difference = Number(row.quantity) - (row.former_quantity ?? 0);
  return {
    ...row,
    quantity: isCountedOn ? Math.max(0, found + difference) : row.quantity,
    former_quantity: found,
  };
}

export const moveCollectionItems = (
  client: Client,
  fromListId: string,
  toListId: string,
  clientIds: readonly string[],
): Promise<ServerItemRow[]> =>
  inParts(clientIds, ROWS_A_REQUEST, async (ids) => {
    const { data, status } = await ask(
      client.rpc('move_collection_items', {
        p_from: Number(fromListId),
        p_to: Number(toListId),
        p_client_ids: ids,
      }),
    );
    return allOf(ids, listOf(data, status), status);
  });

/** Checks that all rows were written: the backend leaves out those that another device has deleted or moved. */
function allOf(clientIds: readonly string[], answered: unknown[], status: number): ServerItemRow[] {
  const rows = answered.map((row) => pickCollectionItemRow(row, status));
  const written = new Set(rows.map((row) => row.client_id));
  if (clientIds.every((clientId) => written.has(clientId))) return rows;
  throw rowGone('a row was deleted or moved on another device', status);
}
