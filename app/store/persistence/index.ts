/** What of the store outlives the app, and when it is written. */
export { hadPersistedStateAtLaunch, legacyMigrationSettled } from './launch';
export { persistor } from './saving';
