/** What the app remembers in its store, slice by slice. */
export type AppState = Readonly<Record<string, Readonly<Record<string, never>>>>;
