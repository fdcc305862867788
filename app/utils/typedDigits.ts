/** Keyboards type the digits of their own script: Arabic, Devanagari, Thai and many more. */

/** The ten digits of a script follow each other from its zero on, and no others come right before them. */
function latinDigit(digit: string): string {
  const code = digit.codePointAt(0)!;
  let zero = code;
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero--;
  return String((code - zero) % 10);
}

export const withLatinDigits = (text: string): string => text.replace(/\p{Nd}/gu, latinDigit);

/** What was typed into a field for whole numbers, without anything else. */
export const digitsIn = (text: string): string => withLatinDigits(text).replace(/\D/g, '');
