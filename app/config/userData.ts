/** The start fetches this database, and whoever reads or writes the user's collection opens it. */
export const USER_DB_NAME = 'userdata.db';

/** The user's progress in each set, as it was last shown: the next start begins with it. */
export const LAST_COLLECTED_KEY = 'sets.lastCollected';
