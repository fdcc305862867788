/** Whether the device had stored state when the app started. This module has to load before anything is written. */
import { keyValueStore } from '@platform/keyValue';

export const STORED_STATE = 'persist:root';

/** Marks that state which earlier versions kept in files has been moved here. This platform never had such files. */
const MOVED = 'migration:fsToMmkv:done';

const values = keyValueStore();
const hadState = values.has(STORED_STATE);
if (!values.getBoolean(MOVED)) values.set(MOVED, true);

/** Whether the app had been used on this device before. */
export const hadPersistedStateAtLaunch = (): boolean => hadState;

export const legacyMigrationSettled = (): boolean => values.getBoolean(MOVED) === true;
