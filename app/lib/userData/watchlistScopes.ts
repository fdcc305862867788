/** Rows of watchlists name where they come from in the place of a list's id. */
export const watchlistScopeId = (watchlistId: string): string => `w:${watchlistId}`;

/** All watchlists together. */
export const ALL_WATCHLISTS_SCOPE_ID = 'w:*';
