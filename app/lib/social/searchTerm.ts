/** What to look for when somebody has typed this: names are often given with an "@" before them. */
export const searchTerm = (text: string): string => text.trim().replace(/^@+/, '').trim();
