/** Stores the slices on the device and loads them at the next start. */
export { hadPersistedStateAtLaunch, legacyMigrationSettled } from './launch';
export { persistor } from './saving';
