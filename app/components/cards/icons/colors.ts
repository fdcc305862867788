/** Stars are yellow on light and dark alike. */
export const WATCHED_COLOR = '#fbc02d';
