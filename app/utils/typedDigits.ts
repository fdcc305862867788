/** Converts the digits of other scripts, such as Arabic, Devanagari or Thai, which their keyboards type. */

/** Finds the zero of the digit's script: the ten digits follow each other, and no others come right before them. */
function latinDigit(digit: string): string {
  const code = digit.codePointAt(0)!;
  let zero = code;
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero--;
  return String((code - zero) % 10);
}

export const withLatinDigits = (text: string): string => text.replace(/\p{Nd}/gu, latinDigit);

/** Only the digits of what was typed into a field for whole numbers. */
export const digitsIn = (text: string): string => withLatinDigits(text).replace(/\D/g, '');
