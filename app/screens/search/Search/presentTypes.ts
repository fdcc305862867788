/** Which types and subtypes the cards of a category have. The last answer is kept, so that chips are there at once. */
import { keyValueStore } from '@platform/keyValue';
import { listDistinctJsonValues } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { readStoredJson } from '@app/utils/storedJson';
import { listOf, object, text } from '@app/utils/validation';

export interface PresentTypes {
  types: readonly string[];
  /** The most frequent ones. */
  subtypes: readonly string[];
}

export const SUBTYPE_CHIP_LIMIT = 40;

const store = keyValueStore();
const keyOf = (category: CategoryId) => `searchChips.present.${category}`;

const presentTypes = object<PresentTypes>({ types: listOf(text), subtypes: listOf(text) });

export const getPersistedPresent = (category: CategoryId): PresentTypes | null =>
  readStoredJson(keyOf(category), presentTypes);

/** Null for a category whose cards aren't there yet: that says nothing about them. */
export async function readPresent(category: CategoryId): Promise<PresentTypes | null> {
  const [types, subtypes] = await Promise.all([
    listDistinctJsonValues(category, 'types'),
    listDistinctJsonValues(category, 'subtypes'),
  ]);
  if (!types.length) return null;
  const present = { types, subtypes: subtypes.slice(0, SUBTYPE_CHIP_LIMIT) };
  const text = JSON.stringify(present);
  if (text !== store.getText(keyOf(category))) store.set(keyOf(category), text);
  return present;
}
