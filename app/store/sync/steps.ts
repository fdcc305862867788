/** Steps of a commit that several commands share. */
import type { ListRecord } from '@app/lib/userData/reads';
import type { CollectionFields } from '@app/services/userData';
import type { RowInput } from '@app/services/userData';
import type { Change } from './changes';
import { newClientId, rowEntries, rowInputs, type RowChange } from './collectionRows';
import { containerKey } from './keys';
import type { WriteEntry } from './pending';
import { listMeta, type Step } from './pipeline';

/**
 * The id is new on every call, so two changes with the same rows can still be told apart.
 * `countedOn` holds client ids of rows.
 */
export const upsertChange = (
  listId: string,
  rows: readonly RowInput[],
  countedOn: readonly string[] = [],
): Change => ({ kind: 'upsertRows', sent: { id: newClientId(), listId, rows, countedOn } });

/**
 * `others` are further units that the same change touches; as entries of one step they are settled
 * together with the copies.
 */
export const upsertStep = (
  listId: string,
  { writes, before, after }: RowChange,
  ...others: readonly WriteEntry[]
): Step => ({
  change: upsertChange(
    listId,
    rowInputs(writes, before),
    writes.filter(({ isCountedOn }) => isCountedOn).map(({ clientId }) => clientId),
  ),
  entries: [...rowEntries(listId, before, after), ...others],
});

export function createListStep(list: ListRecord, isFirst = false): Step {
  const { name, description, image, isPrivate } = list;
  // An empty description or image is sent as null. `is_public` is the reverse of the device's
  // `isPrivate`.
  const fields: CollectionFields = {
    name,
    description: description || null,
    image: image || null,
    is_public: !isPrivate,
  };
  return {
    change: {
      kind: 'createList',
      sent: { listId: list.id, clientId: newClientId(), fields, isFirst, images: [image] },
    },
    entries: [{ key: containerKey('c', list.id), after: listMeta(list) }],
  };
}
