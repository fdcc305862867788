/** The class attribute of an element that has several classes, or perhaps none of some. */
export const classNames = (...names: (string | false | null | undefined)[]): string | undefined =>
  names.filter(Boolean).join(' ') || undefined;
