/** The start fetches this database, and whoever reads or writes the user's collection opens it. */
export const USER_DB_NAME = 'userdata.db';
