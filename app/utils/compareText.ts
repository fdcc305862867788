/**
 * Compares by character codes, which gives the same order on every device and in every language. For ties, not for
 * lists that users read.
 */
export const compareText = (a: string, b: string): number => (a < b ? -1 : Number(a > b));
