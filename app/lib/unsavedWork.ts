/**
 * Each tells whether the user has made something that isn't saved yet and that neither a field nor an open sheet shows.
 * The app doesn't start again by itself meanwhile.
 */
export const unsavedWork = new Set<() => boolean>();
