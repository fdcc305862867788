/** Whether the user keeps the worth of their collection to themselves, for eyes that look over their shoulder. */
import { useSyncExternalStore } from 'react';
import { keyValueStore } from '@platform/keyValue';

export const COLLECTION_VALUE_HIDDEN_KEY = 'collection.valueHidden';

const values = keyValueStore();

const isHidden = () => values.getBoolean(COLLECTION_VALUE_HIDDEN_KEY) ?? false;
const watch = (watcher: () => void) => values.watch(COLLECTION_VALUE_HIDDEN_KEY, watcher);

export const useCollectionValueHidden = (): boolean => useSyncExternalStore(watch, isHidden);

export const toggleCollectionValueHidden = (): void => values.set(COLLECTION_VALUE_HIDDEN_KEY, !isHidden());
