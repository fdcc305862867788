/** Cleans a typed username for a search: names are often given with an "@" before them. */
export const searchTerm = (text: string): string => text.trim().replace(/^@+/, '').trim();
