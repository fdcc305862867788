/** Every visible word of the sheet; the app hands in those of its own language. */
export const ENGLISH = {
  title: 'Share',
  copy: 'Copy',
  copied: 'Copied',
  mail: 'Mail',
  save: 'Save file',
  saved: 'Saved',
  more: 'More apps',
  close: 'Close',
  failed: 'That didn’t work. Please try another way.',
};

export type ShareWords = typeof ENGLISH;
