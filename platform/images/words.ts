/** Every word of the cropping dialog; the app hands in those of its own language. */
export const ENGLISH = {
  title: 'Adjust photo',
  /** Spoken at the picture itself. */
  picture: 'Photo. The arrow keys move it, plus and minus zoom.',
  turn: 'Rotate',
  zoom: 'Zoom',
  cancel: 'Cancel',
  done: 'Use photo',
};

export type PickerWords = typeof ENGLISH;
