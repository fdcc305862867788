/**
 * The database of the user's collection. It is named here, since the start loads it before anything else of the app.
 */
export const USER_DB_NAME = 'userdata.db';

/** The user's progress in each set, as it was last shown: the next start begins with it. */
export const LAST_COLLECTED_KEY = 'sets.lastCollected';
