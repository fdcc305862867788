/** A colour of six hexadecimal digits at an opacity from 0 to 1. */
export const withAlpha = (color: string, alpha: number): string =>
  color +
  Math.round(alpha * 255)
    .toString(16)
    .padStart(2, '0')
    .toUpperCase();
