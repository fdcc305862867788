/** The scanner's hash file of each category, as it was downloaded, with the label of its version. */
import type { CategoryId } from '@formats/cardData';
import { keyValueStore } from '@platform/keyValue';
import { setHashStatus } from '../status';

const storage = keyValueStore();
const generations = new Map<CategoryId, number>();
let tellCleared: ((category: CategoryId) => void) | undefined;

export const hashKey = (category: CategoryId): string => `catalog.hash.v2.${category}`;
export const hashLabelKey = (category: CategoryId): string => `${hashKey(category)}.label`;

/** Only after `loadLargeTexts` is done: until then, nobody can say what the text is. */
export const readHashJson = (category: CategoryId): string | null => storage.getText(hashKey(category));
export const hasHashBlob = (category: CategoryId): boolean => storage.has(hashKey(category));
export const getHashLabel = (category: CategoryId): string | null => storage.getText(hashLabelKey(category));

export function writeHashJson(category: CategoryId, text: string, label: string): void {
  storage.set(hashKey(category), text);
  storage.set(hashLabelKey(category), label);
}

/** Makes the next check download the file again. */
export const clearHashLabel = (category: CategoryId): void => storage.remove(hashLabelKey(category));

export function clearHash(category: CategoryId): void {
  storage.remove(hashKey(category));
  clearHashLabel(category);
  generations.set(category, getHashGeneration(category) + 1);
  setHashStatus(category, { status: 'idle', progress: 0, error: null });
  tellCleared?.(category);
}

/**
 * The generation of the file, which goes up when the file is cleared: work from an earlier generation must not store
 * anything any more.
 */
export const getHashGeneration = (category: CategoryId): number => generations.get(category) ?? 0;

/** There is one listener; a new one takes the place of the last. */
export function setHashClearListener(listener: (category: CategoryId) => void): void {
  tellCleared = listener;
}
