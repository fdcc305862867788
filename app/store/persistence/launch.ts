/** What the device held when the app started. Loaded before anything is written. */
import { keyValueStore } from '@platform/keyValue';

export const STORED_STATE = 'persist:root';

/** Set once nothing of an earlier version is left to be taken over from elsewhere. There never is on this platform. */
const MOVED = 'migration:fsToMmkv:done';

const values = keyValueStore();
const hadState = values.has(STORED_STATE);
if (!values.getBoolean(MOVED)) values.set(MOVED, true);

/** Whether the app had been used on this device before. */
export const hadPersistedStateAtLaunch = (): boolean => hadState;

export const legacyMigrationSettled = (): boolean => values.getBoolean(MOVED) === true;
