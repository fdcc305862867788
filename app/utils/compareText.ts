/** By character codes: the same order on every device and in every language. For ties, not for what users read through. */
export const compareText = (a: string, b: string): number => (a < b ? -1 : Number(a > b));
