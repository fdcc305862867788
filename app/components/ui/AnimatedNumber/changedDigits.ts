const DIGIT = /\d/;

/** The index of the digit for the ones. */
function onesOf(characters: readonly string[], decimalSeparator: string): number {
  const last = characters.findLastIndex((character) => DIGIT.test(character));
  const separator = characters.lastIndexOf(decimalSeparator, last);
  return separator < 0 ? last : separator - 1;
}

const amountOf = (characters: readonly string[], ones: number) =>
  Number(`${digitsOf(characters.slice(0, ones + 1))}.${digitsOf(characters.slice(ones + 1))}`);

const digitsOf = (characters: readonly string[]) =>
  characters.filter((character) => DIGIT.test(character)).join('');

/** Which characters of the new number are other digits than the old one has for the same power of ten. */
export function changedDigits(before: string, after: string, decimalSeparator: string) {
  const [old, now] = [[...before], [...after]];
  const [oldOnes, ones] = [onesOf(old, decimalSeparator), onesOf(now, decimalSeparator)];
  return {
    places: now.flatMap((character, place) =>
      DIGIT.test(character) && character !== old[place - ones + oldOnes] ? [place] : [],
    ),
    rises: amountOf(now, ones) > amountOf(old, oldOnes),
  };
}
