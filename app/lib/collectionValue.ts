/** Whether the user hides the value of their collection from people who look over their shoulder. */
import { useSyncExternalStore } from 'react';
import { keyValueStore } from '@platform/keyValue';

export const COLLECTION_VALUE_HIDDEN_KEY = 'collection.valueHidden';

const values = keyValueStore();

const isHidden = () => values.getBoolean(COLLECTION_VALUE_HIDDEN_KEY) ?? false;
const watch = (watcher: () => void) => values.watch(COLLECTION_VALUE_HIDDEN_KEY, watcher);

export const useCollectionValueHidden = (): boolean => useSyncExternalStore(watch, isHidden);

export const toggleCollectionValueHidden = (): void => values.set(COLLECTION_VALUE_HIDDEN_KEY, !isHidden());
